// Each step of the tutorial, in every kind of window: what lies under the middle of the hole is its control, and no
// words hide it.
#include <gmock/gmock.h>

#include "bag/keys.h"
#include "channel.h"
#include "config.h"
#include "control.h"
#include "data_center.h"
#include "draws/DrawCardAwardPanel.h"
#include "draws/keys.h"
#include "equip.pb.h"
#include "events/keys.h"
#include "fight_keys.h"
#include "guide/GuideClr.h"
#include "heroes/KapaiBeibaoItem.h"
#include "lineup/LineupPanel.h"
#include "lineup/lineups.h"
#include "rules.h"
#include "ui_keys.h"
#include "whole_game.h"
#include "zhenrong.pb.h"

namespace {

// Cuts down the player's data before the screen opens, so that it is built from them, and changes
// the lineup and the drawn cards afterwards, since those panels exist only then.
void open(Key key) {
  if (key == kCCB_BeibaoItem)  // who owns weapons alone
    std::erase_if(dataCenter().beibaoData(),
                  [](auto& piece) { return config().equipConfig()[piece->equipid()].num("type") != 1; });
  // Leaves three cards, makes the first the one named in row 1 of xuanrenConfig, and empties the
  // heaps of debris so that no hero who can be composed stands before the owned ones.
  if (key == kCCB_KapaiBeibaoItem) {  // a captain who has just begun
    dataCenter().cardBagData().resize(3);
    dataCenter().cardBagData().front()->set_cardid(config().table("xuanrenConfig")[1].num("cardID"));
    for (auto& heap : dataCenter().cardDebrisData()) heap->set_number(0);
  }
  Sample::open(key);
  // Place 0 takes a card out of the lineup. The panel has already been filled, so it is shown
  // again to match.
  if (auto* lineup = gameUI().get<LineupPanel>()) {  // before anybody is on board
    for (auto& card : dataCenter().cardBagData()) setPlaceIn(*card, kCardPos_FB_GJ, 0);
    lineup->show({});
  }
  if (auto* drawn = gameUI().get<DrawCardAwardPanel>())
    drawn->show({.kind = Draw::token, .items = {{.id = 10000050, .color = 6}}});
}

class Spotlights : public testing::TestWithParam<Size> {};

// Opens the screen of each step, points the guide at its control and checks three things: the
// hole's middle lies on the control and the display, the words cover neither control nor pointer,
// and a touch there reaches the button.
TEST_P(Spotlights, LieOnTheirControls) {
  WholeGame stage(GetParam());
  // The pairs hold pointers, so lessons() and waysBack() must hand out lists that outlive the
  // loop. Steps of waysBack() belong to no lesson, hence the null that the trace checks for.
  std::vector<std::pair<const GuideStep*, const Lesson*>> all;
  for (auto& lesson : lessons())
    for (auto& step : lesson.steps) all.emplace_back(&step, &lesson);
  for (auto& step : waysBack()) all.emplace_back(&step, nullptr);
  for (auto& [way, lesson] : all) {
    const GuideStep& step = *way;
    const Key screen = step.screen.empty() ? kCCB_KapaiBeibaoItem : step.screen;
    SCOPED_TRACE(fmt::format("{} of {}, module {}", step.control, screen, lesson ? lesson->module : 0));
    // All steps share one stage. Windows are cleared and the sample logged in anew, because open()
    // cuts down the data for some screens.
    gameUI().clear(true);
    Sample::logIn();
    open(screen);
    if (step.control == "lingquMBn") gameUI().get(screen)->node().find("detailNod")->setVisible(true);
    Screen& page = *gameUI().get(screen);
    // Places count from 1, so a lower answer is raised to the first.
    const int which = std::max(1, whichOf(step, lesson, page));
    room<GuideClr>().pointAt({&step, screen, which});
    stage.pass(.5);
    // Any of these that has come up by now could lie over the page and take the touch sent below.
    for (Key over : {kCCB_SmallLoading, kCCB_SmallLoading2, kCCB_SmallLoading3, kCCB_DrawCardEffectPanel,
                     kCCB_SpringActivityPanel})
      gameUI().removeNow(over);
    auto* light = gameUI().get(kCCB_NewbieGuidePanel);
    // A failed ASSERT ends the test for this window size, with the later steps untried; the trace
    // above names the step.
    ASSERT_TRUE(light);
    Node* control = controlOf(step, which, page);
    ASSERT_TRUE(control);
    const Rect hole = light->node().find("spotNod")->screenBox();
    const Point middle{hole.x + hole.width / 2, hole.y + hole.height / 2};
    EXPECT_TRUE(control->screenBox().contains(middle));
    // The extra parentheses are needed: the preprocessor would otherwise split the macro's
    // argument at the commas within the braces.
    EXPECT_TRUE((Rect{0, 0, display().width, display().height}.contains(middle)));
    if (step.talk && step.control != "stage") {  // a new captain's stages lie at the foot of the map
      const Rect words = light->node().find(std::string(step.box) + "ContentNod")->screenBox();
      for (const Node* seen : {control, light->node().find("pointerSpr")}) {
        // Two boxes overlap only if their intersection is positive both ways. Words that end at x
        // 300 beside a control that begins there give a width of 0 and pass.
        const Rect both = words.intersection(seen->screenBox());
        EXPECT_TRUE(both.width <= 0 || both.height <= 0) << "the words hide it: " << both.width << " x " << both.height;
      }
    }
    auto* button = dynamic_cast<Button*>(control);
    if (!button) continue;
    bool pressed = false;
    // The button's own handler is replaced, so the touch leads nowhere. onPress comes with the
    // finger going down, and the touch is then cancelled instead of ended, so that it doesn't
    // count as a tap.
    button->onPress = [&](bool) { pressed = true; };
    stage.director.touches.began(middle);
    EXPECT_TRUE(pressed);
    stage.director.touches.cancelled();
    // The handler refers to `pressed`, which ends with this turn of the loop, so it must not stay
    // on the button.
    button->onPress = {};
  }
}

TEST(Spotlight, ScrollsToARowBelowThePage) {
  WholeGame stage({640, 960});
  const GuideStep step{kCCB_KapaiBeibaoItem, "hero.headSpr"};
  for (int place : {2, 10}) {
    gameUI().clear(true);
    gameUI().add(kCCB_KapaiBeibaoItem);
    stage.pass(.5);
    room<GuideClr>().pointAt({&step, step.screen, place});
    stage.pass(.1);
    auto& list = dynamic_cast<ListView&>(*gameUI().get(kCCB_KapaiBeibaoItem)->node().find("listNod"));
    const Rect hole = gameUI().get(kCCB_NewbieGuidePanel)->node().find("spotNod")->screenBox(), page = list.screenBox();
    EXPECT_GE(hole.y + hole.height / 2, page.y);
    EXPECT_LE(hole.y + hole.height / 2, page.y + page.height);
    // Rows hold two heroes: place 2 is in row 0 and place 10 in row 4, from (10 - 1) / 2. Both
    // places are even, so the head is in the row's child "2".
    const Node* head = list.row((place - 1) / 2)->find("2")->find("headSpr");
    EXPECT_TRUE(head->screenBox().contains({hole.x + hole.width / 2, hole.y + hole.height / 2}));
  }
}

// He stands where his strength puts him, behind those who can be composed.
TEST(Spotlight, FindsTheHero) {
  WholeGame stage({640, 960});
  gameUI().add(kCCB_KapaiBeibaoItem);
  stage.pass(.5);
  auto& heroes = *gameUI().get<KapaiBeibaoItem>();
  // A list of its own is sorted here, so the data centre's order stays as it was. The sorted
  // heroes must stand one after another in the panel: own[5] five places after own[0]. An unknown
  // id gives 0.
  Records<OneCardItem> own = dataCenter().cardBagData();
  rangeLineupData(own);
  const int first = heroes.placeOf(own[0]->carduid());
  EXPECT_GE(first, 1);
  EXPECT_EQ(heroes.placeOf(own[5]->carduid()), first + 5);
  EXPECT_EQ(heroes.placeOf("nobody"), 0);
}

TEST(Spotlight, IsWiderOnTheShipOfTheOtherEdition) {
  const GuideStep toSea{kCCB_MainPanel, "fubenMBn"};
  WholeGame stage({640, 960});
  // The edition is global, so it is put back at the end. The check before that is an EXPECT, which
  // lets the test run on to that line.
  const auto before = std::exchange(build().GAME_NUM, GAME_NUM_VESTRIN);
  gameUI().add(kCCB_MainPanel);
  room<GuideClr>().pointAt({&toSea, kCCB_MainPanel});
  stage.pass(.1);
  EXPECT_EQ(gameUI().get(kCCB_NewbieGuidePanel)->node().find("spotNod")->width(), 220);
  build().GAME_NUM = before;
}

// Sizes are printed without decimals, as in 640x960, since a test's name may not contain a dot.
INSTANTIATE_TEST_SUITE_P(AnyWindow, Spotlights,
                         testing::Values(Size{640, 960}, Size{720, 1280}, Size{1080, 1920}, Size{1000, 700}),
                         [](auto& info) { return fmt::format("{:.0f}x{:.0f}", info.param.width, info.param.height); });

}  // namespace
