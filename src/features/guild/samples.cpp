#include "samples.h"

#include "GhGetSignInAwardDialog.h"
#include "GhManageDialog.h"
#include "GuildClr.h"
#include "gonghui.pb.h"
#include "result.h"

namespace {

void enter() {
  gameUI().openOrGet(kCCB_HaveGonghuiItem);
  client().send(GHQueryRequestMessage());
}

template <Key const& key> void inTheHall() {
  enter();
  gameUI().openOrGet(key);
}

const Sample hall{kCCB_HaveGonghuiItem, enter};
const Sample applications{kCCB_GhApplyPanel, inTheHall<kCCB_GhApplyPanel>};
const Sample notice{kCCB_GhChangeRemarkDialog, inTheHall<kCCB_GhChangeRemarkDialog>};
const Sample log{kCCB_GhRecordsPanel, inTheHall<kCCB_GhRecordsPanel>};
const Sample mercenaries{kCCB_GhMercenariesPanel, [] {
  enter();
  gameUI().openOrGet(kCCB_GhMercenariesPanel);
  GHAddGuyongjunRequestMessage lend;
  lend.set_carduid("c:10000010");
  askLegion(lend);
  askLegion<GHQueryGuyongjunRequestMessage>();
}};
const Sample board{kCCB_NoHaveGonghuiItem, [] {
  gameUI().add(kCCB_NoHaveGonghuiItem);
  client().send(GHSearchRequestMessage());
}};
const Sample signedIn{kCCB_GhGetSignInAwardDialog, [] { gameUI().add<GhGetSignInAwardDialog>().show(20); }};
const Sample member{kCCB_GhManageDialog, [] {
  gameUI().add<GhManageDialog>().show({.uid = "2000060", .name = "锅炉房老李", .level = 33, .head = 10000027, .post = Post::staff});
}};
const Sample sparred{kCCB_GhPvpResultPanel, [] {
  auto result = std::make_shared<GHQieCuoResultMessage>();
  result->set_success(true);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_GhPvpResultPanel)).setData({result});
}};

}  // namespace
