#include "samples.h"

#include "DMGetRewardPanel.h"
#include "TowerClr.h"
#include "data_center.h"
#include "fight_keys.h"
#include "keys.h"
#include "result.h"
#include "tower.pb.h"

namespace {

// On the twelfth layer, with a blessing due and the merchant near.
void climb() {
  auto tower = std::make_shared<TowerQueryResultMessage>();
  tower->set_currentlayer(12);
  tower->set_currentstar(7);
  tower->set_historystar(86);
  tower->set_statisticsstar(31);
  for (int id : {30, 61, 92}) tower->add_attributeidarray(id);
  tower->set_isshowsecretshop(true);
  tower->set_shopitemid(1);
  room<TowerClr>().take(tower);
}

template <class Result> std::shared_ptr<Result> won() {
  auto result = std::make_shared<Result>();
  result->set_success(true);
  for (int id : {10410001, 10410010, 10300002}) {
    auto& item = *result->add_awards();
    item.set_itemid(id);
    item.set_itemnum(200);
  }
  return result;
}

template <Key const& key> void onTheWay() {
  climb();
  gameUI().add(key);
}

const Sample ways{kCCB_DMSelectDifficultyPanel, onTheWay<kCCB_DMSelectDifficultyPanel>};
const Sample blessings{kCCB_DMAddPDPanel, onTheWay<kCCB_DMAddPDPanel>};
const Sample chests{kCCB_DMRewardPanel, onTheWay<kCCB_DMRewardPanel>};
const Sample merchant{kCCB_DMElitShopPanel, onTheWay<kCCB_DMElitShopPanel>};
const Sample rewards(kCCB_DMGetRewardPanel, [] {
  gameUI().add<DMGetRewardPanel>().show(awardViews(won<BossFightResultMessage>()->awards()));
});
const Sample sweep(kCCB_DMSaodangPanel, [] {
  TowerSweepResultMessage swept;
  for (int first : {1, 4, 7}) {
    *swept.add_items()->mutable_items() = won<BossFightResultMessage>()->awards();
    swept.add_startlayer(first);
    swept.add_endlayer(first + 2);
    swept.add_awardcoin(12000 * first);
    swept.add_awardtowercoin(90);
    auto& gained = *swept.add_attrs();
    gained.set_attributekey("GONGJILI");
    gained.set_attributevalue(9);
  }
  showSweep(swept);
});
const Sample layer(kCCB_DMResultPanel, [] {
  climb();
  auto result = won<TowerFightResultMessage>();
  result->set_gold(12800);
  result->set_towercoin(40);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_DMResultPanel)).setData({.result = result, .map = 12, .stage = 2});
});
const Sample boss(kCCB_DMBossResultPanel, [] {
  dynamic_cast<FightResult&>(gameUI().add(kCCB_DMBossResultPanel)).setData({won<BossFightResultMessage>()});
});

}  // namespace
