#include "TowerClr.h"

#include "DMGetRewardPanel.h"
#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "tower.pb.h"

namespace {

void openTower(const Fight& climbed) {
  gameUI().openOrGet(kCCB_DragonMineItem);
  const auto won = std::static_pointer_cast<TowerFightResultMessage>(climbed.outcome);
  if (won && won->awards_size()) gameUI().openOrGet<DMGetRewardPanel>(kUIDepth_notice).show(awardViews(won->awards()));
}

void openBosses(const Fight&) {
  gameUI().openOrGet(kCCB_DragonMineItem);
  gameUI().openOrGet(kCCB_DMElitPanel);
}

}  // namespace

TowerClr::TowerClr() {
  battleHandler().pages[kBattle_Tower] = openTower;
  battleHandler().pages[kBattle_TowerBoss] = openBosses;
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
  store<BossQueryResultMessage>([this](std::shared_ptr<BossQueryResultMessage> now) { bosses_ = std::move(now); });
  store<BuyBossResetCountResultMessage>([this](const BuyBossResetCountResultMessage& bought) {
    if (!bosses_) return;
    bosses_->set_surpluscount(bought.surpluscount());
    bosses_->set_alreaybuybosscount(bought.alreaybuybosscount());
  });
  on<TowerResetResultMessage>([] { client().send(TowerQueryRequestMessage()); });
  on<TowerSweepResultMessage>([] { client().send(TowerQueryRequestMessage()); });
}

void TowerClr::climb(int layer, int difficulty) {
  const Row place = config().table("towerLayerConfig")[layer].rows("childMap")[difficulty];
  gameUI().openOrGet<LineupPanel>().show(
      {.type = kCardPos_Tower, .fight = [=] {
         TowerFightRequestMessage fight;
         fight.set_layer(layer);
         fight.set_star(difficulty);
         battleHandler().begin({.mode = kBattle_Tower, .stage = difficulty, .map = layer, .place = place}, fight);
       }});
}

void TowerClr::fightBoss(int boss) {
  gameUI().openOrGet<LineupPanel>().show(
      {.type = kCardPos_TowerBoss, .fight = [boss] {
         BossFightRequestMessage fight;
         fight.set_bossid(boss);
         battleHandler().begin({.mode = kBattle_TowerBoss, .place = config().table("towerBossConfig")[boss]}, fight);
       }});
}

void TowerClr::bless(int attribute, int stars) {
  AddAttributeRequestMessage wish;
  wish.set_needstar(stars);
  wish.set_attributeid(attribute);
  ask(wish, [this, stars] {
    if (tower_) {
      tower_->set_currentstar(tower_->currentstar() - stars);
      tower_->set_isneedaddattribute(false);
    }
    client().send(AttributeQueryRequestMessage());
  });
}

const RegisterClr<TowerClr> registered;
