/*
 * Holds the table of lessons and finds the control that the player has to tap for a step. Tests on
 * the crew, the bag, the draws and the fights tell whether a lesson is learned or possible. For a
 * step, whichOf() turns a symbolic control such as "recruit" or "gear" into a place or an id, and
 * controlOf() takes that number and looks up the node on the screen. No progress is stored here:
 * the tests read dataCenter() and the open screens afresh on each call.
 */
#include "lessons.h"

#include "bag/keys.h"
#include "bag/wares.h"
#include "config.h"
#include "data_center.h"
#include "director.h"
#include "draws/DrawsClr.h"
#include "draws/keys.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "find_shown.h"
#include "game_ui.h"
#include "gear/gear_slots.h"
#include "gear/keys.h"
#include "heroes/KapaiBeibaoItem.h"
#include "gear/PeopleInfoPanel.h"
#include "lineup/keys.h"
#include "lineup/lineups.h"
#include "list.h"
#include "page.h"
#include "player/keys.h"
#include "raise/forecast.h"
#include "stages/StagesClr.h"
#include "stages/keys.h"
#include "ui_keys.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kSmallBowl = 10300004;

using Hero = std::shared_ptr<OneCardItem>;

// The first hero who fits. The player's first hero stands first in the list, and the server's gifts for the lessons are
// made for him.
template <class Fits> Hero whoever(Fits fits) {
  // A null result means that nobody fits, and the tests below rely on that. The order of the crew
  // decides between several who fit.
  const auto& crew = dataCenter().cardBagData();
  const auto found = std::ranges::find_if(crew, [&](auto& hero) { return fits(*hero); });
  return found == crew.end() ? nullptr : *found;
}

// For lessons that nothing the player owns can prove learned.
bool never() { return false; }

// The draws

int64_t untilFree(int64_t DrawCardData::*clock) {
  // The clock is in milliseconds and was right at nowTime, while wallClock() counts seconds. With
  // 90000 on the clock and 60 seconds gone since, 30000 are left. Zero or less means free, and so
  // does draw data that hasn't come yet.
  const auto& draws = dataCenter().drawCardData;
  return draws ? *draws.*clock - (wallClock().now() - draws->nowTime) * 1000 : 0;
}
bool canDrawForOrder() { return untilFree(&DrawCardData::daojuCDTime) <= 0 || ownedItems(kXunbaoling); }
bool canDrawForDiamonds() {
  return untilFree(&DrawCardData::diamondCDTime) <= 0 ||
         dataCenter().diamond() >= config().choukaLimitConfig().num("oneDiamondNeed");
}

// The fights

template <int n> bool hasWon() {
  // A stage with at least one star counts as won. The sum runs over the maps held in dataCenter(),
  // so maps that aren't loaded add nothing.
  int won = 0;
  for (auto& [id, map] : dataCenter().fbMapInfo())
    won += int(std::ranges::count_if(map->fbitem(), [](auto& stage) { return stage.star() > 0; }));
  return won >= n;
}

// The id of the stage on the newest map that isCurrent() accepts, or 0 if that map isn't loaded or
// has none such.
int currentStage() {
  if (const auto map = StagesClr::map(StagesClr::newestMap()))
    for (auto& stage : map->fbitem())
      if (StagesClr::isCurrent(config().fbInfo()[stage.fbid()])) return stage.fbid();
  return 0;
}

bool canSail() {
  const int id = currentStage();
  // Without a current stage the lesson stays possible just while no map at all has arrived. Once
  // maps are there, 0 means that there is nothing to sail to.
  if (!id) return dataCenter().fbMapInfo().empty();  // they are still to come
  return dataCenter().tili() >= config().fbInfo()[id].num("costTili") && StagesClr::stage(id)->done() > 0;
}

// The current stage is looked up on the newest map, so its step must wait while the player looks
// at another one.
bool showsNewestMap() { return dataCenter().mapID == StagesClr::newestMap(); }

