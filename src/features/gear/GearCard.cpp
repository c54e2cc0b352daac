#include "GearCard.h"

#include "EquipInfoPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gains.h"
#include "gear_slots.h"
#include "icons.h"
#include "item.pb.h"
#include "item_detail.h"
#include "thing_card.h"

namespace {

constexpr auto kRoughGems = "10399";       // in the ids of things

}  // namespace

void GearCard::show(const GearEntry& shown) {
  entry = shown;
  ui.get<Node>("chooseMBn").setVisible(false);
  tick(false);
  entry.piece ? showPiece(*entry.piece) : showItem(*entry.item);
}

void GearCard::showPiece(const EquipItem& piece) {
  const Row row = config().equipConfig()[piece.equipid()];
  const int type = row.num("type");
  showCard(ui.get<Sprite>("cardSpr"), row.num("colorID"));
  showIcon(ui.get<Node>("iconNod"), getLayerByItemID(piece.equipid(), {.level = piece.level()}));
  ui.get<Label>("nameTTF").setText(row.text("equipName"));
  ui.get<Node>("typeSpr").setVisible(type != kGem);
  typeBadge(ui.get<Sprite>("typeSpr"), type);
  showMain(ui.get<Label>("contentTTF"), ui.get<Label>("valueTTF"), row, piece.level());
  const bool bound = type != kGem && !piece.bindcarduid().empty() && dataCenter().cardBagData().find(piece.bindcarduid());
  ui.get<Node>("bangSpr").setVisible(bound);
  ui.get<Node>("grownSpr").setVisible(type != kGem && piece.level() != 1);
  onTap(ui.get<Node>("iconNod"), [this, shown = entry.piece] {
    if (gameUI().canOpen(kCCB_EquipInfoPanel)) gameUI().openOrGet<EquipInfoPanel>().show({.piece = shown, .readOnly = !fromBag});
  });
}

void GearCard::showItem(const ItemInfo& item) {
  const Row row = config().wupingConfig()[item.itemid()];
  showCard(ui.get<Sprite>("cardSpr"), row.num("colorID"));
  const auto icon = getLayerByItemID(item.itemid(), {.count = item.itemnum()});
  ui.get<Label>("nameTTF").setText(showIcon(ui.get<Node>("iconNod"), icon));
  addClickEventForIcon(*icon.node, {.id = item.itemid()});
  ui.get<Label>("contentTTF").setText(row.text("desc"));
  for (const char* name : {"typeSpr", "valueTTF", "bangSpr", "grownSpr"}) ui.get<Node>(name).setVisible(false);
}

void GearCard::offer(const std::string& caption, std::function<void()> fn) {
  ui.get<Node>("chooseMBn").setVisible(true);
  ui.get<Label>("chooseTTF").setText(caption);
  button("chooseMBn", std::move(fn));
}

void GearCard::tick(bool on) { ui.get<Node>("tickSpr").setVisible(on); }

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
    if (row && row.num("type") == kGem && piece->onwhichcard().empty() && (!fits || row.num("fillInType") == fits)) gems.push_back(piece);
  }
  std::ranges::stable_sort(gems, std::greater(), [&](const auto& gem) {
    return std::pair(table[gem->equipid()].num("colorID"), gem->equipid());
  });
  auto entries = entriesOf(gems);
  if (!rough) return entries;
  for (const auto& item : dataCenter().baoguoData())
    if (std::to_string(item->itemid()).find(kRoughGems) != std::string::npos) entries.insert(entries.begin(), {nullptr, item});
  return entries;
}

static const RegisterPiece<GearCard> registered;
