#include "samples.h"

#include "GhGetSignInAwardDialog.h"
#include "GhManageDialog.h"
#include "guild_dungeon/keys.h"
#include "GuildClr.h"
#include "fight_keys.h"
#include "gonghui.pb.h"
#include "keys.h"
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
const Sample mercenaries(kCCB_GhMercenariesPanel, [] {
  enter();
  gameUI().openOrGet(kCCB_GhMercenariesPanel);
  GHAddGuyongjunRequestMessage lend;
  lend.set_carduid("c:10000010");
  client().send(toGuild(lend));
  client().send(toGuild<GHQueryGuyongjunRequestMessage>());
});
const Sample board(kCCB_NoHaveGonghuiItem, [] {
  gameUI().add(kCCB_NoHaveGonghuiItem);
  GHQueryResultMessage offered;
  offered.mutable_selfghitem()->set_ghid(0);
  const std::pair<const char*, const char*> guilds[] = {{"咸鱼翻身会", "八点打副本，八点半抢宵夜"},
                                                        {"灯塔夜班组", "白天不在，晚上有灯"},
                                                        {"老船长俱乐部", "不催人，只催汤"},
                                                        {"七海搬运队", "招会打结的人"},
                                                        {"浪里小白条", "新人多，船也多"}};
  for (int id = 1; auto& [name, words] : guilds) {
    auto& one = *offered.add_ghitems();
    one.set_ghid(id);
    one.set_name(name);
    one.set_showmsg(words);
    one.set_logo(10110020 + id);
    one.set_total(6 * id);
    one.set_alreadyapply(id == 2);
    ++id;
  }
  Sample::hear(offered);
});
const Sample signedIn{kCCB_GhGetSignInAwardDialog, [] { gameUI().add<GhGetSignInAwardDialog>().show(20); }};
const Sample member(kCCB_GhManageDialog, [] {
  gameUI().add<GhManageDialog>().show(
      {.uid = "2000060", .name = "锅炉房老李", .level = 33, .head = 10000027, .post = Post::staff});
});
const Sample sparred(kCCB_GhPvpResultPanel, [] {
  auto result = std::make_shared<GHQieCuoResultMessage>();
  result->set_success(true);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_GhPvpResultPanel)).setData({result});
});

}  // namespace
