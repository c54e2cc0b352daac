#include "samples.h"

#include "GhFubenInfoPanel.h"
#include "fight_keys.h"
#include "keys.h"
#include "result.h"

namespace {

constexpr int kChapter = 10950001, kStage = 10740101;

template <class Request> void ask(Request request) {
  request.set_mapid(kChapter);
  if constexpr (requires { request.set_fbid(kStage); }) request.set_fbid(kStage);
  client().send(request);
}

const Sample map(kCCB_GhFubenItem, [] {
  gameUI().add(kCCB_GhFubenItem);
  ask(GHFbMapInfoRequestMessage());
});
const Sample ranking(kCCB_GhFubenRankPanel, [] {
  gameUI().add(kCCB_GhFubenRankPanel);
  ask(GHFbMapRankRequestMessage());
});
const Sample record(kCCB_GhServerFubenRankPanel, [] {
  gameUI().add(kCCB_GhServerFubenRankPanel);
  ask(GHFbRankQueryRequestMessage());
});
const Sample stage(kCCB_GhFubenInfoPanel, [] {
  GHFbMapInfoResultMessage info;
  info.set_mapid(kChapter);
  info.set_fbid(kStage);
  info.set_fbprogress(42);
  auto& enemies = *info.add_ghfbs();
  enemies.set_fbid(kStage);
  for (int place : {1, 2, 3}) {
    auto& enemy = *enemies.add_enemys();
    enemy.set_cardid(10001000 + place);
    enemy.set_cardlevel(12);
    enemy.set_cardcolor(2);
    enemy.set_cardpos(-place);
    enemy.set_hp((place - 1) * 50);
    enemy.set_hplimit(100);
  }
  gameUI().add<GhFubenInfoPanel>().show(info, kStage);
});
const Sample fought(kCCB_GhFubenResult, [] {
  auto result = std::make_shared<GHFbStartFightResultMessage>();
  result->set_fbid(kStage);
  result->set_hurt(48210);
  result->set_coin(16000);
  for (int id : {10410007, 10300002}) {
    auto& item = *result->add_awarditems();
    item.set_itemid(id);
    item.set_itemnum(30);
  }
  dynamic_cast<FightResult&>(gameUI().add(kCCB_GhFubenResult)).setData({result});
});

}  // namespace
