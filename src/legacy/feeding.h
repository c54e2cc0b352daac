// Raising a hero as it once was: a foretold stage, and up to six others whom he eats.
#pragma once
#include "keys.h"
#include "lineup_board.h"

namespace legacy {

struct Forecast {
  int hp = 0, attack = 0;
};
Forecast jinjieForecast(const OneCardItem& card);  // after the next stage

inline constexpr size_t kMeals = 6;
double getCardEatExp(const OneCardItem& card);  // what another card gains by eating this one
struct Feeding {
  double experience = 0, coins = 0;
  int level = 1;      // afterwards
  float percent = 0;  // of the level he has now
};
Feeding feedingOf(const OneCardItem& card, const Records<OneCardItem>& food);
bool isFood(const OneCardItem& card);  // in none of the first six line-ups, and worth something
Records<OneCardItem> fillAtOnce(const CardBag& bag, const Hero& eater);

struct JinJiePanel {
  static constexpr auto key = kCCB_ShengJiePanel;
  virtual void setData(const Hero& card) = 0;

 protected:
  ~JinJiePanel() = default;
};
struct ShengjiItem {
  static constexpr Key key = "ShengjiItem";
  enum class From { lineup = 1, other = 2, cardBag = 105 };  // the page that it goes back to
  virtual void setData(const Hero& card, From from) = 0;
  virtual void selected(const Records<OneCardItem>& food) = 0;

 protected:
  ~ShengjiItem() = default;
};
struct ShengjiCardListPanel {
  static constexpr auto key = kCCB_ShengjiCardListPanel;
  virtual void setData(const Records<OneCardItem>& chosen, const Hero& eater) = 0;

 protected:
  ~ShengjiCardListPanel() = default;
};

}  // namespace legacy
