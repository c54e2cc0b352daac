#include "fight_mode.h"

#include "arena.pb.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "explore.pb.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "masks.h"
#include "navigation.pb.h"
#include "protect.pb.h"
#include "rob.pb.h"
#include "tower.pb.h"

namespace {

using Back = FightMode::Back;
using End = FightMode::End;

template <class M> void ask(const FightArgs&) {
  SmallLoading2::show();
  client().send(M{});
  SmallLoading2::removeWhenAnswered();
}
void askQuietly(const FightArgs&) { client().send(ExploreQueryRequestMessage{}); }
void askExploreMap(const FightArgs& fight) {
  ExploreMapQueryRequestMessage map;
  map.set_systemid(fight.map);
  client().send(map);
}
void askGuildMap(const FightArgs& fight) {
  GHFbMapInfoRequestMessage map;
  map.set_mapid(fight.map);
  client().send(map);
}

bool always(const FightArgs&) { return true; }
bool whereAllowed(const FightArgs& fight) { return fight.maySkip; }
bool protectedOften(const FightArgs& fight) { return dataCenter().vip() >= 6 && fight.maySkip; }

std::string exploredTooSeldom(const FightArgs& fight) {
  const Row place = config().exploreConfig()[fight.map];
  const int limit = place.num("vipLimit");
  if (dataCenter().vip() >= limit) return "";
  return fmt::format("{}，vip{}开启跳过功能！", config().exploreMapInfo()[place.num("mapID")].text("mapName"), limit);
}

const FightMode kModes[] = {
    {.id = kBattle_Stage,
     .mission = "副本ID:{}",
     .drops = true,
     .end = End::tellsServer,
     .result = kCCB_ResultPanel,
     .outcome = messageId<FBOverResultMessage>()},
    {.id = kBattle_GHFb,
     .mission = "公会副本ID:{}",
     .drops = true,
     .result = kCCB_GhFubenResult,
     .outcome = messageId<GHFbStartFightResultMessage>(),
     .ask = askGuildMap,
     .page = "GhFubenItem",
     .back = Back::asks,
     .pausesLive = false,
     .maySkip = whereAllowed},
    {.id = kBattle_Pvp,
     .mission = "竞技场",
     .system = "1",
     .result = kCCB_PvpResultPanel,
     .outcome = messageId<ArenaFightOverResultMessage>(),
     .ask = ask<ArenaQueryRequestMessage>,
     .page = "PvpItem",
     .back = Back::asks,
     .pausesLive = false},
    {.id = kBattle_PP,
     .mission = "保卫公主{}",
     .system = "2",
     .result = kCCB_ProtectResultPanel,
     .ask = ask<ProtectQueryRequestMessage>,
     .page = "ProtectPrincessPanel",
     .back = Back::asks,
     .pausesLive = false,
     .maySkip = protectedOften},
    {.id = kBattle_Nav,
     .mission = "大航海",
     .end = End::goesHome,
     .outcome = messageId<NavStartFightResultMessage>(),
     .back = Back::goesOn},
    {.id = kBattle_Rob,
     .mission = "抢夺",
     .system = "5",
     .result = kCCB_RobResultPanel,
     .outcome = messageId<RobFightResultMessage>(),
     .ask = ask<RobQueryRequestMessage>,
     .page = "RobItem",
     .back = Back::skips,
     .backInReplays = Back::asks,
     .saysEnd = true},
    {.id = kBattle_Guide, .mission = "新手指引", .system = "7", .end = End::guides},
    {.id = kBattle_GHPvp,
     .mission = "工会切磋",
     .system = "4",
     .result = kCCB_GhPvpResultPanel,
     .outcome = messageId<GHQieCuoResultMessage>(),
     .ask = ask<GHQueryRequestMessage>,
     .page = "HaveGonghuiItem",
     .back = Back::asks,
     .pausesLive = false},
    {.id = kBattle_Tansuo,
     .mission = "副本ID:-7",
     .rounds = 10,
     .result = kCCB_ExploreResultPanel,
     .outcome = messageId<ExploreStartFightResultMessage>(),
     .ask = askExploreMap,
     .page = "ExploreFubenItem",
     .maySkip = always,
     .refusal = exploredTooSeldom},
    {.id = kBattle_Guozhan, .mission = "副本ID:-8", .system = "27", .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_Boss,
     .mission = "副本ID:-9",
     .system = "2",
     .rounds = 15,
     .result = kCCB_WorldBossResult,
     .outcome = messageId<WorldBossFightResultMessage>(),
     .ask = askQuietly,
     .page = "ExploreListItem",
     .back = Back::asks},
    {.id = kBattle_Tower,
     .mission = "魔龙矿井",
     .result = kCCB_DMResultPanel,
     .outcome = messageId<TowerFightResultMessage>(),
     .pausesLive = false},
    {.id = kBattle_TowerBoss,
     .mission = "魔龙精英矿井",
     .result = kCCB_DMBossResultPanel,
     .outcome = messageId<BossFightResultMessage>(),
     .pausesLive = false},
    {.id = kBattle_Festival, .mission = "副本ID:-12", .system = "117", .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_Festival_Stake, .mission = "副本ID:-13", .system = "117", .end = End::goesHome, .back = Back::skips},
    {.id = kBattle_GFestival_Stake,
     .mission = "副本ID:-14",
     .system = "117",
     .end = End::goesHome,
     .back = Back::skips},
    {.id = kBattle_GFestival, .mission = "副本ID:-15", .system = "117", .end = End::goesHome, .back = Back::skips},
};

}  // namespace

std::span<const FightMode> fightModes() { return kModes; }

const FightMode& fightMode(int id) {
  const auto at = std::ranges::find(kModes, id, &FightMode::id);
  return at == std::end(kModes) ? kModes[0] : *at;
}
