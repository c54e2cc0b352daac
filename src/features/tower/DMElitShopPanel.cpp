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
    const auto tower = room<TowerClr>().tower();
    if (!tower) return;
    ui.get<Label>("titleBTF").setText(fmt::format("第{}层神秘商人", tower->currentlayer()));
    for (Row row : config().table("towerFailShopConfig"))
      if (row.num("id") == tower->shopitemid()) show(row);
    if (tower->isbuy()) showBought();
  }

 private:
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
    confirm(fmt::format("是否花费{}钻石购买物品", cost_),
            [this] { request(BuyRequestMessage(), [this] { showBought(); }); });
  }
  void showBought() {
    buyMBn.setEnabled(false);
    ui.get<Node>("priceNod").setVisible(false);
    ui.get<Label>("bt2BTF").setText("已购买");
  }

  Button& buyMBn = button("buyMBn", [this] { buyOffer(); });
  int cost_ = 0;
};

const RegisterScreen<DMElitShopPanel> registered;

}  // namespace
