#include "EquipInfoPanel.h"
#include "GearCard.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "page.h"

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
      card.act("重铸", [this, crystal = card.entry.piece] { recast(*crystal); });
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

  void recast(const EquipItem& crystal) {
    const int price = config().sparComposeConfig()[config().equipConfig()[crystal.equipid()].num("colorID")].num("rebuildCost");
    confirm(fmt::format("重铸随机生成同种颜色晶石（本种晶石除外），需要消耗钻石{}， 是否继续？？", price), [uid = crystal.equipuid(), price] {
      if (dataCenter().diamond() < price) return createAutoCloseAlert("钻石不足!");
      EquipSparResetRequestMessage request;
      request.set_equipuid(uid);
      client().send(request);
    });
  }

  Rows<GearCard> list = rows<GearCard>("listNod");
};

const RegisterScreen<SparItem> registered;

}  // namespace
