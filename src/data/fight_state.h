// The fight that is set up, on or just over.
#pragma once
#include "bag.h"
#include "fight_ids.h"
#include "model_value.h"

// The escort whose page to show after a fight, and the screens to open there, in order.
struct NavigationData {
  int index = 0;
  std::vector<std::function<void()>> openPanel;
};

struct TowerData {
  int layer = 0, difficulty = 0;
};

class FightState {
 public:
  int fbID() const { return fbID_; }

  // The records of the last fight, one for each wave. Each call of lastReplay gives the next one, after the last the
  // first again; leaving a fight goes back to the first, so that a replay that was cut short starts anew.
  void setLastReplay(std::shared_ptr<FightRecordResult> record, bool append);
  std::shared_ptr<FightRecordResult> lastReplay();
  size_t lastReplayCount() const { return replays_.size(); }
  const Records<FightRecordResult>& replays() const { return replays_; }

  // These end with the fight: setFBID, with which every fight begins and ends, forgets them.
  // The message of the result screen shown last: with one, the end of a fight is the end of its replay.
  MODEL_VALUE(std::shared_ptr<google::protobuf::Message>, lastResult, setLastResult)
  MODEL_VALUE(bool, isReplay, setIsReplay)          // a stored report is shown: its end leads back to the list
  MODEL_VALUE(bool, isPvpZhanbao, setIsPvpZhanbao)  // the fight about to start is a stored report
  MODEL_VALUE(int, gameSpeed, setGameSpeed)         // 0: not chosen yet

  // What the server said about a fight's end, before its record.
  MODEL_VALUE(std::shared_ptr<ArenaFightOverResultMessage>, pvpResultInfo, setPvpResultInfo)
  MODEL_VALUE(std::shared_ptr<RobFightResultMessage>, robResult, setRobResult)
  MODEL_VALUE(std::shared_ptr<GHQieCuoResultMessage>, ghPvpResult, setGhPvpResult)
  MODEL_VALUE(std::shared_ptr<GHFbStartFightResultMessage>, ghFubenResult, setGhFubenResult)
  MODEL_VALUE(std::shared_ptr<ExploreStartFightResultMessage>, exploreResult, setExploreResult)
  MODEL_VALUE(std::shared_ptr<WorldBossFightResultMessage>, wordBoss, setWordBoss)
  MODEL_VALUE(std::shared_ptr<TowerFightResultMessage>, towerResult, setTowerResult)
  MODEL_VALUE(std::shared_ptr<BossFightResultMessage>, towerBossResult, setTowerBossResult)

  // What the player chose for it; 0: nothing yet.
  MODEL_VALUE(int, exploreMapID, setExploreMapID)
  MODEL_VALUE(int, exploreFubenID, setExploreFubenID)
  MODEL_VALUE(int, wordBossBfID, setWordBossBfID)
  MODEL_VALUE(TowerData, getTowerData, setTowerData)
  MODEL_VALUE(int, towerBossData, setTowerBossData)
  MODEL_VALUE(int, ppLevelID, setPPLevelID)
  MODEL_VALUE(int, protectPrincessNum, setProtectPrincessNum, -1)  // resets left; -1: not known
  MODEL_VALUE(int, festivalStakeType, setFestivalStakeType)
  MODEL_VALUE(int, gfestivalStakeType, setGFestivalStakeType)
  MODEL_LIST(std::optional<NavigationData>, navigationData, setNavigationData)

  // A guild stage: its map, whether such a fight is on, and whether it may be skipped.
 public:
  int ghFubenID() const { return ghFubenID_; }
  void setGhFubenID(int mapId) {
    ghFubenID_ = mapId;
    setGhFBFlag(true);
  }
  MODEL_VALUE(bool, ghFBFlag, setGhFBFlag)
  MODEL_VALUE(bool, ghFubenSkipFlag, setGhFubenSkipFlag)

 protected:
  int fbID_ = kBattle_Null;
  size_t nextReplay_ = 0;

 private:
  Records<FightRecordResult> replays_;
  int ghFubenID_ = 0;
};
