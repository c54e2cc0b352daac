#include "ChoiceSoliderPanel.h"
#include "CrewCell.h"
#include "Workplace.h"
#include "config.h"
#include "data_center.h"
#include "guozhan.pb.h"
#include "heroes/keys.h"
#include "item_detail.h"
#include "keys.h"
#include "lineup/HeroFigure.h"
#include "page.h"

namespace {

using Batch = netmessage::guozhan_pb::ProduceCardStruct;
constexpr int kQuality = 4;

// The drill yard: two gates behind which soldiers are made, and those who wait for a troop.
class ProduceSoldierItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_ProduceSoldierItem;
  explicit ProduceSoldierItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("bingzhongMBn", [] { gameUI().openOrGet(kCCB_SoliderShowPanel); });
    for (int n : {1, 2}) {
      button(fmt::format("add{}MBn", n), [this, n] { produce(n); });
      button(fmt::format("jiasu{}MBn", n), [this, n] { hurry(n); });
    }
    on<ProduceQueryResultMessage>([this](auto& told) { show(told); });
  }

 private:
  const Batch& batch(int n) const { return n == 1 ? told_.produceone() : told_.producetwo(); }

  void show(const ProduceQueryResultMessage& told) {
    told_ = told;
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
    showGate(1);
    showGate(2);
  }

  void showGate(int n) {
    const Batch& now = batch(n);
    (n == 1 ? first : second).show(now.cardid(), now.resttime());
    auto& soldier = soldiers_[size_t(n - 1)];
    if (soldier) soldier->node().removeFromParent();
    soldier.reset();
    if (!now.cardid() || now.resttime() <= 0) return;
    soldier = HeroFigure::on(ui.get<Node>(fmt::format("icon{}Nod", n)),
                             {.id = now.cardid(), .color = kQuality, .stage = now.stage(), .level = 1});
    ui.get<Label>(fmt::format("num{}BTF", n)).setText(fmt::format("x{}", now.num()));
  }

  void produce(int n) {
    if (!batch(n).cardid()) gameUI().openOrGet<ChoiceSoliderPanel>().show(told_);
  }
  void hurry(int n) {
    const Batch& now = batch(n);
    if (!now.cardid()) return createAutoCloseAlert("当前没有生产任务!");
    const Row kind = config().soldierTypeConfig()[fmt::format("{}_{}", now.cardid(), now.stage())];
    ProduceTimeReduceRequestMessage asked;
    asked.set_cardid(now.cardid());
    asked.set_stage(now.stage());
    asked.set_index(n);
    offerHurry(*this, kind.num("speedCost"), [asked] { client().send(asked); });
  }

  ProduceQueryResultMessage told_;
  std::array<std::shared_ptr<HeroFigure>, 2> soldiers_;
  Rows<CrewCell> list = rows<CrewCell>("listNod", {.perRow = 5});
  Workplace<ProduceQueryRequestMessage> first{*this, 1}, second{*this, 2};
};

const RegisterScreen<ProduceSoldierItem> registered;

}  // namespace
