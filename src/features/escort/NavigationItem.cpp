#include "EscortClr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "help_panels.h"
#include "keys.h"
#include "navigation.pb.h"
#include "neighbours.h"
#include "page.h"
#include "quality.h"

namespace {

constexpr float kSwipe = 320;

// The quay: the goods on offer, other goods for gold, and off they go.
class NavigationItem final : public BaseItem {
 public:
  static constexpr auto key = kItem_Navigation;
  explicit NavigationItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("refreshMBn", [this] { refreshGoods(); });
    button("guizeMBn", [] { showRules("navigation"); });
    button("logMBn", [] { gameUI().openOrGet(kCCB_NavigationLogPanel); });
    button("querenMbn", [this] { start(); });
    button("rightBtn", [this] { toRoutes(); });
    onSwipe(ui.get<Node>("swipeNod"),
            [this](int step) {
              if (step > 0) toRoutes();
            },
            {.reach = kSwipe});
    on<NavQueryResultMessage>([this] { show(); });
    on<NavFlushGoodsResultMessage>([this] { show(); });
    on<NavZhanbaoDrawResultMessage>([this] { show(); });
    show();
  }

 private:
  void show() {
    const auto sea = clr_.sea();
    ui.get<Node>("goodsNod").setVisible(sea && sea->goodsid());
    ui.get<Node>("querenMbn").setVisible(sea && sea->goodsid());
    ui.get<Node>("rightNod").setVisible(!clr_.routes().empty());
    ui.get<Node>("tipSpr").setVisible(sea && sea->zhanbaored());
    ui.get<Node>("noGoodsTTF").setVisible(sea && !sea->goodsid());
    if (!sea) return;
    ui.get<Label>("refreshCostTTF").setText(sea->flushgoodsneedcoin());
    if (!sea->goodsid()) return;
    const Row goods = config().table("navigationGoods")[sea->goodsid()];
    showIconBg(ui.get<Sprite>("iconBgSpr"), ui.get<Sprite>("iconRimSpr"), goods.num("color"), RectType::Fang);
    showPay(ui, sea->goodsid());
    ui.get<Label>("timeTTF").setText(
        fmt::format("{}小时{}", goods.num("duration"), goods.num("husongType") == 1 ? "(单人)" : "(双人)"));
    showRouteName(ui, sea->routetype());
  }

  void refreshGoods() {
    if (!clr_.sea()) return;
    if (dataCenter().gold() < clr_.sea()->flushgoodsneedcoin()) return ::say("金币不足！");
    client().send(NavFlushGoodsRequestMessage());
  }
  void start() {
    if (clr_.sea() && clr_.sea()->goodsid() && fleetIsReady(clr_.sea()->routetype())) clr_.start();
  }
  void toRoutes() {
    if (const auto routes = clr_.routes(); !routes.empty()) clr_.showRoute(routes.front());
  }

  EscortClr& clr_ = room<EscortClr>();
};

const RegisterScreen<NavigationItem> registered;

}  // namespace
