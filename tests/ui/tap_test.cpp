#include "tap.h"

#include "fixture.h"
#include "item_detail.h"

namespace {

struct Tap : GameTest {
  Node& node = gameUI().container().add<Node>(Size{100, 100});
  int taps = 0;

  Tap() { node.setPosition(300, 500); }
  void drag(Point from, std::vector<Point> way) {
    director.touches.began(from);
    for (Point by : way) director.touches.moved(from + by);
    director.touches.ended(from + way.back());
  }
};

TEST_F(Tap, IsToldFromADrag) {
  onTap(node, [this] { ++taps; });
  const std::pair<std::vector<Point>, int> cases[] = {
      {{{0, 0}}, 1}, {{{15, -15}}, 1}, {{{16, 0}}, 0}, {{{0, 40}, {0, 0}}, 0},  // back again: a drag all the same
  };
  for (auto& [way, expected] : cases) {
    taps = 0;
    drag({300, 500}, way);
    EXPECT_EQ(taps, expected) << way.back().x << " " << way.back().y;
  }
}

TEST_F(Tap, IsTheInnermostOnes) {
  onTap(node, [this] { ++taps; });
  auto& icon = node.add<Node>(Size{40, 40});
  icon.setPosition(50, 50);
  int icons = 0;
  onTap(icon, [&] { ++icons; });
  tap(Point{300, 500});
  EXPECT_EQ(std::pair(taps, icons), std::pair(0, 1));
  tap(Point{260, 460});
  EXPECT_EQ(std::pair(taps, icons), std::pair(1, 1));
}

TEST_F(Tap, MayReachAsFarAsTheFingerGoes) {
  onTap(
      node, [this] { ++taps; }, HUGE_VALF);
  drag({300, 500}, {{200, 0}});
  EXPECT_EQ(taps, 1);
}

TEST_F(Tap, PopsOnce) {
  auto& button = gameUI().container().add<Button>("button_gold.png");
  button.setPosition(320, 200);
  onPop(button, [this] { ++taps; });
  tap(Point{320, 200});
  tap(Point{320, 200});
  EXPECT_EQ(taps, 0);
  pass(0.2);
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(button.scale(), 1);
  tap(Point{320, 200});
  pass(0.2);
  EXPECT_EQ(taps, 2);
}

struct PropPanel : BasePanel {
  static constexpr Key key = "PropPanel";
  using BasePanel::BasePanel;
  int id = 0;
};

TEST_F(Tap, OnAnIconOpensItsDetailInAList) {
  screen<PropPanel>(PropPanel::key, R"(<layout size="640,960"/>)");
  const auto details = itemDetails();
  const RegisterItemDetail<PropPanel> things(103, [](PropPanel& panel, const ItemTap& item) { panel.id = item.id; });
  auto& list = gameUI().container().add<ScrollView>(Size{600, 400});
  list.setContentSize({600, 2000});
  auto& icon = list.content().add<Node>(Size{100, 100});
  icon.setPosition(300, 1900);
  const Point at = icon.toScreen({50, 50});

  addClickEventForIcon(icon, {.id = 10300001});
  drag(at, {{0, 30}, {0, 60}});
  EXPECT_GT(list.offset(), 0);
  EXPECT_FALSE(gameUI().get<PropPanel>());
  list.setOffset(0);
  tap(at);
  ASSERT_TRUE(gameUI().get<PropPanel>());
  EXPECT_EQ(gameUI().get<PropPanel>()->id, 10300001);

  gameUI().get<PropPanel>()->layerTouch()->setVisible(false);
  addClickEventForIcon(icon, {.id = 10300002});  // an open one makes room
  tap(at);
  EXPECT_EQ(gameUI().get<PropPanel>()->id, 10300002);
  gameUI().removeNow(PropPanel::key);
  addClickEventForIcon(icon, {.id = 10410001});  // money tells nothing
  tap(at);
  EXPECT_TRUE(gameUI().getAllUI().empty());
  itemDetails() = details;
}

}  // namespace
