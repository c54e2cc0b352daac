#include "GearCard.h"
#include "SparComposePanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "keys.h"
#include "rules.h"

namespace {

constexpr int kPurple = 4, kOrange = 5;

bool makesCrystals(const EquipEntry& entry) {
  if (!entry.item->onwhichcard().empty()) return false;
  if (entry.equipType == kCrystal) return entry.colorID < kOrange;
  return entry.equipType >= kWeapon && entry.equipType <= kBoots && entry.colorID == kPurple && !entry.item->stoneid();
}

// What a crystal is to be made of.
class SparSelectPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SparSelectPanel;
  explicit SparSelectPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list.each() = [this](GearCard& card, int) {
      card.act("选择", [this, id = card.entry.piece->equipid()] {
        gameUI().openOrGet<SparComposePanel>().show(id);
        close();
      });
    };
    keep(dataCenter().equipBagChanged.connect([this] { refresh(); }));
    refresh();
  }

 private:
  void refresh() {
    auto entries = rangeEquipData(dataCenter().beibaoData());
    std::erase_if(entries, [](auto& entry) { return !makesCrystals(entry); });
    std::ranges::stable_sort(entries, std::greater<>(), [](auto& entry) {
      return std::tuple(entry.equipType == kCrystal, entry.item->level(), entry.colorID, entry.item->equipid());
    });
    Records<EquipItem> materials;
    for (auto& entry : entries) materials.push_back(entry.item);
    ui.get<Node>("noneTTF").setVisible(materials.empty());
    list.show(entriesOf(materials), Reload::keepPlace);
  }
  Rows<GearCard> list = rows<GearCard>("listNod");
};

const RegisterScreen<SparSelectPanel> registered;

}  // namespace
