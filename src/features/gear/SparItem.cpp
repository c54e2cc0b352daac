#include "EquipInfoPanel.h"
#include "GearCard.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "growth.h"
#include "keys.h"
#include "page.h"
#include "rules.h"
#include "ways.h"

namespace {

// The crystals that nobody wears: made from spare gear, and cast anew until the right one comes.
class SparItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_SparItem;
  explicit SparItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("hechengMBn", [] { gameUI().openOrGet(kCCB_SparSelectPanel); });
    list.each() = [this](GearCard& card, int) {
      card.onIcon([piece = card.entry.piece] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece}); });
      card.act("重铸", [this, crystal = card.entry.piece] { recast(*this, *crystal); });
    };
    keep(dataCenter().equipBagChanged.connect([this] { refresh(); }));
    refresh();
  }

 private:
  void refresh() {
    Records<EquipItem> crystals;
    for (const auto& entry : rangeEquipData(dataCenter().beibaoData()))
      if (entry.equipType == kCrystal && entry.item->onwhichcard().empty()) crystals.push_back(entry.item);
    ui.get<Node>("noneTTF").setVisible(crystals.empty());
    list.show(entriesOf(crystals), Reload::keepPlace);
  }

  Rows<GearCard> list = rows<GearCard>("listNod");
};

const RegisterScreen<SparItem> registered;
const RegisterWay way{kCCB_SparItem, opens, [](auto) { return systemLevel("MyTownItem"); }};

}  // namespace
