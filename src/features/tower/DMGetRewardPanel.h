// Rewards in a popup of their own: what a layer of the mine gave besides money, or a festival's prize.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "views.h"

struct DMGetRewardPanel {
  static constexpr auto key = kCCB_DMGetRewardPanel;
  virtual void show(const std::vector<AwardView>& awards, const std::string& title = "") = 0;  // "": the usual one

 protected:
  ~DMGetRewardPanel() = default;
};
