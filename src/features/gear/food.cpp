#include "food.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"

namespace {

constexpr int kMount = 8;

int typeOf(const EquipItem& piece) { return rowOf(piece).num("type"); }
int qualityOf(const EquipItem& piece) { return rowOf(piece).num("colorID"); }

// Weak gear, as it was found.
bool isFeed(const EquipItem& piece) {
  const int type = typeOf(piece), quality = qualityOf(piece);
  return (quality == 2 || quality == 3) && piece.level() == 1 && !piece.stoneid() && type != kCrystal && type != kPet &&
         type != kGem;
}

// The cheapest first; the bag keeps this order.
void sortBag() {
  std::ranges::stable_sort(dataCenter().beibaoData(), {}, [](const auto& piece) {
    return std::tuple(qualityOf(*piece), piece->level(), typeOf(*piece));
  });
}

template <class F> Records<EquipItem> firstOf(const EquipItem& eater, F suits) {
  Records<EquipItem> food;
  for (const auto& piece : dataCenter().beibaoData()) {
    if (food.size() == kMostFood) break;
    if (piece->equipuid() != eater.equipuid() && piece->onwhichcard().empty() && suits(*piece)) food.push_back(piece);
  }
  return food;
}

// Stops with the piece that fills the pet up.
Records<EquipItem> petFood(const EquipItem& eater) {
  const Row levels = config().petLevelUpConfig();
  double full = 0, now = levels[eater.level()].real("needExp") + eater.exp();
  for (const Row level : levels) full = std::max(full, level.real("needExp"));
  return firstOf(eater, [&](const EquipItem& piece) {
    if (now >= full || typeOf(piece) != kPet || qualityOf(piece) != qualityOf(eater) || piece.level() != 1)
      return false;
    now += config().petConvertExpConfig()[qualityOf(piece)].real("petExp");
    return true;
  });
}

}  // namespace

bool mayEat(const EquipItem& eater, const EquipItem& piece) {
  if (piece.equipuid() == eater.equipuid() || !piece.onwhichcard().empty()) return false;
  switch (typeOf(eater)) {
    case kWings: return isFeed(piece) && typeOf(piece) != kMount;
    case kPet: return typeOf(piece) == kPet && qualityOf(piece) == qualityOf(eater) && !piece.stoneid();
    case kFashion: return piece.equipid() == eater.equipid();
  }
  return false;
}

Records<EquipItem> suggestFood(const EquipItem& eater) {
  if (typeOf(eater) == kPet) return petFood(eater);
  sortBag();
  if (typeOf(eater) == kWings) return firstOf(eater, isFeed);
  return firstOf(eater, [&](const EquipItem& piece) { return piece.equipid() == eater.equipid(); });
}

Meal mealOf(const EquipItem& eater, const Records<EquipItem>& food) {
  const int type = typeOf(eater);
  Meal meal;
  for (const auto& piece : food) {
    meal.strengthened |= piece->level() != 1;
    if (type != kWings) {
      meal.gain += piece->level();
      const Row worth = type == kPet ? config().petConvertExpConfig()[qualityOf(*piece)] : Row();
      if (worth) meal.gold += int64_t(worth.num("petExp")) * worth.num("coinXishu");
      continue;
    }
    const Row worth = config().equipBeishiLevelUpConsumeConfig();
    const int64_t experience = worth.num(qualityOf(*piece) == 2 ? "greenProvideExp" : "blueProvideExp") +
                               int64_t(piece->level() - 1) * worth.num("expXishu");
    meal.gain += experience;
    meal.gold += experience * worth.num("coinXishu");
  }
  return meal;
}
