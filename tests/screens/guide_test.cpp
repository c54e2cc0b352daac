// Each step of the tutorial, in every kind of window: what lies under the middle of the hole is its control, and no
// words hide it.
#include <gmock/gmock.h>

#include "channel.h"
#include "config.h"
#include "control.h"
#include "data_center.h"
#include "draws/DrawCardAwardPanel.h"
#include "draws/keys.h"
#include "equip.pb.h"
#include "events/keys.h"
#include "fight_keys.h"
#include "guide/steps.h"
#include "heroes/KapaiBeibaoItem.h"
#include "lineup/LineupPanel.h"
#include "lineup/lineups.h"
#include "rules.h"
#include "ui_keys.h"
#include "whole_game.h"
#include "zhenrong.pb.h"

namespace {

void open(Key key) {
  if (key == kCCB_BeibaoItem)  // who owns weapons alone
    std::erase_if(dataCenter().beibaoData(),
                  [](auto& piece) { return config().equipConfig()[piece->equipid()].num("type") != 1; });
  if (key == kCCB_KapaiBeibaoItem) {  // a captain who has just begun
    dataCenter().cardBagData().resize(3);
    dataCenter().cardBagData().front()->set_cardid(config().xuanrenConfig()[1].num("cardID"));
    for (auto& heap : dataCenter().cardDebrisData()) heap->set_number(0);
  }
  Sample::open(key);
  if (auto* lineup = gameUI().get<LineupPanel>()) {  // before anybody is on board
    for (auto& card : dataCenter().cardBagData()) setPlaceIn(*card, kCardPos_FB_GJ, 0);
    lineup->show({});
  }
  if (auto* drawn = gameUI().get<DrawCardAwardPanel>())
    drawn->show({.kind = Draw::token, .items = {{.id = 10000050, .color = 6}}});
}

class Spotlights : public testing::TestWithParam<Size> {};

TEST_P(Spotlights, LieOnTheirControls) {
  WholeGame stage(GetParam());
  auto& guide = room<GuideClr>();
  for (auto& step : guideSteps()) {
    if (step.control.empty()) continue;
    SCOPED_TRACE(fmt::format("{} of {}, step {}", step.control, step.screen, step.value));
    gameUI().clear(true);
    for (auto& each : guideSteps()) guide.*each.guide = -1;
    Sample::logIn();
    open(step.screen);
    guide.*step.guide = step.value;
    guide.showGuide();
    stage.pass(.5);
    for (Key over : {kCCB_SmallLoading, kCCB_SmallLoading2, kCCB_SmallLoading3, kCCB_DrawCardEffectPanel,
                     kCCB_SpringActivityPanel})
      gameUI().removeNow(over);
    auto* light = gameUI().get(kCCB_NewbieGuidePanel);
    ASSERT_TRUE(light);
    Node* control = controlOf(step);
    ASSERT_TRUE(control);
    const Rect hole = light->node().find("spotNod")->screenBox();
    const Point middle{hole.x + hole.width / 2, hole.y + hole.height / 2};
    EXPECT_TRUE(control->screenBox().contains(middle));
    EXPECT_TRUE((Rect{0, 0, display().width, display().height}.contains(middle)));
    if (step.talk && step.control != "stage") {  // a new captain's stages lie at the foot of the map
      const Rect words = light->node().find(std::string(step.box) + "ContentNod")->screenBox();
      for (const Node* seen : {control, light->node().find("pointerSpr")}) {
        const Rect both = words.intersection(seen->screenBox());
        EXPECT_TRUE(both.width <= 0 || both.height <= 0) << "the words hide it: " << both.width << " x " << both.height;
      }
    }
    auto* button = dynamic_cast<Button*>(control);
    if (!button) continue;
    bool pressed = false;
    button->onPress = [&](bool) { pressed = true; };
    stage.director.touches.began(middle);
    EXPECT_TRUE(pressed);
    stage.director.touches.cancelled();
    button->onPress = {};
  }
}
// Of a captain with many heroes, the one with whom he began stands at this place in the list.
void beginWith(int place) {
  const int first = config().xuanrenConfig()[1].num("cardID"), other = 10000050;
  for (auto& heap : dataCenter().cardDebrisData()) heap->set_number(0);
  Records<OneCardItem> own = dataCenter().cardBagData();
  rangeLineupData(own);
  for (auto& hero : own) hero->set_cardid(other);
  own.at(size_t(place) - 1)->set_cardid(first);
}

TEST(Spotlight, ScrollsToARowBelowThePage) {
  WholeGame stage({640, 960});
  auto& guide = room<GuideClr>();
  for (int place : {2, 10}) {
    gameUI().clear(true);
    beginWith(place);
    guide.stageUpFlag = 1;
    gameUI().add(kCCB_KapaiBeibaoItem);
    stage.pass(.5);
    auto& list = dynamic_cast<ListView&>(*gameUI().get(kCCB_KapaiBeibaoItem)->node().find("listNod"));
    const Rect hole = gameUI().get(kCCB_NewbieGuidePanel)->node().find("spotNod")->screenBox(), page = list.screenBox();
    EXPECT_GE(hole.y + hole.height / 2, page.y);
    EXPECT_LE(hole.y + hole.height / 2, page.y + page.height);
    const Node* head = list.row((place - 1) / 2)->find("2")->find("headSpr");
    EXPECT_TRUE(head->screenBox().contains({hole.x + hole.width / 2, hole.y + hole.height / 2}));
  }
}

TEST(Spotlight, StaysWithTheHeroWhomItHasFed) {
  WholeGame stage({640, 960});
  beginWith(3);
  Records<OneCardItem> own = dataCenter().cardBagData();
  rangeLineupData(own);
  own.at(5)->set_cardid(config().xuanrenConfig()[2].num("cardID"));  // drawn later, and weaker
  gameUI().add(kCCB_KapaiBeibaoItem);
  stage.pass(.5);
  EXPECT_EQ(gameUI().get<KapaiBeibaoItem>()->placeOfFirst(), 3);
}

TEST(Spotlight, IsWiderOnTheShipOfTheOtherEdition) {
  WholeGame stage({640, 960});
  const auto before = std::exchange(build().GAME_NUM, GAME_NUM_VESTRIN);
  gameUI().add(kCCB_MainPanel);
  room<GuideClr>().thirdFightFlag = 0;
  room<GuideClr>().showGuide();
  stage.pass(.1);
  EXPECT_EQ(gameUI().get(kCCB_NewbieGuidePanel)->node().find("spotNod")->width(), 220);
  build().GAME_NUM = before;
}

INSTANTIATE_TEST_SUITE_P(AnyWindow, Spotlights,
                         testing::Values(Size{640, 960}, Size{720, 1280}, Size{1080, 1920}, Size{1000, 700}),
                         [](auto& info) { return fmt::format("{:.0f}x{:.0f}", info.param.width, info.param.height); });

}  // namespace
