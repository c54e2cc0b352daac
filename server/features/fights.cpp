// Requests that start a fight: the mode's own result first, where there is one, then the record.
#include "answers.h"
#include "arena.pb.h"
#include "explore.pb.h"
#include "fb.pb.h"
#include "fight.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "guide.pb.h"
#include "navigation.pb.h"
#include "protect.pb.h"
#include "rob.pb.h"
#include "tower.pb.h"

namespace practice {
namespace {

enum Lineup { stages = 1, arena = 3, protection = 4, escort = 8, guild = 10, exploration = 11, boss = 15, tower = 16, towerBoss = 17 };

template <class Asked, int lineup> FightRecordResult record(const Asked&, Player& player) { return makeFight(player, lineup); }

template <class Asked, int lineup> void fight(const Asked&, Player& player) { player.push(makeFight(player, lineup)); }

ArenaFightOverResultMessage fightArena(const ArenaStartFightRequestMessage&, Player& player) {
  player.push(makeFight(player, arena));
  return player.of<ArenaFightOverResultMessage>();
}

const Answers registered{
    record<GuideFirstFightRequestMessage, stages>,
    record<FBStartFightRequestMessage, stages>,
    record<ProtectStartFightRequestMessage, protection>,
    record<FightRecordRequest, stages>,
    record<FightHistoryQueryRequest, stages>,
    record<FightHistoryQueryGFestivalRequest, stages>,
    fightArena,
    fight<RobFightRequestMessage, stages>,
    fight<NavStartFightRequestMessage, escort>,
    fight<GHQieCuoRequestMessage, arena>,
    fight<GHFbStartFightRequestMessage, guild>,
    fight<ExploreStartFightRequestMessage, exploration>,
    fight<WorldBossFightRequestMessage, boss>,
    fight<TowerFightRequestMessage, tower>,
    fight<BossFightRequestMessage, towerBoss>,
};

}  // namespace
}  // namespace practice
