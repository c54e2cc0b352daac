#include "barracks.h"
#include "config.h"
#include "data_center.h"
#include "heroes/keys.h"
#include "item_detail.h"
#include "keys.h"
#include "page.h"

namespace {

// The drill yard: two gates behind which soldiers are made, and those who wait for a troop.
class ProduceSoldierItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_ProduceSoldierItem;
  explicit ProduceSoldierItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("bingzhongMBn", [] { gameUI().openOrGet(kCCB_SoliderShowPanel); });
    on<ProduceQueryResultMessage>([this](auto& told) { show(told); });
  }

 private:
  void show(const ProduceQueryResultMessage& told) {
    const int most = config().buyTiliCoinLimit()[dataCenter().vip()].num("maxHeroNum");
    ui.get<Label>("limitBTF")
        .setText(fmt::format("当前: {}人(包含编队士兵)/上限{}人,提升vip增加屯兵上限", told.soliders_size(), most));
    std::vector<CrewMember> free;
    for (auto& soldier : told.soliders())
      if (soldier.fid().empty()) free.push_back({CardView::of(soldier)});
    list.each() = [free](CrewCell& cell, int i) {
      const auto& card = free[size_t(i)].card;
      addClickEventForIcon(cell.ui.get<Node>("iconNod"), {.id = card.id, .quality = card.color, .stage = card.stage});
    };
    list.show(free, Reload::keepPlace);
    gates.show(told);
  }

  Rows<CrewCell> list = rows<CrewCell>("listNod", {.perRow = 5});
  DrillGates gates{*this};
};

const RegisterScreen<ProduceSoldierItem> registered;

}  // namespace
