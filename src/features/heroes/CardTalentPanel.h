// A hero's talents in three tiers, of which the upper two offer a choice.
#pragma once
#include "raise.h"
#include "keys.h"

struct CardTalentPanel {
  static constexpr auto key = kCCB_CardTalentPanel;
  virtual void show(const std::shared_ptr<OneCardItem>& card, Talents what) = 0;

 protected:
  ~CardTalentPanel() = default;
};