// The place in the list of the first hero who isn't in the line-up yet; 0 if there is none, or no room.
int recruit(Node& lineup) {
  // Walks the cells of the first row until one is missing. Both counts are needed, as a free hero
  // is of no use in a full line-up: with two chosen, then two free, the result is 3 if the limit
  // is three heroes, but 0 if it is two.
  int waiting = 0, aboard = 0;
  for (int place = 1; auto* cell = findShown(lineup, fmt::format("listNod[0].{}", place)); ++place) {
    if (findShown(*cell, "chosenNod")) ++aboard;
    else if (!waiting) waiting = place;
  }
  return aboard < lineupLimit(dataCenter().level()).heroes() ? waiting : 0;
}
// The line-up panel must be open, since its node is used without a check. The step that has this
// test belongs to that panel.
bool canRecruit() { return recruit(gameUI().get(kCCB_LineupPanel)->node()); }

// The talks of one fight, in the order in which its steps come; 0 leaves a step without one.
struct Talks {
  int ship, stage, start;
};
// The steps that the three fight lessons share. On the line-up panel "recruit" stands before
// "fightMBn" and depends on canRecruit(), so heroes are taken aboard while there is room, and then
// the fight is started. The diameter of 0 makes the hole as wide as the stage.
std::vector<GuideStep> fight(Talks talks, const char* shipBox = "center", float button = 150) {
  return {{kCCB_MainPanel, "fubenMBn", talks.ship, 185, shipBox},
          {kCCB_FubenItem, "stage", talks.stage, 0, "center", showsNewestMap},
          {.screen = kCCB_FubenInfoPanel, .control = "fightMBn", .diameter = button, .fromBelow = true},
          {kCCB_LineupPanel, "recruit", 30000004, 140, "bottom", canRecruit},
          {kCCB_LineupPanel, "fightMBn", talks.start, button}};
}

// On the banner of a new system
GuideStep toWhatOpened(int talk = 0) {
  return {
      .screen = kCCB_NewSystemOpen, .control = "goMBn", .talk = talk, .diameter = 170, .box = "top", .fromBelow = true};
}

// A hero is fed

bool hasEaten(const OneCardItem& hero) { return hero.cardlevel() > 1 || hero.exp() > 0; }
// The player's level goes into the answer too, so a hero may stop being hungry without having
// reached his own highest level.
bool isHungry(const OneCardItem& hero) {
  return appetite({hero.cardlevel(), hero.exp()}, dataCenter().level()) == Appetite::hungry;
}
Hero hungry() { return whoever(isHungry); }
bool isFeeding() { return gameUI().get(kCCB_CardLevelUpPanel); }
bool hasFed() { return whoever(hasEaten) != nullptr; }
// Both are needed: a bowl in the bag and a hero who can still take it.
bool hasSoup() { return ownedItems(kSmallBowl) > 0 && hungry(); }

// A hero rises

bool hasRisen() {
  // Either sign is enough: a stage above 0, or a colour above the one that the hero's row in the
  // config gives him.
  return whoever([](auto& hero) {
           return hero.stage() > 0 || hero.colorid() > config().cardinfo()[hero.cardid()].num("colorID");
         }) != nullptr;
}

// A hero who has all that he needs to rise.
Hero riser() {
  return whoever([](auto& hero) {
    // Besides the materials in next.complete(), the coins and the hero's level must suffice, or
    // the last button would refuse the player.
    const Rise next = riseOf(hero);
    return !next.highest && next.known && next.complete() && dataCenter().gold() >= next.coin &&
           hero.cardlevel() >= next.level;
  });
}

// A weapon

bool isKnife(const EquipItem& piece) { return rowOf(piece).num("type") == kWeapon; }

