#include "wares.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear/gear_slots.h"
#include "item.pb.h"
#include "rules.h"
#include "thing_ids.h"

namespace {

constexpr int kValuable = 4;  // from this quality on gear isn't sold
constexpr int kBound = 9;     // the last filter
constexpr int kRat = 7;       // tenths of the gold that strengthening took

// The bag's gear that `fits` accepts, in the usual order.
template <class Fits> std::vector<EquipEntry> gearWhere(Fits fits) {
  auto entries = rangeEquipData(dataCenter().beibaoData());
  std::erase_if(entries, [&](const EquipEntry& entry) { return !entry.item->onwhichcard().empty() || !fits(entry); });
  return entries;
}

template <class Keys> Records<EquipItem> sorted(std::vector<EquipEntry> entries, Keys keys) {
  std::ranges::stable_sort(entries, std::greater<>(), keys);
  Records<EquipItem> pieces;
  for (auto& entry : entries) pieces.push_back(entry.item);
  return pieces;
}

bool canBeSold(const EquipEntry& entry) {
  return config().equipConfig()[entry.item->equipid()].num("basePrice") != 0 && entry.colorID < kValuable &&
         entry.equipType != kWings && entry.equipType != kCrystal && entry.equipType != kGem;
}

}  // namespace

Records<EquipItem> spareGear(int filter) {
  auto entries = gearWhere([filter](const EquipEntry& entry) {
    if (entry.equipType == kGem) return false;
    if (filter == kBound) return !entry.item->bindcarduid().empty();
    if (entry.equipType == kWings) return false;
    return filter == 1 ? entry.equipType != kPet : entry.equipType == filter - 1;
  });
  return sorted(std::move(entries), [](const EquipEntry& entry) {
    return std::tuple(entry.equipType == kCrystal, entry.item->level(), entry.colorID, entry.item->equipid());
  });
}

Records<EquipItem> sparePets() {
  return sorted(gearWhere([](auto& entry) { return entry.equipType == kPet; }), [](const EquipEntry& entry) {
    return std::tuple(entry.colorID, entry.item->level(), entry.item->equipid());
  });
}

Records<EquipItem> gearForSale() {
  return sorted(gearWhere([](auto& entry) { return entry.equipType != kPet && canBeSold(entry); }),
                [](const EquipEntry& entry) { return priceOf(*entry.item); });
}

Records<EquipItem> petsForSale() {  // the least first
  auto pets = sorted(gearWhere([](auto& entry) { return entry.equipType == kPet && canBeSold(entry); }),
                     [](auto&) { return 0; });
  std::ranges::reverse(pets);
  return pets;
}

Records<ItemInfo> things() {
  Records<ItemInfo> all;
  for (auto& entry : rangeDaojuData(dataCenter().baoguoData())) all.push_back(entry.item);
  return all;
}

Records<ItemInfo> thingsForSale() {
  auto all = things();
  std::erase_if(all, [](auto& item) { return priceOf(*item) <= 0; });
  return all;
}

Records<EquipSuipian> fragments() {
  Records<EquipSuipian> all = dataCenter().suipianData();
  std::erase_if(all, [](auto& fragment) { return !config().equipSuipianConfig()[fragment->equipsuipianid()]; });
  rangeSuipianData(all);
  return all;
}

int64_t priceOf(const EquipItem& piece) {
  int64_t spent = 0;
  const Row steps = config().equipLevelUpConfig();
  for (int level = 1; level < piece.level() && steps[level]; ++level) spent += steps[level].num("needCoin");
  return rowOf(piece).num("basePrice") * int64_t(kTenths) + kRat * spent;
}
int64_t priceOf(const ItemInfo& item) {
  return config().wupingConfig()[item.itemid()].num("sellPrice") * int64_t(kTenths) * item.itemnum();
}
int64_t priceOf(const EquipSuipian& fragment) {
  return config().equipSuipianConfig()[fragment.equipsuipianid()].num("sellPrice") * int64_t(kTenths) *
         fragment.number();
}

int gearOfFragment(int fragmentId) { return counterpart(fragmentId, thing::gear); }
