#include "GuideClr.h"

#include "draws/keys.h"
#include "FubenDialogPanel.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "cardpro.pb.h"
#include "channel.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "director.h"
#include "draws/DrawsClr.h"
#include "draws/keys.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "find_shown.h"
#include "game_ui.h"
#include "gear/keys.h"
#include "guide.pb.h"
#include "hub/MainPanel.h"
#include "huodong.pb.h"
#include "login/LoginClr.h"
#include "login/keys.h"
#include "masks.h"
#include "NewbieGuidePanel.h"
#include "rules.h"
#include "stages/StagesClr.h"
#include "stages/keys.h"
#include "talk.pb.h"
#include "ui_keys.h"

namespace {

constexpr int kBeforeFight = 20000001, kAfterFight = 20000002, kBigSlot = 5;
constexpr double kPatience = 10, kMaskFirst = 0.2;
constexpr int kInVain = 6, kUnanswered = 3;  // taps after which he is let go; one without an answer counts as so many
constexpr int kSilence = 25;                 // seconds: a link that gives no answer is lost before

Row talkOf(int id) { return config().fbTalkInfo()[id]; }

// What the player sees, from the top.
std::vector<Screen*> openScreens() {
  std::vector<Screen*> all;
  for (auto& [key, screen] : gameUI().getAllUI())
    if (screen->node().visible()) all.push_back(screen.get());
  std::ranges::sort(all, std::greater(), [](auto* screen) { return screen->node().placeAmongSiblings(); });
  return all;
}

// A mask only covers a wait. What the player was shown is still there when it goes, and so is what he has tried.
bool isMask(const Screen& screen) { return screen.key() == kCCB_SmallLoading2 || screen.key() == kCCB_SmallLoading3; }

bool isHome() {
  const auto open = openScreens();
  const auto page = std::ranges::find_if(open, [](auto* screen) { return isPage(*screen); });
  return page != open.end() && (*page)->key() == kCCB_MainPanel;
}

}  // namespace

GuideClr::GuideClr() {
  gameUI().playSystemOpenTalk = [this](Screen& screen) {
    return playSystemOpenTalk(screen.key(), screen.whileAlive([&screen] { gameUI().start(screen); }));
  };
  keep(gameUI().partOpened.connect([this](Key part) { playSystemOpenTalk(part); }));
  keep(gameUI().opened.connect([this](Screen& screen) {
    if (screen.key() == kCCB_NewbieGuidePanel || isMask(screen) || !dynamic_cast<BasePanel*>(&screen)) return;
    removeGuidePanel();  // its tap may have opened this
    director().atFrameEnd(whileAlive([this] { lead(); }));
    if (screen.key() == free_) free_ = "";
    std::erase_if(passed_, [&](auto* step) { return step->screen == screen.key(); });
  }));
  keep(director().pollEachFrame([this] { lead(); }));
  room<DrawsClr>().goesOnHere = [this] {
    const auto* lesson = due();
    return leads_ && lesson && (lesson->module == kDrawOneGuide || lesson->module == kDrawTwoGuide);
  };
  on<FBOverResultMessage>([this](auto& over) {
    if (over.success()) fightWon();
  });
  on<CardStageUpResultMessage>([this](auto& risen) {
    if (!risen.state()) GuideDoneRequest(kStageUpGuide);
  });
  auto& battle = battleHandler();
  battle.showFightGuide = [this] { return showFightGuide(); };
  battle.isInBattleGuide = [this] { return isInBattleGuide(); };
  battle.showTalk = [](const Row& talk) { return tell({talk, [] { battleHandler().start(); }, kUIDepth_low}); };
  // Not every server says that it has noted a draw, or keeps what it is told.
  on<ChoukaDaojuChooseResultMessage>([this] { had_.insert(kDrawOneGuide); });
  on<ChoukaDiamondChooseResultMessage>([this] { had_.insert(kDrawTwoGuide); });
  const auto heard = [this] {
    had_.merge(told_);
    told_.clear();
  };
  store<GuideDoneResultMessage>([heard] { client().ask(GuideStateRequestMessage(), Client::Turn::model, {}, heard); });
  keep(dataCenter().guideChanged.connect([heard](auto&) { heard(); }));
  keep(dataCenter().playerChanged.connect([this] {
    had_.clear();
    taps_.clear();
    failed_.clear();
    aside_.clear();
    leads_ = false;
  }));

  on<ChoosePlayerResultMessage>([this](auto& choice) {
    if (choice.state() == 0) beginFirstFight();
  });
  on<ErrorMessage>([this](auto& refusal) {
    const int refused = refusal.head().sid();
    if (!refused || refused == firstFight_) goOnWithoutFight();
  });
  keep(client().cut.connect([this] {
    const Aim aim = std::exchange(tried_, Aim());
    const auto since = wallClock().now() - triedAt_;
    if (aim.step && client().isCutShort() && since >= kPatience && since < kSilence) countTaps(aim, kUnanswered - 1);
    failed_.clear();
    told_.clear();
    goOnWithoutFight();
  }));
}

