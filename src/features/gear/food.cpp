#include "food.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gains.h"
#include "gear_slots.h"
#include "material.h"

namespace {

int typeOf(const EquipItem& piece) { return rowOf(piece).num("type"); }
int qualityOf(const EquipItem& piece) { return rowOf(piece).num("colorID"); }

// Whether the piece is weak gear that nobody has strengthened or put a gem into.
bool isFeed(const EquipItem& piece) {
  const int type = typeOf(piece), quality = qualityOf(piece);
  return (quality == 2 || quality == 3) && piece.level() == 1 && !piece.stoneid() && type != kCrystal && type != kPet &&
         type != kGem && type != kEmblem;
}

}  // namespace

bool mayEat(const EquipItem& eater, const EquipItem& piece) {
  if (piece.equipuid() == eater.equipuid()) return false;
  switch (typeOf(eater)) {
    case kWings: return isFeed(piece);
    case kPet: return typeOf(piece) == kPet && qualityOf(piece) == qualityOf(eater) && !piece.stoneid();
    case kFashion: return piece.equipid() == eater.equipid();
  }
  return false;
}

int levelsToGrow(const EquipItem& eater) {
  const int type = typeOf(eater),
            most = type == kFashion ? config().table("fashionConfig").num("maxLevel") : topLevel(type);
  return std::max(0, std::min(most, dataCenter().level()) - eater.level());
}

// Suggests as much food as the piece can use. Pets and fashion gain whole levels, so anything beyond the last one would
// be lost.
Records<EquipItem> suggestFood(const EquipItem& eater) {
  auto food = materials(
      [&](const EquipItem& piece) { return mayEat(eater, piece) && (typeOf(eater) != kPet || piece.level() == 1); });
  size_t enough = std::min(food.size(), kMostFood);
  if (typeOf(eater) != kWings) enough = std::min(enough, size_t(levelsToGrow(eater)));
  food.resize(enough);
  return food;
}

Meal mealOf(const EquipItem& eater, const Records<EquipItem>& food) {
  const int type = typeOf(eater);
  Meal meal;
  for (const auto& piece : food) {
    if (type != kWings) {
      meal.gain += piece->level();
      const Row worth = type == kPet ? config().table("petConvertExpConfig")[qualityOf(*piece)] : Row();
      if (worth) meal.gold += int64_t(worth.num("petExp")) * worth.num("coinXishu");
      continue;
    }
    const Row worth = config().table("equipBeishiLevelUpConsumeConfig");
    const int64_t experience = worth.num(qualityOf(*piece) == 2 ? "greenProvideExp" : "blueProvideExp") +
                               int64_t(piece->level() - 1) * worth.num("expXishu");
    meal.gain += experience;
    meal.gold += experience * worth.num("coinXishu");
  }
  return meal;
}
