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

using Clr = GuideClr;

constexpr int kSmallBowl = 10300004;

GuideStep after(Key what, GuideStep step) {
  step.after = what;
  return step;
}

const GuideStep kSteps[] = {
    // The first draw, for a search order
    {&Clr::drawCardOneFlag,
     0,
     kCCB_MainPanel,
     "drawCardMBn",
     30000001,
     109,
     "center",
     {.starts = &Clr::drawCardTwoFlag}},
    {&Clr::drawCardOneFlag, 1, kCCB_DrawCardItem, "leftMBn", 30000003},
    {&Clr::drawCardOneFlag, 2, kCCB_DrawCardAwardPanel, "chakanMBn"},
    {&Clr::drawCardOneFlag, 3, kCCB_PeopleInfoPanel, "closeMBn", 0, 109},
    after(kCCB_PeopleInfoPanel, {&Clr::drawCardOneFlag, 4, kCCB_DrawCardAwardPanel, "peoOkMBn"}),
    // The second, for diamonds
    {&Clr::drawCardTwoFlag, 0, kCCB_MainPanel, "drawCardMBn", 30000001, 109},
    after(kCCB_DrawCardAwardPanel, {&Clr::drawCardTwoFlag, 1, kCCB_DrawCardItem, "rightMBn", 30000002}),
    {&Clr::drawCardTwoFlag, 2, kCCB_DrawCardBigPanel, "chou1MBn"},
    {&Clr::drawCardTwoFlag, 3, kCCB_DrawCardAwardPanel, "chakanMBn"},
    {&Clr::drawCardTwoFlag, 4, kCCB_PeopleInfoPanel, "closeMBn", 0, 109},
    after(kCCB_PeopleInfoPanel, {&Clr::drawCardTwoFlag, 5, kCCB_DrawCardAwardPanel, "peoOkMBn"}),
    after(kCCB_DrawCardAwardPanel, {&Clr::drawCardTwoFlag, 6, kCCB_DrawCardItem, "shouyeMBn", 0, 130}),
    // The first fight at sea
    {&Clr::fubenFlag, 0, kCCB_MainPanel, "fubenMBn", 0, 185},
    {&Clr::fubenFlag, 1, kCCB_FubenItem, "stage", 30000011, 0},
    {&Clr::fubenFlag, 2, kCCB_FubenInfoPanel, "fightMBn"},
    {&Clr::fubenFlag, 3, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"},
    after(kTapped, {&Clr::fubenFlag, 4, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"}),
    after(kTapped, {&Clr::fubenFlag, 5, kCCB_LineupPanel, "recruit", 30000004, 140, "bottom"}),
    after(kTapped, {&Clr::fubenFlag, 6, kCCB_LineupPanel, "fightMBn", 30000012}),
    {&Clr::fubenFlag, 7, kCCB_NewSystemOpen, "goMBn", 30000013, 170, "bottom"},
    // A hero is fed
    {&Clr::cardLevelUpFlag, 0, kCCB_MainPanel, "cardsMBn", 0, 130},
    {&Clr::cardLevelUpFlag, 1, kCCB_KapaiBeibaoItem, "hero.sjMBn", 30000005, 90, "bottom"},
    {&Clr::cardLevelUpFlag, 2, kCCB_CardLevelUpPanel, "itemFUp1Spr", 30000006, 109, "top"},
    after(kTapped, {&Clr::cardLevelUpFlag, 3, kCCB_CardLevelUpPanel, "closeMBn", 0, 110}),
    after(kCCB_CardLevelUpPanel,
          {&Clr::cardLevelUpFlag, 4, kCCB_KapaiBeibaoItem, "shouyeMBn", 0, 130, "center", {.ends = true}}),
    // The second fight
    {&Clr::secondFightFlag, 0, kCCB_MainPanel, "fubenMBn", 30000009, 185, "top"},
    {&Clr::secondFightFlag, 1, kCCB_FubenItem, "stage", 30000014, 0},
    {&Clr::secondFightFlag, 2, kCCB_FubenInfoPanel, "fightMBn"},
    {&Clr::secondFightFlag, 3, kCCB_LineupPanel, "fightMBn"},
    {&Clr::secondFightFlag,
     4,
     kCCB_NewSystemOpen,
     "goMBn",
     30000015,
     170,
     "bottom",
     {.ends = true, .starts = &Clr::stageUpFlag}},
    // A hero rises
    {&Clr::stageUpFlag, 0, kCCB_MainPanel, "cardsMBn"},
    {&Clr::stageUpFlag, 1, kCCB_KapaiBeibaoItem, "hero.headSpr", 0, 0},
    {&Clr::stageUpFlag, 2, kCCB_PeopleInfoPanel, "jhMBn", 0, 90},
    {&Clr::stageUpFlag, 3, kCCB_ShengPinPanel, "jhMBn", 30000016, 170, "top"},
    {&Clr::stageUpFlag, 4, kCCB_StageUpPanel, "", 0, 0, "", {.done = kStageUpGuide}},
    after(kCCB_StageUpPanel, {&Clr::stageUpFlag, 5, kCCB_ShengPinPanel, "closeMBn"}),
    after(kCCB_ShengPinPanel, {&Clr::stageUpFlag, 6, kCCB_PeopleInfoPanel, "closeMBn"}),
    after(kCCB_PeopleInfoPanel,
          {&Clr::stageUpFlag, 7, kCCB_KapaiBeibaoItem, "shouyeMBn", 0, 130, "center", {.ends = true}}),
    // The third fight
    {&Clr::thirdFightFlag, 0, kCCB_MainPanel, "fubenMBn", 0, 185},
    {&Clr::thirdFightFlag, 1, kCCB_FubenItem, "stage", 30000017, 0},
    {&Clr::thirdFightFlag, 2, kCCB_FubenInfoPanel, "fightMBn", 0, 90},
    {&Clr::thirdFightFlag, 3, kCCB_LineupPanel, "fightMBn", 0, 90},
    {&Clr::thirdFightFlag,
     4,
     kCCB_NewSystemOpen,
     "goMBn",
     0,
     170,
     "center",
     {.ends = true, .starts = &Clr::strengthEquipFlag}},
    // A weapon is strengthened
    {&Clr::strengthEquipFlag, 0, kCCB_MainPanel, "beibaoMBn"},
    {&Clr::strengthEquipFlag, 1, kCCB_BeibaoItem, "gear", 30000018, 90, "top"},
    {&Clr::strengthEquipFlag, 2, kCCB_ZbsjPanel, "qianghuaMBn", 0, 90},
    after(kStrengthened, {&Clr::strengthEquipFlag,
                          3,
                          kCCB_ZbsjPanel,
                          "closeMBn",
                          0,
                          90,
                          "center",
                          {.ends = true, .done = kStrengthenGuide}}),
    // And put on
    after(kCCB_ZbsjPanel, {&Clr::putOnEquipsFlag, 0, kCCB_MainPanel, "cardsMBn"}),
    {&Clr::putOnEquipsFlag, 1, kCCB_KapaiBeibaoItem, "hero.headSpr", 0, 0},
    {&Clr::putOnEquipsFlag, 2, kCCB_PeopleInfoPanel, "item1Nod", 0, 90},
    {&Clr::putOnEquipsFlag, 3, kCCB_SelectequipPanel, "listNod[0].1.actMBn", 0, 90},
    after(kCCB_SelectequipPanel,
          {&Clr::putOnEquipsFlag, 4, "", "", 30000019, 0, "", {.ends = true, .done = kPutOnGuide}}),
};

// The first of the crew who isn't on board yet.
Node* recruit(Node& lineup) {
  for (int place = 1; auto* cell = findShown(lineup, fmt::format("listNod[0].{}", place)); ++place)
    if (!findShown(*cell, "chosenNod")) return cell;
  return nullptr;
}

std::string currentStage() {
  if (const auto map = StagesClr::map(StagesClr::newestMap()))
    for (auto& stage : map->fbitem())
      if (StagesClr::isCurrent(config().fbInfo()[stage.fbid()])) return fmt::format("stage{}", stage.fbid());
  return "";
}

// A cell of a list with two in a row. One that the page's edge cuts off is scrolled up: there the menu takes the taps.
Node* cellAt(Node& page, int place, const std::string& part) {
  auto* list = dynamic_cast<ListView*>(findShown(page, "listNod"));
  if (!list || place >= 2 * list->count()) return nullptr;
  while (!list->row(place / 2) && list->offset() < list->maxOffset())
    list->setOffset(std::min(list->offset() + list->height() / 2, list->maxOffset()));
  Node* row = list->row(place / 2);
  if (!row) return nullptr;
  const float hidden = (list->screenBox().y - row->screenBox().y) / display().UIScale;
  if (hidden > 1) list->setOffset(list->offset() + hidden);
  return findShown(*row, fmt::format("{}.{}", place % 2 + 1, part));
}

// The one with whom the player began, unless he stands too far down.
Node* firstHero(Screen& heroes, const std::string& part) {
  const int place = dynamic_cast<KapaiBeibaoItem&>(heroes).placeOfFirst();
  return cellAt(heroes.node(), place <= 10 ? place - 1 : 0, part);
}

// Of the pieces at the top of the bag the last that can grow: a new captain's knife.
Node* grownGear(Node& bag) {
  for (int i = 7; i >= 0; --i)
    if (findShown(bag, fmt::format("listNod[{}].{}.actMBn", i / 2, i % 2 + 1))) return cellAt(bag, i, "actMBn");
  return nullptr;
}

}  // namespace

std::span<const GuideStep> guideSteps() { return kSteps; }

// The bottom bar is on every page: what the player shall tap on the main screen he can tap there as well.
Screen* screenOf(const GuideStep& step) {
  if (step.screen != kCCB_MainPanel) return gameUI().get(step.screen);
  Screen* top = nullptr;
  for (auto& [key, screen] : gameUI().getAllUI()) {
    const bool page = screen->node().visible() && dynamic_cast<BaseItem*>(screen.get());
    if (page && (!top || screen->node().placeAmongSiblings() > top->node().placeAmongSiblings())) top = screen.get();
  }
  return top && (top->key() == kCCB_MainPanel || findShown(top->node(), step.control)) ? top : nullptr;
}

Node* controlOf(const GuideStep& step) {
  auto* screen = screenOf(step);
  if (!screen || step.control.empty()) return nullptr;
  if (step.control == "recruit") {
    auto* waiting = recruit(screen->node());
    return waiting ? waiting : findShown(screen->node(), "listNod[0].1");
  }
  if (step.control == "gear") return grownGear(screen->node());
  if (step.control.starts_with("hero.")) return firstHero(*screen, step.control.substr(5));
  const auto path = step.control == "stage" ? currentStage() : step.control;
  return path.empty() ? nullptr : findShown(screen->node(), path);
}

bool isOpen(const GuideStep& step) { return step.screen.empty() || screenOf(step); }

bool isDoneBefore(const GuideStep& step) {
  auto* screen = screenOf(step);
  if (!screen) return false;
  if (step.control == "itemFUp1Spr") return !ownedItems(kSmallBowl);
  return step.control == "recruit" && findShown(screen->node(), "listNod[0].1") && !recruit(screen->node());
}
