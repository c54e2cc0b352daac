// How a fight ends, and the ways out of it.
#include "FightToolbar.h"
#include "battle_handler.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "field.h"
#include "game_ui.h"
#include "ghfb.pb.h"
#include "record_io.h"
#include "result.h"
#include "tick_handler.h"

namespace {
constexpr double kEndDelay = 0.8;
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
  FightEnd end{dataCenter().lastResult(), FinalStates(record_).ownAlive()};
  const bool again = end.result != nullptr;
  if (again && mode.result.empty()) return leave();
  if (!again) {
    if (mode.reports && dataCenter().isReplay()) return ask();
    if (mode.end == End::goesHome || (mode.end == End::guides && !showFightGuide())) return goHome(setup_.id);
    if (mode.end == End::guides) return;
    if (mode.outcome && !(end.result = mode.outcome())) warn("the server never said how the fight {} ended", setup_.id);
  }
  if (!gameUI().canOpen(mode.result) || (mode.outcome && !end.result)) return goHome(setup_.id);
  if (!again && mode.end == End::tellsServer) {
    note("over {}", setup_.id);
    FBOverRequestMessage over;
    over.set_fbid(setup_.id);
    return client().send(over);
  }
  note("result {}", mode.result);
  if (auto* screen = dynamic_cast<FightResult*>(&gameUI().add(mode.result))) screen->setData(end);
}

void BattleHandler::ask() {
  if (!gameUI().canOpen(setup_.mode->page)) return leave();
  note("ask");
  setup_.mode->ask();
}

void BattleHandler::leave() { leaveFight(); }

void BattleHandler::goHome(int page) {
  leave();
  if (auto open = pages.find(page); open != pages.end()) open->second();
}

void BattleHandler::playReplay(int id) {
  if (id == kBattle_Null) id = setup_.id;
  clear();
  gameUI().clear();
  auto record = dataCenter().lastReplay();
  if (!record) return leave();
  replay_ = true;
  dataCenter().setGhFBFlag(guildStage_ && id > 0);
  dataCenter().setFBID(id);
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
      createSimpleAlert(fmt::format("{}，vip{}开启跳过功能！", config().exploreMapInfo()[place.num("mapID")].text("mapName"), limit), {{"确定"}});
      return false;
    }
  }
  resumeGame();
  client().send(FBQuitHalfWayRequestMessage{});
  const Back back = skips ? Back::skips : replay_ ? mode.backInReplays : mode.back;
  if (back == Back::skips) skipGame();
  if (back == Back::asks) ask();
  if (back != Back::leaves) return back == Back::skips;
  const bool guild = setup_.guildStage;
  goHome(guild ? kBattle_Null : kStages);
  if (guild) {
    GHFbMapInfoRequestMessage map;
    map.set_mapid(dataCenter().ghFubenID());
    client().send(map);
  }
  return false;
}
