#include "GuideClr.h"

#include "FubenDialogPanel.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "guide.pb.h"
#include "masks.h"
#include "open_talks.h"
#include "talk.pb.h"

namespace {

enum Module { drawCardOne = 2, drawCardTwo = 3 };
constexpr int kBeforeFight = 20000001, kAfterFight = 20000002;
constexpr double kPatience = 10, kMaskFirst = 0.2;

Row talkOf(int id) { return config().fbTalkInfo()[id]; }

}  // namespace

GuideClr::GuideClr() {
  gameUI().playSystemOpenTalk = [this](Screen& screen) {
    return playSystemOpenTalk(screen.key(), screen.whileAlive([&screen] { screen.didFinishLaunching(); }));
  };
  after(0, [this] {   // the driver of the fights stands by now
    auto& battle = battleHandler();
    battle.showFightGuide = [this] { return showFightGuide(); };
    battle.isInBattleGuide = [this] { return isInBattleGuide(); };
    battle.showTalk = [](const Row& talk) { return tell({talk, [] { battleHandler().start(); }, kUIDepth_low}); };
  });
  on<GuideDoneResultMessage>([] { client().send(GuideStateRequestMessage()); });
  keep(dataCenter().playerChanged.connect([this] { drawCardOneFlag = drawCardTwoFlag = secondFightFlag = -1; }));

  on<ChoosePlayerResultMessage>([this](auto& choice) {
    if (choice.state() == 0) beginFirstFight();
  });
  on<ErrorMessage>([this] { goOnWithoutFight(); });
  keep(client().cut.connect([this] { goOnWithoutFight(); }));
}

bool GuideClr::isDone(int module) const {
  const auto& guide = *dataCenter().guideData();
  return module < 1 || module > guide.modulestate_size() || guide.modulestate(module - 1) != 0;
}

void GuideClr::GuideDoneRequest(int module) {
  const auto& guide = *dataCenter().guideData();
  if (isDone(module) || module > guide.moduleid_size()) return;
  GuideDoneRequestMessage done;
  done.set_moduleid(guide.moduleid(module - 1));
  client().send(done);
}

bool GuideClr::playSystemOpenTalk(Key key, std::function<void()> then) {
  const auto* open = std::ranges::find(talkArgs, key, &OpenTalk::key);
  if (open == std::end(talkArgs) || isDone(open->moduleIndex)) return false;
  const bool drawsFirst = key == kCCB_DrawCardItem || key == kCCB_PeopleInfoPanel;   // the tutorial leads through them
  if (drawsFirst && !(isDone(drawCardOne) && isDone(drawCardTwo))) return false;
  if (!tell({talkOf(config().sysOpen()[open->sysOpenID].num("talkID")), std::move(then)})) return false;
  GuideDoneRequest(open->moduleIndex);
  return true;
}

void GuideClr::removeGuidePanel() { gameUI().removeNow(kCCB_NewbieGuidePanel); }

// A new role's first fight: a talk, the fight, another talk, then the main screen.

void GuideClr::beginFirstFight() {
  fightDialogFlag_ = 0;
  dataCenter().setFBID(kBattle_Guide);
  client().send(GuideFirstFightRequestMessage());
  after(kPatience, [this] { goOnWithoutFight(); });
}

// It was asked for, but doesn't come.
void GuideClr::goOnWithoutFight() {
  if (dataCenter().fbID() != kBattle_Guide || battleHandler().isInBattle()) return;
  fightDialogFlag_ = -1;
  dataCenter().setFBID(kBattle_Null);
  client().send(LoadPlayerRequestMessage());
}

bool GuideClr::showFightGuide() {
  if (fightDialogFlag_ < 0 || fightDialogFlag_ > 4) return false;
  showFightDialog();
  return true;
}

void GuideClr::showFightDialog() {
  removeGuidePanel();
  const auto talk = [this](int id) {
    if (!tell({talkOf(id), [this] { showFightDialog(); }, kUIDepth_low, true})) showFightDialog();
  };
  switch (fightDialogFlag_++) {
    case 0: return talk(kBeforeFight);
    case 1: return battleHandler().gotoFight();
    case 2: return talk(kAfterFight);
    case 3:
      SmallLoading2::show();
      after(kMaskFirst, [] {
        battleHandler().leave();
        client().send(LoadPlayerRequestMessage());
      });
  }
}

const RegisterClr<GuideClr> registered;
