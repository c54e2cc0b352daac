#include "GuideClr.h"

#include "FubenDialogPanel.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "cardpro.pb.h"
#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "gear/keys.h"
#include "guide.pb.h"
#include "heroes/keys.h"
#include "hub/MainPanel.h"
#include "masks.h"
#include "NewbieGuidePanel.h"
#include "open_talks.h"
#include "page.h"
#include "raise/keys.h"
#include "stages/StagesClr.h"
#include "stages/keys.h"
#include "steps.h"
#include "talk.pb.h"
#include "ui_keys.h"

namespace {

constexpr int kBeforeFight = 20000001, kAfterFight = 20000002, kBigSlot = 5;
constexpr double kPatience = 10, kMaskFirst = 0.2;

// In the order in which the player meets them. One that waits does so until those before it are over.
struct Turn {
  GuideStep::Guide guide;
  int module;
  bool waits = true;
};
constexpr Turn kGuides[] = {{&GuideClr::drawCardOneFlag, kDrawOneGuide},
                            {&GuideClr::drawCardTwoFlag, kDrawTwoGuide},
                            {&GuideClr::fubenFlag, kFirstFightGuide, false},
                            {&GuideClr::cardLevelUpFlag, kLevelUpGuide, false},
                            {&GuideClr::secondFightFlag, kSecondFightGuide, false},
                            {&GuideClr::stageUpFlag, kStageUpGuide},
                            {&GuideClr::thirdFightFlag, kThirdFightGuide},
                            {&GuideClr::strengthEquipFlag, kStrengthenGuide},
                            {&GuideClr::putOnEquipsFlag, kPutOnGuide}};

Row talkOf(int id) { return config().fbTalkInfo()[id]; }

bool isPage(Screen& screen) { return dynamic_cast<BaseItem*>(&screen) && screen.key() != kCCB_MainPanel; }

}  // namespace

