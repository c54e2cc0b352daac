// The captain in person, as a hero; or the choice of what he will be able to do.
#pragma once
#include "keys.h"
#include "table.h"

struct CaptainAwakenItem {
  static constexpr auto key = kCCB_CaptainAwakenItem;
  virtual void show(const std::string& cardUID) = 0;  // "": he has yet to be put together
  virtual void choose(const Row& skill) = 0;          // a row of the captain's skills

 protected:
  ~CaptainAwakenItem() = default;
};
struct ChoiceSkillDetailsPanel {
  static constexpr auto key = kCCB_ChoiceSkillDetailsPanel;
  virtual void show(int skillType) = 0;

 protected:
  ~ChoiceSkillDetailsPanel() = default;
};
inline constexpr int kActiveSkill = 1, kPassiveSkill = 2;
