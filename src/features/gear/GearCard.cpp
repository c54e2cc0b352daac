#include "GearCard.h"

#include "EquipInfoPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "item.pb.h"
#include "item_detail.h"

namespace {

constexpr auto kRoughGems = "10399";  // in the ids of things

}  // namespace

void GearCard::show(const GearEntry& shown) {
  entry = shown;
  if (entry.item) {
    const int id = entry.item->itemid();
    const Row row = config().wupingConfig()[id];
    const Icon icon = getLayerByItemID(id, {.count = entry.item->itemnum()});
    const std::string words = row.text("desc");
    showThing(icon, row.num("colorID"), words.substr(0, words.find("，")));  // as far as there is room
    return addClickEventForIcon(*icon.node, {.id = id});
  }
  showGear(*entry.piece);
  const int type = config().equipConfig()[entry.piece->equipid()].num("type");
  badge(type, kPet);
  if (type == kGem) {
    boundSpr.setVisible(false);
    grownSpr.setVisible(false);
  }
  onIcon([piece = entry.piece] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .readOnly = true}); });
}

std::vector<GearEntry> entriesOf(const Records<EquipItem>& pieces) {
  std::vector<GearEntry> entries;
  for (const auto& piece : pieces) entries.push_back({piece, nullptr});
  return entries;
}

std::vector<GearEntry> gemEntries(int fits, bool rough) {
  const Row table = config().equipConfig();
  Records<EquipItem> gems;
  for (const auto& piece : dataCenter().beibaoData()) {
    const Row row = table[piece->equipid()];
    if (row && row.num("type") == kGem && piece->onwhichcard().empty() && (!fits || row.num("fillInType") == fits))
      gems.push_back(piece);
  }
  std::ranges::stable_sort(gems, std::greater(), [&](const auto& gem) {
    return std::pair(table[gem->equipid()].num("colorID"), gem->equipid());
  });
  auto entries = entriesOf(gems);
  if (!rough) return entries;
  for (const auto& item : dataCenter().baoguoData())
    if (std::to_string(item->itemid()).find(kRoughGems) != std::string::npos)
      entries.insert(entries.begin(), {nullptr, item});
  return entries;
}
