#include "samples.h"

#include "config.h"
#include "explore.pb.h"
#include "ExploreFubenInfoPanel.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "keys.h"
#include "result.h"

namespace {

template <class M> void fill(M& result) {
  for (int id : {10300006, 10300003, 10300001}) {
    auto& item = *result.add_awarditems();
    item.set_itemid(id);
    item.set_itemnum(2);
  }
}

const Sample list{kCCB_ExploreListItem, [] { client().send(ExploreQueryRequestMessage()); }};
const Sample map(kCCB_ExploreFubenItem, [] {
  ExploreMapQueryRequestMessage map;
  map.set_systemid(1002);
  client().send(map);
});
const Sample stage(kCCB_ExploreFubenInfoPanel, [] {
  gameUI().add<ExploreFubenInfoPanel>().show(
      {.stage = config().table("exploreFBInfo")[10710202], .systemID = 1002, .remainCount = 2});
});
const Sample won(kCCB_ExploreResultPanel, [] {
  auto result = std::make_shared<ExploreStartFightResultMessage>();
  result->set_success(true);
  result->set_fbid(10710202);
  result->set_systemid(1002);
  fill(*result);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ExploreResultPanel)).setData({.result = result, .again = true});
});
const Sample boss(kCCB_WorldBossResult, [] {
  auto result = std::make_shared<WorldBossFightResultMessage>();
  result->set_currhurt(186420);
  result->set_maxhurt(201300);
  result->set_lastindex(41);
  result->set_currindex(16);
  result->set_awardexp(640);
  fill(*result);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_WorldBossResult)).setData({result});
});
const Sample stars{kCCB_ThreeStarRankPanel, [] { client().send(FB3StartCountRequestMessage()); }};

}  // namespace