bool GuideClr::isDone(int module) const { return had_.contains(module) || isKept(module); }

bool GuideClr::isKept(int module) const {
  const auto& guide = *dataCenter().guideData();
  return module < 1 || module > guide.modulestate_size() || guide.modulestate(module - 1) != 0 ||
         told_.contains(module);
}

void GuideClr::GuideDoneRequest(int module) {
  const auto& guide = *dataCenter().guideData();
  if (isKept(module) || module > guide.moduleid_size()) return;
  GuideDoneRequestMessage done;
  done.set_moduleid(guide.moduleid(module - 1));
  client().wonder(done, {}, [this, module] {
    had_.insert(module);
    told_.erase(module);
  });
  told_.insert(module);
  taps_.clear();
}

bool GuideClr::playSystemOpenTalk(Key key, std::function<void()> then) {
  const Row system = systemWith("talksAt", key);
  const int module = system.num("talkModule");
  if (!module || isDone(module)) return false;
  const bool drawsFirst = key == kCCB_DrawCardItem || key == kCCB_PeopleInfoPanel;  // the tutorial leads through them
  if (drawsFirst && !(isDone(kDrawOneGuide) && isDone(kDrawTwoGuide))) return false;
  if (!tell({talkOf(config().sysOpen()[system.id()].num("talkID")), std::move(then)})) return false;
  GuideDoneRequest(module);
  return true;
}

void GuideClr::fightWon() {
  static constexpr int fights[] = {kFirstFightGuide, kSecondFightGuide, kThirdFightGuide};
  const auto* won = std::ranges::find_if(fights, [this](int module) { return !isKept(module); });
  if (won != std::end(fights)) GuideDoneRequest(*won);
}

// The lessons

void GuideClr::removeGuidePanel() { gameUI().removeNow(kCCB_NewbieGuidePanel); }

bool GuideClr::isPointing() const { return gameUI().get(kCCB_NewbieGuidePanel); }

bool GuideClr::isPointingAt(const Aim& aim) const {
  const auto* light = gameUI().get(kCCB_NewbieGuidePanel);
  if (!light || !aim.step) return !light && !aim.step;
  return light->node().placeAmongSiblings() > gameUI().get(aim.on)->node().placeAmongSiblings();  // which may be raised
}

// Called in each frame: finds the next step from wherever the player is now. It waits while an answer is on its way,
// because what he has isn't known before.
void GuideClr::lead() {
  const bool becomesSomebody = gameUI().get(kCCB_LoadGamePanel) || gameUI().get(kCCB_SelectPlayerPanel);
  if (client().waiting() || becomesSomebody || pointsAtChest()) return;
  const Lesson* lesson = due();
  Aim aim = next(lesson);
  if (!leads_ && aim.step && aim.step->screen != aim.on) aim = {};  // he is somewhere else, and busy
  if (aim.step) leads_ = true;
  else if (leads_ && !lesson && isHome()) leads_ = false;
  if (aim == aim_ && isPointingAt(aim)) return;
  if (std::exchange(aim_, aim).step) removeGuidePanel();
  if (auto* hub = gameUI().get<MainPanel>()) hub->setTouchPlayerEnabled();
  if (aim.step) pointAt(aim);
}

// Points at the first chest of the chapter that is shown, once: until the player taps there or goes elsewhere.
bool GuideClr::pointsAtChest() {
  const Aim hint{&chestHint(), kCCB_FubenItem};
  auto* map = gameUI().get(hint.on);
  if (!map) return false;
  if (aim_ == hint) return isPointingAt(hint);
  if (isDone(kChestGuide) || StagesClr::chest(dataCenter().mapID, 1) != Chest::ready) return false;
  gameUI().openNews();  // what waited for the end of the fight comes first
  const auto covers = [map](auto* screen) {
    return screen->node().placeAmongSiblings() > map->node().placeAmongSiblings() &&
           screen->key() != kCCB_NewbieGuidePanel && screen->key() != kCCB_NotificationPanel;
  };
  if (std::ranges::any_of(openScreens(), covers)) return false;
  removeGuidePanel();
  pointAt(aim_ = hint);
  GuideDoneRequest(kChestGuide);
  return true;
}

// The first lesson that the player hasn't had and can take now. The server gives him what it needs for finishing the
// one before.
const Lesson* GuideClr::due() {
  for (auto& lesson : lessons()) {
    if (isDone(lesson.module)) continue;
    if (lesson.learned()) {
      GuideDoneRequest(lesson.module);
      if (lesson.module == kPutOnGuide) tell({talkOf(kFarewell), {}, kUIDepth_high});
    } else if (!aside_.contains(lesson.module) && (lesson.possible() || !told_.empty())) {
      return &lesson;
    }
  }
  return nullptr;
}

