#include "account.pb.h"
#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "ExploreFubenInfoPanel.h"
#include "explore.pb.h"
#include "help_panels.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "offers.h"
#include "rewards.h"

namespace {

void fight(int stage) {
  const int big = config().table("exploreFBInfo")[stage].num("showBig");
  battleHandler().begin({.mode = kBattle_Boss, .bigSlot = big}, WorldBossFightRequestMessage());
}

// The boss that all captains fight together.
class WorldBossPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_WorldBossPanel;
  explicit WorldBossPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("guizeMBn", [] { ShuomingPanel::show(config().exploreConfig()[1005].text("systemUsage")); });
    button("rankMBn", [] { gameUI().openOrGet(kCCB_WorldBossRankPanel); });
    fightMBn.setEnabled(false);
    on<WorldBossQueryResultMessage>([this](auto& boss) { show(boss); });
    client().send(WorldBossQueryRequestMessage());
  }

 private:
  void show(const WorldBossQueryResultMessage& boss) {
    boss_ = boss;
    fightMBn.setEnabled(true);
    const Row stage = config().table("exploreFBInfo")[boss.fbid()];
    ui.get<Label>("indexBTF").setText(boss.currindex() < 0 ? "无名次" : fmt::format("第{}名", boss.currindex() + 1));
    ui.get<Label>("tiliBTF").setText(stage.num("costTili"));
    ui.get<Label>("nameTTF").setText(stage.text("fbName"));
    ui.get<Label>("remarkBTF").setText(stage.text("fbDesc"));
    countBTF.setText(boss.remaincount());
    showRewards(outlet("dropNod"), exploreDrops(config().table("exploreFBAward")[boss.fbid()]),
                {.step = 138, .names = true});
    ui.get<Bar>("hpSpr").setPercent(boss.totalhp() > 0 ? float(100.0 * double(boss.nowhp()) / double(boss.totalhp()))
                                                       : 0);
    const auto picture = config().cardinfo()[today(stage.rows("monsters"))[0].num("monsterID")].text("resourceID");
    if (picture.empty()) return;
    sheet(fmt::format("card/card/{}.plist", picture));
    ui.get<Sprite>("bossSpr").setFrame(fmt::format("card_{}.png", picture));
  }

  void onFight() {
    if (boss_.remaincount() <= 0) return buyFight();
    gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Boss, .fight = [stage = boss_.fbid()] { fight(stage); }});
  }

  void buyFight() {
    const auto price = [this] { return config().table("buyBoss")[boss_.buycount() + 1]; };
    if (!mayBuy("buyBossLimit", price() ? boss_.buycount() : INT_MAX)) return;
    const auto question = [this, price]() -> std::string {
      return boss_.remaincount() > 0 ? "" : fmt::format("是否支付{}钻石重置BOSS挑战次数?", price().num("price"));
    };
    confirm(question, [this] {
      ask(BuyBossRemainCountRequestMessage(), [this](const BuyBossRemainCountResultMessage& now) { bought(now); });
    });
  }
  void bought(const BuyBossRemainCountResultMessage& fights) {
    boss_.set_buycount(fights.buycount());
    boss_.set_remaincount(fights.remaincount());
    countBTF.setText(fights.remaincount());
  }

  WorldBossQueryResultMessage boss_;
  Label& countBTF = outlet("countBTF");
  Button& fightMBn = button("fightMBn", [this] { onFight(); });
};

const RegisterScreen<WorldBossPanel> registered;

}  // namespace
