// Feeds one hero as long as the player holds a bowl.
#pragma once
#include "bag.h"
#include "keys.h"

struct CardLevelUpPanel {
  static constexpr auto key = kCCB_CardLevelUpPanel;
  virtual void show(const std::shared_ptr<OneCardItem>& card) = 0;

 protected:
  ~CardLevelUpPanel() = default;
};
