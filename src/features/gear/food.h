// What wings, pets and fashion eat to grow: other gear from the bag, four pieces at a time.
#pragma once
#include "bag.h"
#include "game_ui.h"
#include "keys.h"

inline constexpr size_t kMostFood = 4;

bool mayEat(const EquipItem& eater, const EquipItem& piece);  // what the player may choose
Records<EquipItem> suggestFood(const EquipItem& eater);       // what the automatic choice takes
int levelsToGrow(const EquipItem& eater);                     // until its last one, or the player's

struct Meal {
  int64_t gain = 0;  // experience for wings, levels for the others
  int64_t gold = 0;
};
Meal mealOf(const EquipItem& eater, const Records<EquipItem>& food);

// The choice by hand.
struct BeishiQhSelectPanel {
  static constexpr auto key = kCCB_BeishiQhSelectPanel;
  using Done = std::function<void(const Records<EquipItem>&)>;
  virtual void show(const std::shared_ptr<EquipItem>& eater, const Records<EquipItem>& chosen, Done done) = 0;

 protected:
  ~BeishiQhSelectPanel() = default;
};