GuideClr::GuideClr() {
  gameUI().playSystemOpenTalk = [this](Screen& screen) {
    return playSystemOpenTalk(screen.key(), screen.whileAlive([&screen] { gameUI().start(screen); }));
  };
  keep(gameUI().partOpened.connect([this](Key part) { playSystemOpenTalk(part); }));
  keep(gameUI().opened.connect([this](Screen& screen) { opened(screen); }));
  keep(gameUI().closed.connect([this](Key key) { closed(key); }));
  keep(room<StagesClr>().mapShown.connect([this] { showChest(); }));
  on<FBOverResultMessage>([this](auto& over) {
    if (over.success()) fightWon();
  });
  on<CardStageUpResultMessage>([this](auto& risen) {
    if (!risen.state()) GuideDoneRequest(kStageUpGuide);
  });
  on<EquipLevelUpResultMessage>([this] { happened(kStrengthened); });
  auto& battle = battleHandler();
  battle.showFightGuide = [this] { return showFightGuide(); };
  battle.isInBattleGuide = [this] { return isInBattleGuide(); };
  battle.showTalk = [](const Row& talk) { return tell({talk, [] { battleHandler().start(); }, kUIDepth_low}); };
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

// What the player does

void GuideClr::opened(Screen& screen) {
  const Key key = screen.key();
  if (isPage(screen)) whenClosed(screen, whileAlive([this] { after(0, [this] { comeBack(); }); }));
  if (key == kCCB_MainPanel) arrive();
  if (key == kCCB_FubenItem) dropDone();                                           // a won fight has opened no system
  if (key == kCCB_DrawCardItem && drawCardTwoFlag == 0) drawCardTwoFlag = 1;       // he is there already
  if (key == kCCB_KapaiBeibaoItem && !isDone(kLevelUpGuide)) cardLevelUpFlag = 1;  // whenever he comes by
  goOn([key](auto& step) { return step.screen == key; });
  if (key == kCCB_FubenItem) showChest();
}

void GuideClr::closed(Key key) {
  if (key == kCCB_CardLevelUpPanel) GuideDoneRequest(kLevelUpGuide);
  if (key == kCCB_BeishiQhPanel || key == kCCB_EquipFashionQh) removeGuidePanel();  // no weapon lay where it pointed
  happened(key);
}

// Nothing else opens before the next step: the spotlight has done its part.
void GuideClr::tapped(const GuideStep& step) {
  const auto* after = next(step.guide);
  if (!after || after->screen.empty() || after->screen == step.screen) removeGuidePanel();
  happened(kTapped);
}

void GuideClr::happened(Key what) {
  goOn([what](auto& step) { return step.after == what; });
}

void GuideClr::fightWon() {
  static constexpr int fights[] = {kFirstFightGuide, kSecondFightGuide, kThirdFightGuide};
  const auto* won = std::ranges::find_if(fights, [this](int module) { return !isDone(module); });
  if (won != std::end(fights)) GuideDoneRequest(*won);
}

// Which guide is due

// The main screen is the first step of most guides: there they begin anew until they are done.
void GuideClr::arrive() {
  dropDone();
  if (!isDone(kDrawOneGuide)) drawCardOneFlag = 0;
  if (!isDone(kDrawTwoGuide)) drawCardTwoFlag = 0;
  if (thirdFightFlag > 0) thirdFightFlag = 0;  // he has lost it, or left
  if (!isDone(kDrawOneGuide) || !isDone(kDrawTwoGuide)) return;
  if (!isDone(kFirstFightGuide)) fubenFlag = 0;
  else if (!isDone(kLevelUpGuide)) cardLevelUpFlag = 0;
  else if (!isDone(kSecondFightGuide)) secondFightFlag = 0;
}

// He may also have closed the last page by its own button.
void GuideClr::comeBack() {
  auto* main = gameUI().get(kCCB_MainPanel);
  const auto covers = [](auto& open) { return isPage(*open.second) && open.second->node().visible(); };
  if (main && main->node().visible() && !isPointing() && std::ranges::none_of(gameUI().getAllUI(), covers))
    opened(*main);
}

// One at a time; the next may be armed while the last one still runs.
void GuideClr::armLaterGuides() {
  for (auto& [guide, module, waits] : kGuides) {
    if (module < kStageUpGuide || isDone(module) || this->*guide != -1) continue;
    this->*guide = 0;
    return;
  }
}

// Only a way home was left of them, or a new system that didn't open.
void GuideClr::dropDone() {
  for (auto& [guide, module, waits] : kGuides)
    if (isDone(module)) this->*guide = -1;
}

void GuideClr::showGuide() {
  goOn([](auto&) { return true; });
}

void GuideClr::goOn(const Comes& comes) {
  bool isFirst = true;
  for (auto& [guide, module, waits] : kGuides) {
    const auto* step = next(guide);
    if (!step || (waits && !isFirst)) continue;
    if (comes(*step) && isOpen(*step)) return show(*step);
    isFirst = false;
  }
}

bool GuideClr::leadsBackToChests() {
  if (!isPointing() || drawCardTwoFlag >= 6 || (drawCardOneFlag == -1 && drawCardTwoFlag == -1)) return false;
  if (drawCardOneFlag == 4 && drawCardTwoFlag == 1) drawCardOneFlag = 5;
  else if (drawCardOneFlag == 5 && drawCardTwoFlag == 5) drawCardTwoFlag = 6;
  else return true;
  showGuide();
  return true;
}

// The steps

const GuideStep* GuideClr::next(Guide guide) const {
  const auto steps = guideSteps();
  const auto step =
      std::ranges::find_if(steps, [&](auto& each) { return each.guide == guide && each.value == this->*guide; });
  return step == steps.end() ? nullptr : &*step;
}

void GuideClr::showNext(Guide guide) {
  if (const auto* step = next(guide); step && isOpen(*step)) show(*step);
}

void GuideClr::show(const GuideStep& step) {
  follow(step);
  if (isDoneBefore(step)) return showNext(step.guide);
  removeGuidePanel();
  if (!step.control.empty()) pointAt(step);
  else if (step.talk) tell({talkOf(step.talk), {}, kUIDepth_high});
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
  gameUI().remove(kCCB_NotificationPanel);  // nothing scrolls over the arrow
  gameUI()
      .add<NewbieGuidePanel>(screen.z())
      .show({.name = fmt::format("{} of {}", step.control, step.screen),
             .control = [&step] { return controlOf(step); },
             .diameter = ship && build().GAME_NUM == GAME_NUM_VESTRIN ? 220 : step.diameter,
             .talk = step.talk,
             .box = step.box,
             .tapped = [this, &step] { tapped(step); },
             .isDone = [&step] { return isDoneBefore(step); },
             .skipped = [this, guide = step.guide] { showNext(guide); }});
  for (auto& each : above) each->raise();
}

// The first one on the map is ready.
void GuideClr::showChest() {
  static const GuideStep chest{nullptr, 0, kCCB_FubenItem, "chest1Nod", 30000010, 114};
  if (isDone(kChestGuide) || !isOpen(chest) || StagesClr::chest(dataCenter().mapID(), 1) != Chest::ready) return;
  removeGuidePanel();
  pointAt(chest);
  GuideDoneRequest(kChestGuide);
}

// A new role's first fight: a talk, the fight, another talk, then the main screen.

void GuideClr::beginFirstFight() {
  fightDialogFlag_ = 0;
  battleHandler().begin({.mode = kBattle_Guide, .bigSlot = kBigSlot}, GuideFirstFightRequestMessage());
  after(kPatience, [this] { goOnWithoutFight(); });
}

// It was asked for, but doesn't come.
void GuideClr::goOnWithoutFight() {
  if (battleHandler().mode() != kBattle_Guide || battleHandler().isInBattle()) return;
  fightDialogFlag_ = -1;
  battleHandler().clear();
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
