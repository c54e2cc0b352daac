/*
 * Works out what a hero gains by eating other cards, and foretells hp and attack after a stage.
 * getCardEatExp() is the base of the eating part: isFood(), and fillAtOnce() through it, accept
 * only cards worth more than zero, and feedingOf() adds up the same values to get coins, level and
 * percentage.
 */
#include "feeding.h"

#include "config.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace legacy {

Forecast jinjieForecast(const OneCardItem& card) {
  const Row hero = config().cardinfo()[card.cardid()], type = config().cardInitRatio()[hero.num("typeID")];
  // Level 30 gives a growth of 0.5; with a ratio of 0 the hp is then (5000 - 1600) times the
  // type's hp and the grace.
  const double grace = getGraceValue(card, Grace::nextColor), growth = 0.2 + card.cardlevel() / 100.0,
               ratio = hero.real("ratio");
  return {int(((1 + 3 * ratio) * 10000 * growth - 1600) * type.real("hp") * grace),
          int((1 - 4 * ratio) * 1000 * growth * type.real("attack") * grace)};
}

double getCardEatExp(const OneCardItem& card) {
  const Row type = config().cardinfo()[card.cardid()];
  if (!type) return 0;
  const Row row = config().table("cardShengjiExpConfig")[fmt::format("{}_{}", card.colorid(), type.num("cardType"))];
  // Level 1 is worth just basicExp. With 100 as basicExp and 20 as factor, level 11 is worth 300.
  return row ? row.real("basicExp") + row.real("factor") * (card.cardlevel() - 1.0) : 0;
}

bool isFood(const OneCardItem& card) {
  for (int lineup = 1; lineup <= 6; ++lineup)
    if (placeIn(card, lineup)) return false;
  return getCardEatExp(card) > 0;
}

Records<OneCardItem> fillAtOnce(const CardBag& bag, const Hero& eater) {
  Records<OneCardItem> food;
  for (auto& card : bag)
    if (food.size() < kMeals && isFood(*card) && (!eater || card->carduid() != eater->carduid())) food.push_back(card);
  return food;
}

Feeding feedingOf(const OneCardItem& card, const Records<OneCardItem>& food) {
  Feeding feeding;
  for (auto& one : food) feeding.experience += getCardEatExp(*one);
  feeding.coins = feeding.experience * config().table("cardShengjiCoinConfig").real("factor");
  const Row levels = config().shengjiConfig();
  // The table's exp is a running total, while the card's own exp counts from the start of its
  // level. With 0, 100 and 300 for levels 1 to 3, a card at level 2 with 50 exp that eats 200 has
  // a total of 250; 350 reaches level 3, and the percentage is 125 of the span of 200.
  const double total = feeding.experience + card.exp(), start = levels[card.cardlevel()].num("exp");
  int beyond = 1;  // the first level that he doesn't reach
  while (beyond <= 100 && levels[beyond] && levels[beyond].num("exp") <= total + start) ++beyond;
  feeding.level = std::max(1, beyond - 1);
  const double span = levels[card.cardlevel() + 1].num("exp") - start;
  // The check also keeps the division from a span of zero, and the bar then counts as full.
  feeding.percent = span > 0 ? float(total * 100 / span) : 100;
  return feeding;
}

}  // namespace legacy
