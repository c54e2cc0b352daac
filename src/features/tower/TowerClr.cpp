#include "TowerClr.h"

#include "DMGetRewardPanel.h"
#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "tower.pb.h"

namespace {

void openTower() {
  gameUI().openOrGet(kCCB_DragonMineItem);
  auto won = dataCenter().towerResult();
  if (won && won->awards_size()) gameUI().openOrGet<DMGetRewardPanel>(kUIDepth_notice).show(awardViews(won->awards()));
}

void openBosses() {
  gameUI().openOrGet(kCCB_DragonMineItem);
  gameUI().openOrGet(kCCB_DMElitPanel);
}

void begin(int mode, void (*after)()) {
  battleHandler().pages[mode] = after;
  dataCenter().setFBID(mode);
}

}  // namespace

TowerClr::TowerClr() {
  keep(dataCenter().playerChanged.connect([this] {
    tower_ = nullptr;
    bosses_ = nullptr;
  }));
  store<TowerQueryResultMessage>([this](std::shared_ptr<TowerQueryResultMessage> now) { tower_ = std::move(now); });
  store<BuyResetCountResultMessage>([this](const BuyResetCountResultMessage& bought) {
    if (!tower_) return;
    tower_->set_surplusfreeresetcount(bought.surplusfreeresetcount());
    tower_->set_alreaybuycount(bought.alreaybuycount());
  });
  store<BuyResultMessage>([this] {
    if (tower_) tower_->set_isbuy(true);
  });
  store<AddAttributeResultMessage>([this] {
    if (!tower_) return;
    tower_->set_currentstar(tower_->currentstar() - std::exchange(spent_, 0));
    tower_->set_isneedaddattribute(false);
  });
  store<BossQueryResultMessage>([this](std::shared_ptr<BossQueryResultMessage> now) { bosses_ = std::move(now); });
  store<BuyBossResetCountResultMessage>([this](const BuyBossResetCountResultMessage& bought) {
    if (!bosses_) return;
    bosses_->set_surpluscount(bought.surpluscount());
    bosses_->set_alreaybuybosscount(bought.alreaybuybosscount());
  });
  store<TowerFightResultMessage>(
      [](std::shared_ptr<TowerFightResultMessage> end) { dataCenter().setTowerResult(std::move(end)); });
  store<BossFightResultMessage>(
      [](std::shared_ptr<BossFightResultMessage> end) { dataCenter().setTowerBossResult(std::move(end)); });
  on<TowerResetResultMessage>([] { client().send(TowerQueryRequestMessage()); });
  on<TowerSweepResultMessage>([] { client().send(TowerQueryRequestMessage()); });
  on<AddAttributeResultMessage>([] { client().send(AttributeQueryRequestMessage()); });
}

void TowerClr::climb(int layer, int difficulty) {
  dataCenter().setTowerData({layer, difficulty});
  gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Tower, .fight = [layer, difficulty] {
                                            begin(kBattle_Tower, openTower);
                                            TowerFightRequestMessage fight;
                                            fight.set_layer(layer);
                                            fight.set_star(difficulty);
                                            client().send(fight);
                                          }});
}

void TowerClr::fightBoss(int boss) {
  dataCenter().setTowerBossData(boss);
  gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_TowerBoss, .fight = [boss] {
                                            begin(kBattle_TowerBoss, openBosses);
                                            BossFightRequestMessage fight;
                                            fight.set_bossid(boss);
                                            client().send(fight);
                                          }});
}

void TowerClr::bless(int attribute, int stars) {
  spent_ = stars;
  AddAttributeRequestMessage wish;
  wish.set_needstar(stars);
  wish.set_attributeid(attribute);
  client().send(wish);
}

const RegisterClr<TowerClr> registered;