// The place in the bag of the first weapon that can be strengthened; 0 if there is none.
int knife() {
  // The place is counted in the order of spareGear(1), and cellAt() uses it as a place in the
  // bag's list. The two orders must agree.
  const auto spare = spareGear(1);
  const auto grows = [](auto& piece) {
    const Row price = config().equipLevelUpConfig()[piece->level()];
    // The piece must be below the player's level: at level 5 a weapon of level 5 is passed over. A
    // level without a price row can't be raised either.
    return isKnife(*piece) && price && piece->level() < dataCenter().level() &&
           dataCenter().gold() >= price.num("needCoin");
  };
  const auto found = std::ranges::find_if(spare, grows);
  // Places count from 1 so that 0 can mean none: a weapon at index 4 gives 5.
  return found == spare.end() ? 0 : int(found - spare.begin()) + 1;
}
bool hasKnife() { return knife(); }
bool hasStrengthened() {
  return std::ranges::any_of(dataCenter().beibaoData(), [](auto& piece) { return piece->level() > 1; });
}
bool hasArmed() {
  return std::ranges::any_of(dataCenter().beibaoData(), [](auto& piece) { return !piece->onwhichcard().empty(); });
}
Hero unarmed() {
  // Without a spare weapon there is nothing to put on, so no hero is named even if a slot is
  // empty.
  if (std::ranges::none_of(spareGear(1), [](auto& piece) { return isKnife(*piece); })) return nullptr;
  // The first slot doesn't take a weapon for every hero, so its type is checked before its
  // content.
  return whoever([](auto& hero) { return slotType(hero.cardid(), 1) == kWeapon && !gearIn(hero.carduid(), 1); });
}

// Turns a search for a hero into a plain function without arguments, as Lesson::possible and
// GuideStep::when need it.
template <Hero (*hero)()> bool exists() { return hero() != nullptr; }
// The hero is searched for anew on each call and compared by uid with the one on the page. The
// step thus fails when another hero's page is open, or once nobody fits any longer.
template <Hero (*hero)()> bool isShown() {
  auto* page = gameUI().get<PeopleInfoPanel>();
  const auto wanted = hero();
  return page && wanted && page->cardUID() == wanted->carduid();
}

// Finds a cell in a list with two cells in a row. If the page's edge cuts it off the list scrolls first, because the
// menu takes the taps there.
Node* cellAt(Node& page, int place, const std::string& part) {
  // Here places count from 0, unlike in whichOf(). Place 5 is the second cell of row 2, so its
  // part is looked up as "2.actMBn".
  auto* list = dynamic_cast<ListView*>(findShown(page, "listNod"));
  if (!list || place < 0 || place >= 2 * list->count()) return nullptr;
  // A row far down may not exist yet. The list moves on by half its height at a time until the row
  // is there or the end is reached.
  while (!list->row(place / 2) && list->offset() < list->maxOffset())
    list->setOffset(std::min(list->offset() + list->height() / 2, list->maxOffset()));
  Node* row = list->row(place / 2);
  if (!row) return nullptr;
  // How far the row's lower edge lies below the list's, turned from screen units into the list's
  // own. With the list at 200, the row at 140 and a scale of 2, it scrolls by 30. Up to 1 is left
  // alone.
  const float hidden = (list->screenBox().y - row->screenBox().y) / display().UIScale;
  if (hidden > 1) list->setOffset(list->offset() + hidden);
  return findShown(*row, fmt::format("{}.{}", place % 2 + 1, part));
}

}  // namespace

