#include "battle_clr.h"

#include "battle_handler.h"
#include "data_center.h"
#include "fight.pb.h"
#include "game_ui.h"
#include "masks.h"

namespace {

// The first record of a fight starts it; later ones are its next waves.
void onFightRecordRes(const std::shared_ptr<FightRecordResult>& record) {
  SmallLoading2::remove();
  auto& battle = battleHandler();
  const bool running = battle.isInBattle();
  const int id = dataCenter().fbID();
  if (running ? !battle.takesRecord() : id == kBattle_Null) return warn("a fight record came after its fight was left");
  dataCenter().setLastReplay(record, running);
  if (!running) {
    gameUI().clear();
    battle.initBattleWithId(id);
  }
  battle.setBattleInfo(*record);
}

// A report that never comes, or is refused, leaves nothing behind: the next fight is a live one.
void expectReport() {
  client().whenAnswered([] {
    if (dataCenter().isPvpZhanbao() && !battleHandler().isInBattle()) dataCenter().setFBID(kBattle_Null);
  });
}

const RegisterClr<BattleClr> registered;

}  // namespace

BattleClr::BattleClr() { on<FightRecordResult>(onFightRecordRes); }

void BattleClr::showReport(int fight, const std::string& historyKey) {
  if (historyKey.empty()) return;
  SmallLoading2::show();
  dataCenter().setFBID(fight);
  dataCenter().setIsReplay(true);
  dataCenter().setIsPvpZhanbao(true);
  const bool guilds = fight == kBattle_GFestival || fight == kBattle_GFestival_Stake;
  guilds ? FightHistoryQueryGFestivalRequest(historyKey) : fightHistoryQueryRequest(historyKey);
}

void BattleClr::fightHistoryQueryRequest(const std::string& key) {
  ::FightHistoryQueryRequest request;
  request.set_historykey(key);
  client().send(request);
  expectReport();
}

void BattleClr::FightHistoryQueryGFestivalRequest(const std::string& key) {
  ::FightHistoryQueryGFestivalRequest request;
  request.set_historykey(key);
  client().send(request);
  expectReport();
}
