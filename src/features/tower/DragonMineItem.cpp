#include "offers.h"
#include "TowerClr.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "icons.h"
#include "keys.h"
#include "lineup/lineups.h"
#include "lineup_types.h"
#include "page.h"
#include "quality.h"
#include "shop/ShopClr.h"
#include "tower.pb.h"
#include "ways.h"

namespace {

// The mine's page: the layer that comes next, and what stands on the way.
class DragonMineItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_DragonMineItem;
  explicit DragonMineItem(Layout& layout) : BaseItem(layout) {
    for (auto* untold : {"historyStarTTF", "tongguanStarTTF"}) ui.get<Label>(untold).setText("");
    button("closeMBn", [this] { close(); });
    opens("rewardMBn", kCCB_DMRewardPanel);
    opens("personalMBn", kCCB_DMPersonalDetailsPanel);
    opens("secretShopMBn", kCCB_DMElitShopPanel);
    opens("rankMBn", kCCB_DMRankingListPanel);
    opens("elitMBn", kCCB_DMElitPanel);
    button("shopMBn", [] { room<ShopClr>().shopQuery(TYPE_TOWER); });
    button("onekeyMBn", [this] {
      rememberHeroes();
      request(TowerSweepRequestMessage());
    });
    button("resetMBn", [this] { reset(); });
    button("fightMBn", [this] { fight(); });
    on<TowerQueryResultMessage>([this](auto& now) {
      show();
      if (std::exchange(layer_, now.currentlayer()) != now.currentlayer()) ui.run("liftTL");
      if (now.isneedaddattribute()) gameUI().openOrGet(kCCB_DMAddPDPanel);
    });
    ui.get<Node>("secretShopNod").setVisible(false);
    if (tower()) show();  // as it was last; the answer may know better
    client().send(TowerQueryRequestMessage());
  }

 private:
  const TowerQueryResultMessage* tower() const { return room<TowerClr>().tower().get(); }

  void opens(const char* name, Key screen) {
    button(name, [this, screen] {
      if (tower()) gameUI().openOrGet(screen);
    });
  }

  void show() {
    const auto& now = *tower();
    ui.get<Label>("historyStarTTF").setText(now.historystar());
    ui.get<Label>("tongguanStarTTF").setText(now.statisticsstar());
    const Row layer = config().table("towerLayerConfig")[now.currentlayer()];
    showIcon(ui.get<Node>("numNod"), {digits("digit_", now.currentlayer(), 128)});
    conditionTTF.setText(layer ? layer.text("condition") : "恭喜您已通关!");
    ui.get<Node>("layerNod").setVisible(bool(layer));
    ui.get<Node>("fightNod").setVisible(bool(layer));
    ui.get<Node>("secretShopNod").setVisible(now.isshowsecretshop());
    ui.get<Label>("fightingTTF").setText(lineupToBegin(kCardPos_Tower).power);
    showResets();
  }
  void showResets() {
    if (tower()) numBTF.setText(tower()->surplusfreeresetcount());
  }

  void reset() {
    if (!tower()) return;
    if (tower()->currentlayer() == 1 && !tower()->islosed()) return say("还没有开始挑战，不用重置");
    if (tower()->surplusfreeresetcount() > 0)
      return confirm("是否重置", [] { client().send(TowerResetRequestMessage()); });
    if (!mayBuy("buyTowerResetLimit", tower()->alreaybuycount())) return;
    const int price = config().table("buyTower")[1].num("needDiamond");
    const auto question = [this, price]() -> std::string {
      return !tower() || tower()->surplusfreeresetcount() > 0
                 ? ""
                 : fmt::format("免费重置次数用尽，是否花费{}钻石再次重置？", price);
    };
    confirm(question, [this] { ask(BuyResetCountRequestMessage(), [this] { showResets(); }); });
  }

  void fight() {
    if (!tower()) return;
    if (tower()->islosed()) return say("挑战失败，请重置后再次挑战");
    gameUI().openOrGet(kCCB_DMSelectDifficultyPanel);
  }

  int layer_ = 0;  // that the lift shows
  Label& conditionTTF = outlet("conditionTTF");
  Label& numBTF = outlet("numBTF");
};

const RegisterScreen<DragonMineItem> registered;
const RegisterWay way{kCCB_DragonMineItem, opens, systemLevel};

}  // namespace