GuideClr::Aim GuideClr::next(const Lesson* lesson) const {
  if (!lesson) return {};
  for (auto* screen : openScreens()) {
    if (screen->key() == free_) return {};
    if (const auto* step = stepOn(*screen, *lesson)) return {step, screen->key(), whichOf(*step, lesson, *screen)};
    if (isPage(*screen)) return {};  // nothing below is to be seen
  }
  return {};
}

const GuideStep* GuideClr::stepOn(Screen& screen, const Lesson& lesson) const {
  const auto find = [&](std::span<const GuideStep> steps, auto isHere) {
    const auto found = std::ranges::find_if(
        steps, [&](auto& step) { return isHere(step) && !passed_.contains(&step) && (!step.when || step.when()); });
    return found == steps.end() ? nullptr : &*found;
  };
  const auto here = [&](auto& step) { return step.screen == screen.key(); };
  const auto isThere = [&](auto& step) { return findShown(screen.node(), step.control); };
  if (const auto* step = find(lesson.steps, here)) return step;
  if (const auto* step = find(waysBack(), [&](auto& step) { return here(step) && isThere(step); })) return step;
  if (!isPage(screen) || screen.key() == kCCB_MainPanel) return nullptr;
  // The bottom bar is on every page: what the player shall tap on the main screen he can tap there as well.
  const auto inBar = [&](auto& step) {
    return (step.screen == kCCB_MainPanel || step.screen.empty()) && isThere(step);
  };
  const bool leadsHere = std::ranges::any_of(lesson.steps, here);  // and on, but not now: he comes anew
  const auto* step = leadsHere ? nullptr : find(lesson.steps, inBar);
  return step ? step : find(waysBack(), inBar);
}

void GuideClr::letGo() {
  free_ = aim_.on;
  leads_ = false;
  removeGuidePanel();
}

// Called when a step had no effect. An answer may have been late, so the step gets a second chance; then its lesson is
// left out.
void GuideClr::giveUp(const GuideStep& step) {
  passed_.insert(&step);
  if (failed_.insert(&step).second) return;
  for (auto& lesson : lessons())
    if (std::ranges::any_of(lesson.steps, [&](auto& one) { return &one == &step; })) aside_.insert(lesson.module);
}

// Nobody is held at a control that the server always refuses, or never answers: no lesson leads there any more.
void GuideClr::countTaps(const Aim& aim, int taps) {
  if ((taps_[{aim.step, aim.which}] += taps) < kInVain) return;
  const auto isHere = [&](auto& step) { return step.screen == aim.step->screen && step.control == aim.step->control; };
  for (auto& lesson : lessons())
    if (std::ranges::any_of(lesson.steps, isHere)) aside_.insert(lesson.module);
}

// Puts the arrow right above the step's screen. A notice or a level-up that covers that screen can still be closed.
void GuideClr::pointAt(const Aim& aim) {
  const GuideStep& step = *aim.step;
  Node& screen = gameUI().get(aim.on)->node();
  const bool ship = step.control == "fubenMBn";
  if (ship) gameUI().get<MainPanel>()->moveHome();
  std::vector<std::shared_ptr<Node>> above;
  for (auto& other : gameUI().container().children())
    if (other->z() == screen.z() && other->placeAmongSiblings() > screen.placeAmongSiblings()) above.push_back(other);
  gameUI().remove(kCCB_NotificationPanel);  // nothing scrolls over the arrow
  gameUI()
      .add<NewbieGuidePanel>(screen.z())
      .show({.name = fmt::format("{} of {}", step.control, aim.on),
             .control = [aim]() -> Node* {
               auto* page = gameUI().get(aim.on);
               return page ? controlOf(*aim.step, aim.which, *page) : nullptr;
             },
             .diameter = ship && build().GAME_NUM == GAME_NUM_VESTRIN ? 220 : step.diameter,
             .talk = step.talk,
             .box = step.box,
             .fromBelow = step.fromBelow,
             .tapped =
                 [this, aim, &step] {
                   countTaps(aim, 1);
                   tried_ = aim;
                   triedAt_ = wallClock().now();
                   if (step.once) passed_.insert(&step);
                   if (&step == &chestHint()) removeGuidePanel();
                 },
             .failed = [this, &step] { giveUp(step); }});
  for (auto& each : above) each->raise();
}

// A new role's first fight: a talk, the fight, another talk, then the main screen.

void GuideClr::beginFirstFight() {
  fightDialogFlag_ = 0;
  firstFight_ = battleHandler().begin({.mode = kBattle_Guide, .bigSlot = kBigSlot}, GuideFirstFightRequestMessage());
  after(kPatience, [this] { goOnWithoutFight(); });
}

// Goes on to the main screen if the first fight was asked for but hasn't come.
void GuideClr::goOnWithoutFight() {
  if (battleHandler().mode() != kBattle_Guide || battleHandler().isInBattle()) return;
  fightDialogFlag_ = -1;
  battleHandler().clear();
  room<LoginClr>().loadPlayer();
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
        room<LoginClr>().loadPlayer();
      });
  }
}

const RegisterClr<GuideClr> registered;
