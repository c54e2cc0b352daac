// What the next rank of a technology brings and costs.
#pragma once
#include "config.h"
#include "game_ui.h"
#include "keys.h"

struct TechChoice {
  Row technology;
  int level = 0;              // that the player has
  bool isfull = false;        // two technologies are being learned, which is the most
  bool isLevelUpNow = false;  // this is one of them
};

struct TechLevelUpPanel {
  static constexpr auto key = kCCB_TechLevelUpPanel;
  virtual void show(const TechChoice& choice) = 0;

 protected:
  ~TechLevelUpPanel() = default;
};
void showTechIcon(Node& holder, const Row& technology, float scale = 1);
