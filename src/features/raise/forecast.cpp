/*
 * Works out from the config tables what experience does to a hero's level, and what his next rise
 * costs and brings. For feeding, fed() asks appetite() whether he can take any, and both measure
 * levels with levelSpan(). For rising, riseOf() chooses between stage and grade, reads the cost,
 * collects the materials and lets foretell() add the new values.
 */
#include "forecast.h"

#include "config.h"
#include "gear/material.h"
#include "heroes/fragments.h"
#include "quality.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace {

// A grade without a row of its own makes the rise unknown. Gear keeps the default need of 1, and
// pieces that equipConfig() lacks are left out.
void addGear(Rise& rise, const OneCardItem& card) {
  const Row needed = config().table("cardGradeUpConfig")[fmt::format("{}_{}", card.cardid(), card.colorid())];
  if (!needed) rise.known = false;
  for (const Row id : needed.rows("needEquips"))
    if (const Row piece = config().equipConfig()[id.num()])
      rise.materials.push_back({id.num(), piece.text("equipName"), int(materials(id.num()).size())});
}

void addFragments(Rise& rise, const OneCardItem& card, const Row& cost) {
  const auto own = fragmentsOf(card);
  const Row fragment = config().cardSuipian()[own.id];  // a captain's have a name of their own
  const auto name = fragment ? fragment.text("name") : config().cardinfo()[card.cardid()].text("cardName") + "碎片";
  rise.materials.push_back({own.id, name, own.count, cost.num("needCardSuipianNum")});
}

// Computes health and attack after the rise, by the same rule as strengthOf() in server/strength.cpp. What gear and
// talents add doesn't change.
void foretell(Rise& rise, const OneCardItem& card) {
  const Row hero = config().cardinfo()[card.cardid()], type = config().cardInitRatio()[hero.num("typeID")];
  const double grace = getGraceValue(card, rise.inStage ? Grace::current : Grace::nextColor);
  const double growth = 0.2 + card.cardlevel() / 100.0, tough = hero.real("ratio");
  // The base is cut to a whole number first. A stage multiplies only the base, a grade the bonus
  // too: base 1000.7, bonus 2760 and factor 1.5 give 1000 * 1.5 + 2760 = 4260 for a stage, but
  // 3760 * 1.5 = 5640 for a grade.
  const auto after = [&](double base, const char* rate, int shown, int clean) {
    const int bonus = shown - clean;
    const double factor = hero.real(rate);
    return rise.inStage ? int(int(base) * factor + bonus) : int((int(base) + bonus) * factor);
  };
  const auto& now = card.fightdatainfo();
  rise.hp = after(((1 + 3 * tough) * 600 * growth - 70) * type.real("hp") * grace, "xueliangRate", now.hplimit(),
                  card.cleanhp());
  rise.attack = after((1 - 4 * tough) * 100 * growth * type.real("attack") * grace, "gongjiRate", now.gongjili(),
                      card.cleangongji());
}

}  // namespace

int levelSpan(int level) {
  // The table holds running totals: 1000 at one level and 1500 at the next make a span of 500.
  const Row levels = config().shengjiConfig(), next = levels[level + 1];
  return next ? next.num("exp") - levels[level].num("exp") : 0;
}

Appetite appetite(const Progress& hero, int captainLevel) {
  const int span = levelSpan(hero.level);
  // This comes first, so a hero at the last level is grownUp whatever his captain's level.
  if (span <= 0) return Appetite::grownUp;
  const bool full = hero.level > captainLevel || (hero.level == captainLevel && hero.exp >= span);
  return full ? Appetite::full : Appetite::hungry;
}

Progress fed(Progress hero, int64_t experience, int captainLevel) {
  if (appetite(hero, captainLevel) != Appetite::hungry) return hero;
  hero.exp += experience;
  if (hero.exp <= levelSpan(hero.level)) return hero;  // a level that is just full goes on until the next bowl
  // Say the spans are 100 at level 29 and 200 at level 30. A hero of level 29 with 350 experience
  // goes to level 30 with 250, then to level 31 with 50. If his captain has level 30, the next
  // check sets him back to level 30 with a full 200.
  do hero.exp -= levelSpan(hero.level++);
  while (levelSpan(hero.level) > 0 && hero.exp >= levelSpan(hero.level));
  if (hero.level > captainLevel) return {captainLevel, levelSpan(captainLevel)};
  if (levelSpan(hero.level) <= 0) hero.exp = 0;
  return hero;
}

// An empty list counts as complete, so callers have to look at known, coin and level as well.
bool Rise::complete() const {
  return std::ranges::all_of(materials, [](auto& one) { return one.have >= one.need; });
}

Rise riseOf(const OneCardItem& card) {
  Rise rise{.inStage = card.colorid() >= kStagesFrom, .stage = card.stage(), .color = card.colorid()};
  rise.highest = rise.inStage && card.stage() >= kHighestStage;
  // At the highest stage the result keeps the present stage and colour, and has no target, cost or
  // forecast.
  if (rise.highest) return rise;
  const Row cost = rise.inStage ? config().cardStageUpConfig()[card.stage()]
                                : config().table("cardGradeUpConsumeConfig")[card.colorid()];
  rise.inStage ? ++rise.stage : ++rise.color;
  rise.target =
      rise.inStage ? fmt::format("{}+{}", getColorName(card.colorid()), rise.stage) : getColorName(rise.color);
  // This must precede addGear(), which may still set known to false.
  rise.known = bool(cost);
  if (!rise.inStage) addGear(rise, card);
  else if (cost) addFragments(rise, card, cost);
  rise.coin = cost.num("coin");
  rise.level = cost.num("levelLimit");
  foretell(rise, card);
  return rise;
}
