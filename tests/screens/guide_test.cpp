// Each step of the tutorial, in every kind of window: what lies under the middle of the hole is its control.
#include <gmock/gmock.h>

#include "config.h"
#include "control.h"
#include "data_center.h"
#include "draws/DrawCardAwardPanel.h"
#include "equip.pb.h"
#include "guide/steps.h"
#include "stage.h"
#include "zhenrong.pb.h"

namespace {

void open(Key key) {
  if (key == kCCB_BeibaoItem)                            // who owns weapons alone
    std::erase_if(dataCenter().beibaoData(), [](auto& piece) { return config().equipConfig()[piece->equipid()].num("type") != 1; });
  if (key == kCCB_KapaiBeibaoItem) {                     // a captain who has just begun
    dataCenter().cardBagData().resize(3);
    dataCenter().cardBagData().front()->set_cardid(config().xuanrenConfig()[1].num("cardID"));
    for (auto& heap : dataCenter().cardDebrisData()) heap->set_number(0);
  }
  Sample::open(key);
  if (auto* drawn = gameUI().get<DrawCardAwardPanel>()) drawn->show({.kind = Draw::token, .items = {{.id = 10000050, .color = 6}}});
}

class Spotlight : public testing::TestWithParam<Size> {};

TEST_P(Spotlight, LiesOnItsControl) {
  Stage stage(GetParam());
  auto& guide = room<GuideClr>();
  for (auto& step : guideSteps()) {
    if (step.control.empty()) continue;
    SCOPED_TRACE(fmt::format("{} of {}, step {}", step.control, step.screen, step.value));
    gameUI().clear(true);
    for (auto& each : guideSteps()) guide.*each.guide = -1;
    Sample::logIn();
    open(step.screen);
    guide.*step.guide = step.value;
    if (guide.showGuide()) guide.showFubenGuide(), guide.showSecondFightGuide(), guide.showCardLevelUpGuide();
    stage.pass(.5);
    for (Key over : {kCCB_SmallLoading, kCCB_SmallLoading2, kCCB_SmallLoading3, kCCB_DrawCardEffectPanel, kCCB_SpringActivityPanel})
      gameUI().removeNow(over);
    auto* light = gameUI().get(kCCB_NewbieGuidePanel);
    ASSERT_TRUE(light);
    Node* control = controlOf(step);
    ASSERT_TRUE(control);
    const Rect hole = light->node().find("spotNod")->screenBox();
    const Point middle{hole.x + hole.width / 2, hole.y + hole.height / 2};
    EXPECT_TRUE(control->screenBox().contains(middle));
    EXPECT_TRUE((Rect{0, 0, display().width, display().height}.contains(middle)));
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
INSTANTIATE_TEST_SUITE_P(AnyWindow, Spotlight, testing::Values(Size{640, 960}, Size{720, 1280}, Size{1080, 1920}, Size{1000, 700}),
                         [](auto& info) { return fmt::format("{:.0f}x{:.0f}", info.param.width, info.param.height); });

}  // namespace
