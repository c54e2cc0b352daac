#include "GuideClr.h"

#include "FubenDialogPanel.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "guide.pb.h"
#include "heroes/keys.h"
#include "hub/HubClr.h"
#include "hub/MainPanel.h"
#include "keys.h"
#include "masks.h"
#include "NewbieGuidePanel.h"
#include "open_talks.h"
#include "page.h"
#include "stages/keys.h"
#include "steps.h"
#include "talk.pb.h"
#include "ui_keys.h"

namespace {

constexpr int kBeforeFight = 20000001, kAfterFight = 20000002;
constexpr double kPatience = 10, kMaskFirst = 0.2;

Row talkOf(int id) { return config().fbTalkInfo()[id]; }

bool isPage(Screen& screen) { return dynamic_cast<BaseItem*>(&screen) && screen.key() != kCCB_MainPanel; }

}  // namespace

GuideClr::GuideClr() {
  gameUI().playSystemOpenTalk = [this](Screen& screen) {
    return playSystemOpenTalk(screen.key(), screen.whileAlive([&screen] { screen.didFinishLaunching(); }));
  };
  after(0, [this] {  // the driver of the fights stands by now
    auto& battle = battleHandler();
    battle.showFightGuide = [this] { return showFightGuide(); };
    battle.isInBattleGuide = [this] { return isInBattleGuide(); };
    keep(room<HubClr>().arrived.connect([this] { arrive(); }));
    keep(gameUI().opened.connect([this](Screen& page) {
      if (isPage(page)) whenClosed(page, whileAlive([this] { after(0, [this] { comeBack(); }); }));
    }));
    battle.showTalk = [](const Row& talk) { return tell({talk, [] { battleHandler().start(); }, kUIDepth_low}); };
  });
  on<GuideDoneResultMessage>([] { client().send(GuideStateRequestMessage()); });
  keep(dataCenter().guideChanged.connect([this](auto&) { armLaterGuides(); }));
  keep(dataCenter().playerChanged.connect([this] {
    for (auto& step : guideSteps()) this->*step.guide = -1;
    armLaterGuides();  // his own state came before him
  }));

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
  const bool drawsFirst = key == kCCB_DrawCardItem || key == kCCB_PeopleInfoPanel;  // the tutorial leads through them
  if (drawsFirst && !(isDone(kDrawOneGuide) && isDone(kDrawTwoGuide))) return false;
  if (!tell({talkOf(config().sysOpen()[open->sysOpenID].num("talkID")), std::move(then)})) return false;
  GuideDoneRequest(open->moduleIndex);
  return true;
}

void GuideClr::removeGuidePanel() { gameUI().removeNow(kCCB_NewbieGuidePanel); }

bool GuideClr::isPointing() const { return gameUI().get(kCCB_NewbieGuidePanel); }

// Which guide is due

// The main screen is the first step of most guides: there they begin anew until they are done.
void GuideClr::arrive() {
  if (!isDone(kDrawOneGuide)) drawCardOneFlag = 0;
  if (!isDone(kDrawTwoGuide)) drawCardTwoFlag = 0;
  if (isDone(kLevelUpGuide)) cardLevelUpFlag = -1;  // of these two only the way home was left
  if (isDone(kStageUpGuide)) stageUpFlag = -1;
  if (thirdFightFlag > 0 && !isDone(kThirdFightGuide)) thirdFightFlag = 0;  // he has lost it, or left
  showGuide();
  if (!isDone(kDrawOneGuide) || !isDone(kDrawTwoGuide)) return;
  static constexpr std::pair<int, Guide> inTurn[] = {{kFirstFightGuide, &GuideClr::fubenFlag},
                                                     {kLevelUpGuide, &GuideClr::cardLevelUpFlag},
                                                     {kSecondFightGuide, &GuideClr::secondFightFlag}};
  const auto* next = std::ranges::find_if(inTurn, [this](auto& each) { return !isDone(each.first); });
  if (next == std::end(inTurn)) return;
  this->*next->second = 0;
  replace(next->second);
}

// He may also have closed the last page by its own button.
void GuideClr::comeBack() {
  const auto* main = gameUI().get(kCCB_MainPanel);
  const auto covers = [](auto& open) { return isPage(*open.second) && open.second->node().visible(); };
  if (main && main->node().visible() && !isPointing() && std::ranges::none_of(gameUI().getAllUI(), covers)) arrive();
}

// One at a time; the next may be armed while the last one still runs.
void GuideClr::armLaterGuides() {
  static constexpr std::pair<int, Guide> inTurn[] = {{kStageUpGuide, &GuideClr::stageUpFlag},
                                                     {kThirdFightGuide, &GuideClr::thirdFightFlag},
                                                     {kStrengthenGuide, &GuideClr::strengthEquipFlag},
                                                     {kPutOnGuide, &GuideClr::putOnEquipsFlag}};
  const auto* next =
      std::ranges::find_if(inTurn, [this](auto& each) { return !isDone(each.first) && this->*each.second == -1; });
  if (next != std::end(inTurn)) this->*next->second = 0;
}

