// How a fight ends, and the ways out of it.
#include "FightToolbar.h"
#include "battle_handler.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "field.h"
#include "game_ui.h"
#include "record_io.h"
#include "result.h"
#include "tick_handler.h"

namespace {
constexpr double kEndDelay = 0.8, kPatience = 3;
constexpr int kStages = 0;
using End = FightMode::End;
using Back = FightMode::Back;
}  // namespace

FightToolbar* BattleHandler::toolbar() const { return gameUI().get<FightToolbar>(); }

void BattleHandler::endFight() {
  state_ = State::ending;
  limit_.stop();
  field_->stop();
  field_->setGameSpeed(1);
  replay_ = false;
  delay_ = after(kEndDelay, [this] { showEnd(); });
}

void BattleHandler::showEnd() {
  state_ = State::result;
  if (auto* bar = toolbar()) bar->setTopNodeVisible(false);
  tickHandler().clear();

  const auto& mode = *setup_.mode;
  FightEnd end{
      .result = dataCenter().lastResult(), .ownAlive = FinalStates(record_).ownAlive(), .mission = setup_.mission};
  end.again = end.result != nullptr;
  if (end.again && mode.result.empty()) return leave();
  if (!end.again) {
    if (mode.reports && dataCenter().isReplay()) return askOrGoHome();
    if (mode.end == End::goesHome || (mode.end == End::guides && !showFightGuide())) return goHome();
    if (mode.end == End::guides) return;
    if (mode.outcome && !(end.result = mode.outcome())) {
      warn("the server never said how the fight {} ended", setup_.id);
      return askOrGoHome();
    }
  }
  if (!gameUI().canOpen(mode.result)) return goHome();
  if (!end.again && mode.end == End::tellsServer) {
    note("over {}", setup_.id);
    FBOverRequestMessage over;
    over.set_fbid(setup_.id);
    client().send(over);
    return await();
  }
  note("result {}", mode.result);
  if (auto* screen = dynamic_cast<FightResult*>(&gameUI().add(mode.result))) screen->setData(end);
}

// If the answer takes long, or is a refusal, the way out is open in every fight.
void BattleHandler::await() {
  patience_ = after(kPatience, [this] {
    if (auto* bar = toolbar()) bar->setStuck(true);
  });
}

bool BattleHandler::ask() {
  if (!setup_.mode->ask || !gameUI().canOpen(setup_.mode->page) || std::exchange(asked_, true)) return false;
  note("ask");
  setup_.mode->ask();
  await();
  return true;
}

void BattleHandler::askOrGoHome() {
  if (!ask()) goHome();
}

void BattleHandler::leave() { leaveFight(); }

void BattleHandler::goHome(std::optional<int> page) {
  const int own = setup_.id < 0 ? setup_.id : setup_.guildStage ? kBattle_Null : kStages;
  leave();
  if (auto open = pages.find(page.value_or(own)); open != pages.end()) open->second();
}

void BattleHandler::playReplay(int id) {
  if (id == kBattle_Null) id = setup_.id;
  auto result = dataCenter().lastResult();
  clear();
  gameUI().clear();
  auto record = dataCenter().lastReplay();
  if (!record) return leave();
  replay_ = true;
  dataCenter().setGhFBFlag(guildStage_ && id > 0);
  dataCenter().setFBID(id);
  dataCenter().setLastResult(std::move(result));
  initBattleWithId(id);
  setBattleInfo(*record);
}

bool BattleHandler::goBack() {
  const auto& mode = *setup_.mode;
  const bool skips = mode.maySkip && mode.maySkip();
  if (skips && setup_.id == kBattle_Tansuo) {
    auto place = config().exploreConfig()[dataCenter().exploreMapID()];
    const auto limit = place.num("vipLimit");
    if (dataCenter().vip() < limit) {
      createSimpleAlert(
          fmt::format("{}，vip{}开启跳过功能！", config().exploreMapInfo()[place.num("mapID")].text("mapName"), limit),
          {{"确定"}});
      return false;
    }
  }
  resumeGame();
  client().send(FBQuitHalfWayRequestMessage{});
  if (waitsForServer() || asked_) {
    goHome();
    return false;
  }  // no answer has come
  const Back back = skips ? Back::skips : replay_ ? mode.backInReplays : mode.back;
  switch (back) {
    case Back::skips: skipGame(); break;
    case Back::asks: askOrGoHome(); break;
    case Back::leaves: mode.end == End::goesHome ? goHome() : goHome(kStages);
  }
  return back == Back::skips;
}
