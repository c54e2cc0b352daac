// The bag's popups.
#pragma once
#include "equip2_fwd.h"
#include "game_ui.h"
#include "keys.h"
#include "model_fwd.h"
#include "views.h"

// Describes a thing.
struct PropPanel {
  static constexpr auto key = kCCB_PropPanel;
  virtual void show(int itemId) = 0;

 protected:
  ~PropPanel() = default;
};

// The player chooses which gear the bag shows. `then` gets the choice, also if it is the old one.
struct FilterPanel {
  static constexpr auto key = kCCB_FilterPanel;
  virtual void show(int filter, std::function<void(int filter)> then) = 0;

 protected:
  ~FilterPanel() = default;
};

// Offers to turn the purses of the bag into gold: when a shop opens.
//   offerPurses();
struct SalePursesPanel {
  static constexpr auto key = kCCB_SalePursesPanel;
  virtual void show(const std::vector<std::shared_ptr<ItemInfo>>& purses) = 0;

 protected:
  ~SalePursesPanel() = default;
};
void offerPurses();  // does nothing without any

// A box from which the player takes one thing.
struct ChoiceBoxPanel {
  static constexpr auto key = kCCB_ChoiceBoxPanel;
  virtual void show(int boxId) = 0;

 protected:
  ~ChoiceBoxPanel() = default;
};

// Shows one by one what many boxes held.
//   gameUI().openOrGet<UseAllGoldBoxAndTreasurePanel>().show(awardViews(result.items()));
struct UseAllGoldBoxAndTreasurePanel {
  static constexpr auto key = kCCB_UseAllGoldBoxAndTreasurePanel;
  virtual void show(const std::vector<AwardView>& items) = 0;

 protected:
  ~UseAllGoldBoxAndTreasurePanel() = default;
};

// What can be given away for pray coins: fragments of heroes, gear, fragments of gear. The numbers are the server's.
enum { kType_CARDSP = 1, kType_PrayZB = 2, kType_ZBSP = 3 };
void confirmPrayer(int64_t total, int type, const std::vector<std::string>& keys);  // `total`: what it brings
void showPrayAward(const PrayExchangeResultMessage& got);
