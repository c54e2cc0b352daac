#include "fight_mode.h"

#include "arena.pb.h"
#include "client.h"
#include "data_center.h"
#include "explore.pb.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "masks.h"
#include "protect.pb.h"
#include "rob.pb.h"
#include "tower.pb.h"

namespace {

using Back = FightMode::Back;
using End = FightMode::End;

template <auto getter> std::shared_ptr<Message> outcome() { return std::mem_fn(getter)(dataCenter()); }

template <class M> void ask() {
  client().send(M{});
  SmallLoading2::show();
  SmallLoading2::removeWhenAnswered();
}
void askQuietly() { client().send(ExploreQueryRequestMessage{}); }
void askExploreMap() {
  ExploreMapQueryRequestMessage map;
  map.set_systemid(dataCenter().exploreMapID());
  client().send(map);
}
void askGuildMap() {
  GHFbMapInfoRequestMessage map;
  map.set_mapid(dataCenter().ghFubenID());
  client().send(map);
}

bool always() { return true; }
bool protectedOften() { return dataCenter().vip() >= 6 && dataCenter().protectPrincessNum() == 0; }
bool guildAllows() { return dataCenter().ghFubenSkipFlag(); }

const FightMode kModes[] = {
    {.id = 0, .end = End::tellsServer, .result = kCCB_ResultPanel},
    {.id = 1,
     .result = kCCB_GhFubenResult,
     .outcome = outcome<&FightState::ghFubenResult>,
     .ask = askGuildMap,
     .page = kCCB_GhFubenItem,
     .back = Back::asks,
     .pausesLive = false,
     .maySkip = guildAllows},
    {.id = kBattle_Pvp,
     .mission = "竞技场",
     .system = "1",
     .result = kCCB_PvpResultPanel,
     .outcome = outcome<&FightState::pvpResultInfo>,
     .reports = true,
     .ask = ask<ArenaQueryRequestMessage>,
     .page = kCCB_PvpItem,
     .back = Back::asks,
     .pausesLive = false},
    {.id = kBattle_PP,
     .mission = "保卫公主",
     .system = "2",
     .result = kCCB_ProtectResultPanel,
     .ask = ask<ProtectQueryRequestMessage>,
     .page = kCCB_ProtectPrincessPanel,
     .back = Back::asks,
     .pausesLive = false,
     .maySkip = protectedOften},
    {.id = kBattle_Nav, .mission = "大航海", .end = End::goesHome, .result = kCCB_ResultPanel},
    {.id = kBattle_Rob,
     .mission = "抢夺",
     .system = "5",
     .result = kCCB_RobResultPanel,
     .outcome = outcome<&FightState::robResult>,
     .reports = true,
     .ask = ask<RobQueryRequestMessage>,
     .page = kCCB_RobItem,
     .back = Back::skips,
     .backInReplays = Back::asks,
     .saysEnd = true},
    {.id = kBattle_Guide, .mission = "新手指引", .system = "7", .end = End::guides, .result = kCCB_ResultPanel},
    {.id = kBattle_GHPvp,
     .mission = "工会切磋",
     .system = "4",
     .result = kCCB_GhPvpResultPanel,
     .outcome = outcome<&FightState::ghPvpResult>,
     .ask = ask<GHQueryRequestMessage>,
     .page = kCCB_HaveGonghuiItem,
     .pausesLive = false},
    {.id = kBattle_Tansuo,
     .rounds = 10,
     .result = kCCB_ExploreResultPanel,
     .outcome = outcome<&FightState::exploreResult>,
     .ask = askExploreMap,
     .page = kCCB_ExploreFubenItem,
     .maySkip = always},
    {.id = kBattle_Guozhan, .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_Boss,
     .system = "2",
     .rounds = 15,
     .result = kCCB_WorldBossResult,
     .outcome = outcome<&FightState::wordBoss>,
     .ask = askQuietly,
     .page = kCCB_ExploreListItem,
     .back = Back::asks},
    {.id = kBattle_Tower,
     .mission = "魔龙矿井",
     .result = kCCB_DMResultPanel,
     .outcome = outcome<&FightState::towerResult>,
     .pausesLive = false},
    {.id = kBattle_TowerBoss,
     .mission = "魔龙精英矿井",
     .result = kCCB_DMBossResultPanel,
     .outcome = outcome<&FightState::towerBossResult>,
     .pausesLive = false},
    {.id = kBattle_Festival, .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_Festival_Stake, .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_GFestival_Stake, .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_GFestival, .end = End::goesHome, .back = Back::skips},
};

}  // namespace

const FightMode& fightMode(int fightId, bool guildStage) {
  const int id = fightId > 0 ? guildStage : fightId;
  auto at = std::find_if(std::begin(kModes), std::end(kModes), [id](auto& mode) { return mode.id == id; });
  return at == std::end(kModes) ? kModes[0] : *at;
}
