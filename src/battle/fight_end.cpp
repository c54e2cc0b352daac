// How a fight ends, and the ways out of it.
#include "FightToolbar.h"
#include "battle_handler.h"
#include "client.h"
#include "fb.pb.h"
#include "field.h"
#include "game_ui.h"
#include "net_constants.h"
#include "record_io.h"
#include "result.h"
#include "tick_handler.h"

namespace {
constexpr double kEndDelay = 0.8;                            // in seconds of the fight, where time runs faster
constexpr double kSign = 1.5, kPatience = 3, kLongest = 60;  // in the player's
using End = FightMode::End;
using Back = FightMode::Back;
}  // namespace

FightToolbar* FightPlayer::toolbar() const { return gameUI().get<FightToolbar>(); }

void FightPlayer::endFight() {
  state_ = State::ending;
  limit_.stop();
  field_->stop();
  field_->setGameSpeed(1);
  if (auto* bar = toolbar()) bar->showEnd(record_.winPos > 0);
  delay_ = after(kEndDelay, [this] { showEnd(); });
}

void FightPlayer::showEnd() {
  state_ = State::result;
  if (auto* bar = toolbar()) bar->setTopNodeVisible(false);
  tickHandler().clear();

  const auto& mode = setup_.mode;
  if (fight_->report) return askOrGoHome();
  if (mode.end == End::guides && battleHandler().showFightGuide()) return;
  if (mode.result.empty()) return battleHandler().goHome();
  if (!mode.outcome || fight_->outcome) return showResult();
  if (mode.end == End::tellsServer) {
    battleHandler().note("over {}", fight_->stage);
    FBOverRequestMessage over;
    over.set_fbid(fight_->stage);
    client().ask(over, Client::Turn::screen, {}, whileAlive([this] {
                   if (state_ != State::result) return;
                   client().send(FBQuitHalfWayRequestMessage{});
                   battleHandler().goHome();
                 }));
    return await();
  }
  warn("the server never said how the fight {} ended", setup_.mission);
  askOrGoHome();
}

// Opens the fight's result. If the server answers a second time, the open screen is filled anew.
void FightPlayer::showResult() {
  answered();
  battleHandler().note("result {}", setup_.mode.result);
  if (auto* screen = dynamic_cast<FightResult*>(&gameUI().openOrGet(setup_.mode.result)))
    screen->setData({.result = fight_->outcome,
                     .ownAlive = FinalStates(record_).ownAlive(),
                     .again = replay_,
                     .mission = setup_.mission,
                     .map = fight_->map,
                     .stage = fight_->stage});
}

// Shows that the fight waits for an answer. If none comes soon, the player may leave the fight; in the end
// the game leaves it by itself.
void FightPlayer::await() {
  const auto wait = [this](double seconds, std::function<void()> fn) { return after(seconds, fn, Pace::player); };
  sign_ = wait(kSign, [this] {
    if (auto* bar = toolbar()) bar->setWaiting(true);
  });
  patience_ = wait(kPatience, [this, wait] {
    stuck_ = true;
    if (auto* bar = toolbar()) bar->setStuck(true);
    patience_ = wait(kLongest, [] {
      battleHandler().goHome();
      ::say(kCannotConnect);
    });
  });
}

void FightPlayer::answered() {
  sign_.stop();
  patience_.stop();
  stuck_ = false;
  if (auto* bar = toolbar()) bar->setWaiting(false);
}

bool FightPlayer::ask() {
  const auto& mode = setup_.mode;
  if (!mode.ask || std::exchange(asked_, true)) return false;
  battleHandler().note("ask");
  mode.ask(*fight_);
  await();
  return true;
}

void FightPlayer::askOrGoHome() {
  if (!ask()) battleHandler().goHome();
}

bool FightPlayer::goBack() {
  const auto& mode = setup_.mode;
  const bool skips = mode.maySkip && mode.maySkip(*fight_);
  if (const auto refusal = skips && mode.refusal ? mode.refusal(*fight_) : ""; !refusal.empty()) {
    createSimpleAlert(refusal, {{"确定"}});
    return false;
  }
  resumeGame();
  if (stuck_) client().waitNoLonger();  // before the news: a fight that the link has torn is none that he has left
  client().send(FBQuitHalfWayRequestMessage{});
  if (state_ == State::waitWave || state_ == State::result || asked_) {  // no answer has come
    battleHandler().goHome();
    return false;
  }
  const Back back = skips ? Back::skips : replay_ ? mode.backInReplays : mode.back;
  switch (back) {
    case Back::skips: skipGame(); break;
    case Back::asks: askOrGoHome(); break;
    case Back::leaves: battleHandler().goHome(); break;
    case Back::goesOn: break;
  }
  return back == Back::skips;
}