// Feeding needs special tests: the lesson isn't learned while the feeding panel is open, and it
// stays possible there even when the soup is gone, so that it doesn't break off in the middle.
// Lessons that name a hero use the same search for their tests and for finding his cell.
std::span<const Lesson> lessons() {
  static const Lesson all[] = {
      {kDrawOneGuide,
       never,
       canDrawForOrder,
       nullptr,
       {{kCCB_MainPanel, "drawCardMBn", 30000001, 109},
        {.screen = kCCB_DrawCardItem, .control = "leftMBn", .talk = 30000003, .fromBelow = true}}},
      {kDrawTwoGuide,
       never,
       canDrawForDiamonds,
       nullptr,
       {{kCCB_MainPanel, "drawCardMBn", 30000001, 109},
        {.screen = kCCB_DrawCardItem, .control = "rightMBn", .talk = 30000002, .fromBelow = true},
        {.screen = kCCB_DrawCardBigPanel, .control = "chou1MBn", .fromBelow = true}}},
      {kFirstFightGuide, hasWon<1>, canSail, nullptr, fight({0, 30000011, 30000012})},
      {kLevelUpGuide,
       [] { return hasFed() && !isFeeding(); },
       [] { return hasSoup() || isFeeding(); },
       hungry,
       {toWhatOpened(30000013),
        {kCCB_MainPanel, "cardsMBn", 0, 130},
        {kCCB_KapaiBeibaoItem, "hero.sjMBn", 30000005, 90, "bottom"},
        {kCCB_CardLevelUpPanel, "itemFUp1Spr", 30000006, 109, "top", [] { return !hasFed() && hasSoup(); }}}},
      {kSecondFightGuide, hasWon<2>, canSail, nullptr, fight({30000009, 30000014, 0}, "top")},
      {kStageUpGuide,
       hasRisen,
       exists<riser>,
       riser,
       {toWhatOpened(30000015),
        {kCCB_MainPanel, "cardsMBn"},
        {kCCB_KapaiBeibaoItem, "hero.headSpr"},
        {kCCB_PeopleInfoPanel, "jhMBn", 0, 90, "center", isShown<riser>},
        {kCCB_ShengPinPanel, "jhMBn", 30000016, 170, "top", isShown<riser>}}},
      {kThirdFightGuide, hasWon<3>, canSail, nullptr, fight({0, 30000017, 0}, "center", 90)},
      {kStrengthenGuide,
       hasStrengthened,
       hasKnife,
       nullptr,
       {toWhatOpened(),
        {kCCB_MainPanel, "beibaoMBn"},
        {kCCB_BeibaoItem, "gear", 30000018, 90, "bottom"},
        {kCCB_ZbsjPanel, "qianghuaMBn", 0, 90}}},
      {kPutOnGuide,
       hasArmed,
       exists<unarmed>,
       unarmed,
       {{kCCB_MainPanel, "cardsMBn"},
        {kCCB_KapaiBeibaoItem, "hero.headSpr"},
        {kCCB_PeopleInfoPanel, "item1Nod", 0, 90, "center", isShown<unarmed>},
        {kCCB_SelectequipPanel, "listNod[0].1.actMBn", 0, 90}}},
  };
  return all;
}

// The award panel has two rows: the first comes once each time the panel opens, and the second
// leads out. The row without a screen fits any page and goes home.
std::span<const GuideStep> waysBack() {
  static const GuideStep all[] = {
      {.screen = kCCB_DrawCardAwardPanel, .control = "chakanMBn", .once = true},
      {kCCB_DrawCardAwardPanel, "peoOkMBn"},
      {kCCB_DrawCardAwardPeoPanel, "peoOkMBn"},
      {kCCB_PeopleInfoPanel, "closeMBn", 0, 109},
      {kCCB_DrawCardBigPanel, "closeMBn", 0, 90},
      {kCCB_CardLevelUpPanel, "closeMBn", 0, 110},
      {kCCB_ShengPinPanel, "closeMBn"},
      {kCCB_ZbsjPanel, "closeMBn", 0, 90},
      {"", "shouyeMBn", 0, 130},
  };
  return all;
}

const GuideStep& chestHint() {
  static const GuideStep hint{kCCB_FubenItem, "tsMBn", 30000010, 114};
  return hint;
}

bool isPage(Screen& screen) { return dynamic_cast<BaseItem*>(&screen); }

// Returns 0 when there is nothing to point at. On the heroes' page the number is the place of the
// lesson's hero, whatever the control is called; without a lesson or a hero it stays 0.
int whichOf(const GuideStep& step, const Lesson* lesson, Screen& screen) {
  if (step.control == "recruit") return recruit(screen.node());
  if (step.control == "stage") return currentStage();
  if (step.control == "gear") return knife();
  auto* heroes = dynamic_cast<KapaiBeibaoItem*>(&screen);
  const auto hero = heroes && lesson && lesson->hero ? lesson->hero() : nullptr;
  return hero ? heroes->placeOf(hero->carduid()) : 0;
}

Node* controlOf(const GuideStep& step, int which, Screen& screen) {
  if (step.control == "recruit") return findShown(screen.node(), fmt::format("listNod[0].{}", which));
  if (step.control == "stage") return findShown(screen.node(), fmt::format("stage{}", which));
  // The number counts from 1 and cellAt() from 0. A 0 thus becomes -1, which cellAt() turns down.
  if (step.control == "gear") return cellAt(screen.node(), which - 1, "actMBn");
  // Cuts off "hero.", so "hero.sjMBn" looks for "sjMBn" in the hero's cell.
  if (step.control.starts_with("hero.")) return cellAt(screen.node(), which - 1, step.control.substr(5));
  return findShown(screen.node(), step.control);
}