bool GuideClr::showGuide(bool heroHasRisen) {
  const auto runs = [this](Guide guide, int last = INT_MAX) { return this->*guide >= 0 && this->*guide <= last; };
  const std::initializer_list<Guide> all = {&GuideClr::drawCardOneFlag,   &GuideClr::drawCardTwoFlag,
                                            &GuideClr::stageUpFlag,       &GuideClr::thirdFightFlag,
                                            &GuideClr::strengthEquipFlag, &GuideClr::putOnEquipsFlag};
  if (std::ranges::none_of(all, [&](Guide guide) { return runs(guide); })) return true;
  const bool any = !heroHasRisen;
  if (any && runs(&GuideClr::drawCardOneFlag, 4)) {
    run(&GuideClr::drawCardOneFlag);
  } else if (any && runs(&GuideClr::drawCardTwoFlag, 6)) {
    if (!drawCardTwoFlag && gameUI().get(kCCB_DrawCardItem)) drawCardTwoFlag = 1;  // he is there already
    run(&GuideClr::drawCardTwoFlag);
  } else if (cardLevelUpFlag == -1 && secondFightFlag == -1 && stageUpFlag >= 0) {
    run(&GuideClr::stageUpFlag);
  } else if (any && stageUpFlag == -1 && thirdFightFlag >= 0) {
    run(&GuideClr::thirdFightFlag);
    return false;
  } else if (any && thirdFightFlag == -1 && strengthEquipFlag >= 0) {
    run(&GuideClr::strengthEquipFlag);
  } else if (any && strengthEquipFlag == -1 && putOnEquipsFlag >= 0) {
    run(&GuideClr::putOnEquipsFlag);
  } else {
    removeGuidePanel();
  }
  return true;
}

void GuideClr::cardBagOpened() {
  showCardLevelUpGuide();
  if (isDone(kLevelUpGuide)) return void(showGuide());
  cardLevelUpFlag = 1;
  showCardLevelUpGuide();
}

// The steps

void GuideClr::replace(Guide guide) {
  if (this->*guide == -1) return;
  removeGuidePanel();
  run(guide);
}

// Waits for the step's screen.
void GuideClr::run(Guide guide) {
  const auto steps = guideSteps();
  const auto step =
      std::ranges::find_if(steps, [&](auto& each) { return each.guide == guide && each.value == this->*guide; });
  if (step == steps.end()) return;
  if (!step->screen.empty() && !screenOf(*step)) return passOver(*step);
  if (isDoneBefore(*step)) {
    follow(*step);
    return run(guide);
  }
  removeGuidePanel();
  follow(*step);
  if (!step->control.empty()) pointAt(*step);
  else if (step->talk) tell({talkOf(step->talk), {}, kUIDepth_high});
}

// A fight is won, but nothing new has opened with it: the guide that the banner would have led to begins at home.
void GuideClr::passOver(const GuideStep& step) {
  if (step.screen != kCCB_NewSystemOpen || !step.then.starts) return;
  if (!isDone(step.guide == &GuideClr::secondFightFlag ? kSecondFightGuide : kThirdFightGuide)) return;
  this->*step.guide = -1;
  this->*step.then.starts = 0;
}

void GuideClr::follow(const GuideStep& step) {
  const auto& [ends, starts, done] = step.then;
  this->*step.guide = ends ? -1 : step.value + 1;
  if (starts == &GuideClr::drawCardTwoFlag ? drawCardTwoFlag == 0 : starts != nullptr) this->*starts = 1;
  if (done) GuideDoneRequest(done);
}

// Right above the step's screen: what lies over that, a notice or a level-up, the player can still close.
void GuideClr::pointAt(const GuideStep& step) {
  Node& screen = screenOf(step)->node();
  const bool ship = step.control == "fubenMBn";
  if (ship) gameUI().get<MainPanel>()->moveHome();
  std::vector<std::shared_ptr<Node>> above;
  for (auto& other : gameUI().container().children())
    if (other->z() == screen.z() && other->placeAmongSiblings() > screen.placeAmongSiblings()) above.push_back(other);
  gameUI()
      .add<NewbieGuidePanel>(screen.z())
      .show({.name = fmt::format("{} of {}", step.control, step.screen),
             .control = [&step] { return controlOf(step); },
             .diameter = ship && build().GAME_NUM == GAME_NUM_VESTRIN ? 220 : step.diameter,
             .talk = step.talk,
             .box = step.box,
             .skipped = [this, guide = step.guide] { run(guide); }});
  for (auto& each : above) each->raise();
}

// The step that points at him follows by itself.
void GuideClr::fixPositonOfKapai(int place) {
  if (place >= 1 && place <= 10) heroPlace = place;
}

void GuideClr::showChest() {
  static const GuideStep chest{nullptr, 0, kCCB_FubenItem, "chest1Nod", 30000010, 114};
  if (isDone(kChestGuide)) return;
  removeGuidePanel();
  pointAt(chest);
  GuideDoneRequest(kChestGuide);
}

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
