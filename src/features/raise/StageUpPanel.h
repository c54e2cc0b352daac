// A hero has risen: what he was, and what he is.
#pragma once
#include "forecast.h"
#include "keys.h"

struct RisenHero {
  int cardId = 0, level = 0, defence = 0, speed = 0;
  int oldHp = 0, oldAttack = 0, oldColor = 0;
  Rise now;
};

struct StageUpPanel {
  static constexpr auto key = kCCB_StageUpPanel;
  virtual void show(const RisenHero& hero) = 0;

 protected:
  ~StageUpPanel() = default;
};
