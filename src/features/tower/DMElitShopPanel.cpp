#include "TowerClr.h"
#include "config.h"
#include "game_ui.h"
#include "item_detail.h"
#include "icons.h"
#include "keys.h"
#include "tower.pb.h"

namespace {

// The merchant who sits on some layers, with one thing to sell.
class DMElitShopPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMElitShopPanel;
  explicit DMElitShopPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<TowerQueryResultMessage>([this](auto& now) { now.isshowsecretshop() ? show() : close(); });
    show();
  }

 private:
  void show() {
    const auto tower = room<TowerClr>().tower();
    if (!tower) return;
    ui.get<Label>("titleBTF").setText(fmt::format("第{}层神秘商人", tower->currentlayer()));
    offer_ = tower->shopitemid();
    for (Row row : config().table("towerFailShopConfig"))
      if (row.num("id") == offer_) show(row);
    showBought(tower->isbuy());
  }
  void show(const Row& offer) {
    const auto award = AwardView::of(offer);
    const auto icon = getLayerByItemID(award);
    auto& place = ui.get<Node>("itemNod");
    ui.get<Label>("nameTTF").setText(showIcon(place, icon, 1.2f));
    addClickEventForIcon(*icon.node, {.id = award.id, .quality = award.color});
    ui.get<Label>("originalPriceBTF").setText(offer.num("primeCost"));
    ui.get<Label>("newPriceBTF").setText(offer.num("currentCost"));
    cost_ = offer.num("currentCost");
  }

  void buyOffer() {
    confirm([this, offer = offer_] { return offer == offer_ ? fmt::format("是否花费{}钻石购买物品", cost_) : ""; },
            [this] { request(BuyRequestMessage(), [this] { showBought(true); }); });
  }

  void showBought(bool bought) {
    buyMBn.setEnabled(!bought);
    ui.get<Node>("priceNod").setVisible(!bought);
    ui.get<Label>("bt2BTF").setText(bought ? "已购买" : "");
  }

  int offer_ = 0, cost_ = 0;
  Button& buyMBn = button("buyMBn", [this] { buyOffer(); });
};

const RegisterScreen<DMElitShopPanel> registered;

}  // namespace
