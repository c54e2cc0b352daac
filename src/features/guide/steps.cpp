/*
 * Lists the tutorial's steps in one table and answers, for a given step, whether its screen is
 * open, which control is meant and whether there is anything left to do. screenOf() comes first in
 * this: the other answers build on the screen that it finds. Symbolic controls such as "recruit",
 * "gear" and "hero." are then resolved from what the screen shows at that moment, so a result
 * holds just until the lists or pages change. Some lookups scroll a list on the way.
 */
#include "steps.h"

#include "config.h"
#include "director.h"
#include "draws/DrawsClr.h"
#include "draws/keys.h"
#include "fb.pb.h"
#include "find_shown.h"
#include "game_ui.h"
#include "gear/keys.h"
#include "heroes/KapaiBeibaoItem.h"
#include "heroes/keys.h"
#include "keys.h"
#include "lineup/keys.h"
#include "list.h"
#include "page.h"
#include "raise/keys.h"
#include "stages/StagesClr.h"
#include "stages/keys.h"
#include "ui_keys.h"

namespace {

using G = GuideClr;

constexpr int kSmallBowl = 10300004;

// Takes the step by value and fills in its last field, which spares the rows from spelling out the
// fields before it.
GuideStep after(Key what, GuideStep step) {
  step.after = what;
  return step;
}

// Sets one flag and leaves the rest of "then" alone, so a last step can also start another guide
// or report a module.
GuideStep last(GuideStep step) {
  step.then.ends = true;
  return step;
}

// A row is known by its guide and its value, and the values of a guide run up from 0 without a
// gap; a new step in the middle moves all later ones of that guide. The "recruit" rows look alike
// on purpose: after each tap the same name leads to the next hero who isn't aboard. Rows with
// "hero." must name the heroes' page, because firstHero() casts the screen to it.
const GuideStep kSteps[] = {
    // The first draw, for a search order
    {&G::drawCardOneFlag, 0, kCCB_MainPanel, "drawCardMBn", 30000001, 109, "center", {.starts = &G::drawCardTwoFlag}},
    {&G::drawCardOneFlag, 1, kCCB_DrawCardItem, "leftMBn", 30000003},
    {&G::drawCardOneFlag, 2, kCCB_DrawCardAwardPanel, "chakanMBn"},
    {&G::drawCardOneFlag, 3, kCCB_PeopleInfoPanel, "closeMBn", 0, 109},
    after(kCCB_PeopleInfoPanel, {&G::drawCardOneFlag, 4, kCCB_DrawCardAwardPanel, "peoOkMBn"}),
    // The second, for diamonds
    {&G::drawCardTwoFlag, 0, kCCB_MainPanel, "drawCardMBn", 30000001, 109},
    after(kCCB_DrawCardAwardPanel, {&G::drawCardTwoFlag, 1, kCCB_DrawCardItem, "rightMBn", 30000002}),
    {&G::drawCardTwoFlag, 2, kCCB_DrawCardBigPanel, "chou1MBn"},
    {&G::drawCardTwoFlag, 3, kCCB_DrawCardAwardPanel, "chakanMBn"},
    {&G::drawCardTwoFlag, 4, kCCB_PeopleInfoPanel, "closeMBn", 0, 109},
    after(kCCB_PeopleInfoPanel, {&G::drawCardTwoFlag, 5, kCCB_DrawCardAwardPanel, "peoOkMBn"}),
    after(kCCB_DrawCardAwardPanel, {&G::drawCardTwoFlag, 6, kCCB_DrawCardItem, "shouyeMBn", 0, 130}),
    // The first fight at sea
    {&G::fubenFlag, 0, kCCB_MainPanel, "fubenMBn", 0, 185},
    {&G::fubenFlag, 1, kCCB_FubenItem, "stage", 30000011, 0},
    {&G::fubenFlag, 2, kCCB_FubenInfoPanel, "fightMBn"},
    {&G::fubenFlag, 3, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"},
    after(kTapped, {&G::fubenFlag, 4, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"}),
    after(kTapped, {&G::fubenFlag, 5, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"}),
    after(kTapped, {&G::fubenFlag, 6, kCCB_LineupPanel, "fightMBn", 30000012}),
    {&G::fubenFlag, 7, kCCB_NewSystemOpen, "goMBn", 30000013, 170, "bottom"},
    // A hero is fed
    {&G::cardLevelUpFlag, 0, kCCB_MainPanel, "cardsMBn", 0, 130},
    {&G::cardLevelUpFlag, 1, kCCB_KapaiBeibaoItem, "hero.sjMBn", 30000005, 90, "bottom"},
    {&G::cardLevelUpFlag, 2, kCCB_CardLevelUpPanel, "itemFUp1Spr", 30000006, 109, "top"},
    after(kTapped, {&G::cardLevelUpFlag, 3, kCCB_CardLevelUpPanel, "closeMBn", 0, 110}),
    after(kCCB_CardLevelUpPanel, last({&G::cardLevelUpFlag, 4, kCCB_KapaiBeibaoItem, "shouyeMBn", 0, 130})),
    // The second fight
    {&G::secondFightFlag, 0, kCCB_MainPanel, "fubenMBn", 30000009, 185, "top"},
    {&G::secondFightFlag, 1, kCCB_FubenItem, "stage", 30000014, 0},
    {&G::secondFightFlag, 2, kCCB_FubenInfoPanel, "fightMBn"},
    {&G::secondFightFlag, 3, kCCB_LineupPanel, "fightMBn"},
    last({&G::secondFightFlag, 4, kCCB_NewSystemOpen, "goMBn", 30000015, 170, "bottom", {.starts = &G::stageUpFlag}}),
    // A hero rises
    {&G::stageUpFlag, 0, kCCB_MainPanel, "cardsMBn"},
    {&G::stageUpFlag, 1, kCCB_KapaiBeibaoItem, "hero.headSpr", 0, 0},
    {&G::stageUpFlag, 2, kCCB_PeopleInfoPanel, "jhMBn", 0, 90},
    {&G::stageUpFlag, 3, kCCB_ShengPinPanel, "jhMBn", 30000016, 170, "top"},
    {&G::stageUpFlag, 4, kCCB_StageUpPanel, "", 0, 0, "", {.done = kStageUpGuide}},
    after(kCCB_StageUpPanel, {&G::stageUpFlag, 5, kCCB_ShengPinPanel, "closeMBn"}),
    after(kCCB_ShengPinPanel, {&G::stageUpFlag, 6, kCCB_PeopleInfoPanel, "closeMBn"}),
    after(kCCB_PeopleInfoPanel, last({&G::stageUpFlag, 7, kCCB_KapaiBeibaoItem, "shouyeMBn", 0, 130})),
    // The third fight
    {&G::thirdFightFlag, 0, kCCB_MainPanel, "fubenMBn", 0, 185},
    {&G::thirdFightFlag, 1, kCCB_FubenItem, "stage", 30000017, 0},
    {&G::thirdFightFlag, 2, kCCB_FubenInfoPanel, "fightMBn", 0, 90},
    {&G::thirdFightFlag, 3, kCCB_LineupPanel, "fightMBn", 0, 90},
    last({&G::thirdFightFlag, 4, kCCB_NewSystemOpen, "goMBn", 0, 170, "center", {.starts = &G::strengthEquipFlag}}),
    // A weapon is strengthened
    {&G::strengthEquipFlag, 0, kCCB_MainPanel, "beibaoMBn"},
    {&G::strengthEquipFlag, 1, kCCB_BeibaoItem, "gear", 30000018, 90, "top"},
    {&G::strengthEquipFlag, 2, kCCB_ZbsjPanel, "qianghuaMBn", 0, 90},
    after(kStrengthened,
          last({&G::strengthEquipFlag, 3, kCCB_ZbsjPanel, "closeMBn", 0, 90, "center", {.done = kStrengthenGuide}})),
    // And put on
    after(kCCB_ZbsjPanel, {&G::putOnEquipsFlag, 0, kCCB_MainPanel, "cardsMBn"}),
    {&G::putOnEquipsFlag, 1, kCCB_KapaiBeibaoItem, "hero.headSpr", 0, 0},
    {&G::putOnEquipsFlag, 2, kCCB_PeopleInfoPanel, "item1Nod", 0, 90},
    {&G::putOnEquipsFlag, 3, kCCB_SelectequipPanel, "listNod[0].1.actMBn", 0, 90},
    after(kCCB_SelectequipPanel, last({&G::putOnEquipsFlag, 4, "", "", 30000019, 0, "", {.done = kPutOnGuide}})),
};

// The first of the crew who isn't on board yet.
Node* recruit(Node& lineup) {
  // Looks through the first row of the list alone and stops at the first missing cell. Null means
  // that everybody there is chosen, or that the row is still empty; isDoneBefore() tells the two
  // apart.
  for (int place = 1; auto* cell = findShown(lineup, fmt::format("listNod[0].{}", place)); ++place)
    if (!findShown(*cell, "chosenNod")) return cell;
  return nullptr;
}

// Gives the name of the node, such as "stage" followed by the id. It is empty while the newest map
// isn't loaded or has no current stage, and controlOf() then finds no control.
std::string currentStage() {
  if (const auto map = StagesClr::map(StagesClr::newestMap()))
    for (auto& stage : map->fbitem())
      if (StagesClr::isCurrent(config().fbInfo()[stage.fbid()])) return fmt::format("stage{}", stage.fbid());
  return "";
}

// A cell of a list with two in a row. One that the page's edge cuts off is scrolled up: there the menu takes the taps.
Node* cellAt(Node& page, int place, const std::string& part) {
  // Places count from 0: place 5 lies in row 2 and is its second cell.
  auto* list = dynamic_cast<ListView*>(findShown(page, "listNod"));
  if (!list || place >= 2 * list->count()) return nullptr;
  // The row may not have been made yet, so the list moves by half its height until the row exists
  // or the end is reached.
  while (!list->row(place / 2) && list->offset() < list->maxOffset())
    list->setOffset(std::min(list->offset() + list->height() / 2, list->maxOffset()));
  Node* row = list->row(place / 2);
  if (!row) return nullptr;
  // The part of the row below the list's lower edge, divided by the scale because the boxes are in
  // screen units and the offset is not. Without this scroll the menu would get the tap.
  const float hidden = (list->screenBox().y - row->screenBox().y) / display().UIScale;
  if (hidden > 1) list->setOffset(list->offset() + hidden);
  return findShown(*row, fmt::format("{}.{}", place % 2 + 1, part));
}

// The one with whom the player began, unless he stands too far down.
Node* firstHero(Screen& heroes, const std::string& part) {
  // placeOfFirst() counts from 1 and cellAt() from 0. Place 10 gives cell 9, while from place 11
  // on the top cell is taken instead. The cast throws if the screen is another one.
  const int place = dynamic_cast<KapaiBeibaoItem&>(heroes).placeOfFirst();
  return cellAt(heroes.node(), place <= 10 ? place - 1 : 0, part);
}

// Of the pieces at the top of the bag the last that can grow: a new captain's knife.
Node* grownGear(Node& bag) {
  // Goes backwards through the first four rows of two, so the lowest piece with a visible button
  // wins. For i = 5 the path is "listNod[2].2.actMBn". cellAt() then finds the same cell again,
  // but scrolls it into view.
  for (int i = 7; i >= 0; --i)
    if (findShown(bag, fmt::format("listNod[{}].{}.actMBn", i / 2, i % 2 + 1))) return cellAt(bag, i, "actMBn");
  return nullptr;
}

}  // namespace

std::span<const GuideStep> guideSteps() { return kSteps; }

// The bottom bar is on every page: what the player shall tap on the main screen he can tap there as well.
Screen* screenOf(const GuideStep& step) {
  // Other screens are simply asked for by key; the search for the topmost page is for steps of the
  // main screen.
  if (step.screen != kCCB_MainPanel) return gameUI().get(step.screen);
  Screen* top = nullptr;
  for (auto& [key, screen] : gameUI().getAllUI()) {
    // Panels are not pages and are passed over here, so an open panel doesn't change which page
    // counts as the top one.
    const bool page = screen->node().visible() && dynamic_cast<BaseItem*>(screen.get());
    if (page && (!top || screen->node().placeAmongSiblings() > top->node().placeAmongSiblings())) top = screen.get();
  }
  // Another page serves as well if it shows the control itself. If the top page doesn't, the
  // result is null, even when the main screen is open beneath it.
  return top && (top->key() == kCCB_MainPanel || findShown(top->node(), step.control)) ? top : nullptr;
}

Node* controlOf(const GuideStep& step) {
  auto* screen = screenOf(step);
  if (!screen || step.control.empty()) return nullptr;
  if (step.control == "recruit") {
    auto* waiting = recruit(screen->node());
    // With everybody aboard, or nobody listed as free, the first cell stands in, so the step still
    // has something to point at once the list is filled.
    return waiting ? waiting : findShown(screen->node(), "listNod[0].1");
  }
  if (step.control == "gear") return grownGear(screen->node());
  if (step.control.starts_with("hero.")) return firstHero(*screen, step.control.substr(5));
  // "stage" is replaced by the node of the current stage; other names are used as paths as they
  // are.
  const auto path = step.control == "stage" ? currentStage() : step.control;
  return path.empty() ? nullptr : findShown(screen->node(), path);
}

// A step without a screen counts as open at once, and screenOf() isn't asked for an empty key.
bool isOpen(const GuideStep& step) { return step.screen.empty() || screenOf(step); }

bool isDoneBefore(const GuideStep& step) {
  auto* screen = screenOf(step);
  if (!screen) return false;
  // Feeding is over when no bowl is left in the bag.
  if (step.control == "itemFUp1Spr") return !ownedItems(kSmallBowl);
  // The first cell must be there, or a list that isn't filled yet would look like one whose heroes
  // are all aboard, and the step would be skipped.
  return step.control == "recruit" && findShown(screen->node(), "listNod[0].1") && !recruit(screen->node());
}
