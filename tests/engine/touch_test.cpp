#include "control.h"
#include "fixture.h"

namespace {
struct TouchTest : EngineTest {
  // A node of 100 by 100 with its lower left corner at a point, which says who was touched.
  Node& box(Node& parent, std::string name, Point corner = {0, 0}, bool claims = true) {
    auto& node = parent.add<Node>(Size{100, 100});
    node.setAnchor(anchor::bottomLeft);
    node.setPosition(corner);
    node.name = name;
    node.onTouch({.began =
                      [=, this](Point) {
                        heard.push_back(name);
                        return claims;
                      },
                  .moved = [=, this](Point) { heard.push_back(name + " moved"); },
                  .ended = [=, this](Point) { heard.push_back(name + " ended"); }});
    return node;
  }
  Heard began(Point p) {
    director.touches.began(p);
    auto said = takeHeard();
    director.touches.cancelled();
    heard.clear();
    return said;
  }
};

TEST_F(TouchTest, priorityThenDrawingOrder) {
  auto& low = box(*scene, "low");
  auto& high = box(*scene, "high");
  EXPECT_EQ(began({50, 50}), Heard{"high"});
  low.setZ(1);
  EXPECT_EQ(began({50, 50}), Heard{"low"});
  box(low, "child");
  box(low, "behind").setZ(-1);
  EXPECT_EQ(began({50, 50}), Heard{"child"});
  low.find("child")->removeFromParent();
  EXPECT_EQ(began({50, 50}), Heard{"low"});
  high.touchHandler()->priority = -200;
  EXPECT_EQ(began({50, 50}), Heard{"high"});
}

// In a random tree the touch goes to what is drawn last at that point.
TEST_F(TouchTest, agreesWithTheDrawingOfAnyTree) {
  std::mt19937 random(7);
  auto pick = [&](int n) { return int(random() % unsigned(n)); };
  std::vector<Node*> nodes{scene.get()};
  for (int i = 0; i < 2000; ++i) {
    auto& parent = *nodes[size_t(pick(int(nodes.size())))];
    auto& node = box(parent, std::to_string(i), {float(pick(9) - 4), float(pick(9) - 4)});
    node.setZ(pick(5) - 2);
    nodes.push_back(&node);
  }
  for (int i = 0; i < 300; ++i) nodes[size_t(1 + pick(2000))]->setZ(pick(5) - 2);
  for (int i = 0; i < 200; ++i) nodes[size_t(1 + pick(2000))]->setVisible(false);

  std::string last;
  std::function<void(Node&, Point)> draw = [&](Node& node, Point at) {
    if (!node.visible()) return;
    size_t i = 0;
    for (; i < node.children().size() && node.children()[i]->z() < 0; ++i) draw(*node.children()[i], at);
    if (node.touchHandler() && Rect{0, 0, 100, 100}.contains(node.toLocal(at))) last = node.name;
    for (; i < node.children().size(); ++i) draw(*node.children()[i], at);
  };
  for (int i = 0; i < 50; ++i) {
    Point at{float(pick(150)) + 0.5f, float(pick(150)) + 0.5f};
    last.clear();
    draw(*scene, at);
    EXPECT_EQ(began(at), last.empty() ? Heard{} : Heard{last});
  }
}

TEST_F(TouchTest, whoTakesNothing) {
  auto& group = scene->add<Node>();
  group.setAnchor(anchor::bottomLeft);
  auto& node = box(group, "node");
  struct Case {
    const char* what;
    std::function<void(bool)> change;
  };
  struct View : Node {
    using Node::Node;
    bool clips() const override { return true; }
  };
  auto& view = scene->add<View>(Size{30, 30});
  view.setAnchor(anchor::bottomLeft);
  for (auto& [what, change] : std::initializer_list<Case>{
           {"hidden", [&](bool on) { node.setVisible(!on); }},
           {"under a hidden parent", [&](bool on) { group.setVisible(!on); }},
           {"switched off", [&](bool on) { node.setTouchEnabled(!on); }},
           {"moved away", [&](bool on) { node.setX(on ? 60 : 0); }},
           {"scaled to nothing", [&](bool on) { node.setScale(on ? 0 : 1); }},
           {"cut off by a view", [&](bool on) { (on ? view : group).addChild(node.shared()); }},
           {"removed", [&](bool on) { on ? node.removeFromParent() : group.addChild(node.shared()); }}}) {
    auto hold = node.shared();
    change(true);
    EXPECT_EQ(began({50, 50}), Heard{}) << what;
    change(false);
    EXPECT_EQ(began({50, 50}), Heard{"node"}) << what;
  }
  node.setOpacity(0);
  EXPECT_EQ(began({50, 50}), Heard{"node"});
  node.touchHandler()->priority = -250;  // the request mask blocks before it shows
  node.setVisible(false);
  EXPECT_EQ(began({50, 50}), Heard{"node"});
}

TEST_F(TouchTest, aNodeWithoutSizeIsTouchedOnItsVisibleChildren) {
  auto& head = box(*scene, "head", {300, 300});
  head.setSize({});
  auto& icon = head.add<Node>(Size{40, 40});
  EXPECT_EQ(began({310, 290}), Heard{"head"});
  EXPECT_EQ(began({340, 300}), Heard{});
  icon.setVisible(false);
  EXPECT_EQ(began({310, 290}), Heard{});
}

TEST_F(TouchTest, swallowing) {
  box(*scene, "bottom");
  auto& top = box(*scene, "top", {0, 0}, false);
  EXPECT_EQ(began({50, 50}), Heard{"top"});  // blocks although it claims nothing
  top.setSwallow(false);
  EXPECT_EQ(began({50, 50}), (Heard{"top", "bottom"}));

  top.onTouch({.began = [&](Point) {  // a hole for this one touch
    top.setSwallow(false);
    return false;
  }});
  director.touches.began({50, 50});
  EXPECT_EQ(takeHeard(), Heard{"bottom"});
  EXPECT_FALSE(top.swallows());
  director.touches.moved({50, 51});
  EXPECT_TRUE(top.swallows());
}

TEST_F(TouchTest, onlyClaimersHearTheRestWhereverTheFingerGoes) {
  box(*scene, "claimer");
  box(*scene, "onlooker", {0, 0}, false).setSwallow(false);
  director.touches.began({50, 50});
  director.touches.began({60, 60});  // a second finger
  director.touches.moved({500, 500});
  director.touches.cancelled();
  director.touches.ended({500, 500});
  EXPECT_EQ(heard, (Heard{"onlooker", "claimer", "claimer moved", "claimer ended"}));
}

TEST(TouchWay, isMeasuredInDesignUnits) {
  Director director({1280, 1920});  // two pixels a unit
  auto& touches = director.touches;
  touches.began({100, 100});
  touches.moved({130, 90});
  touches.moved({100, 100});
  EXPECT_EQ(touches.travelled(), 15);
  touches.ended({100, 100});
  touches.began({500, 500});
  EXPECT_EQ(touches.travelled(), 0);
}

// Whatever a callback does to the nodes of the running touch, nobody is called after the end.
TEST_F(TouchTest, callbacksMayRemoveTheNodesOfTheTouch) {
  struct Case {
    const char* what;
    std::function<void(Node&)> act;
    Heard later;
  };
  for (auto& [what, act, later] : std::initializer_list<Case>{
           {"itself", [](Node& top) { top.removeFromParent(); }, {"below", "below moved", "below ended"}},
           {"all", [&](Node&) { scene->removeAllChildren(); }, {}},
           {"the scene", [&](Node&) { director.replaceScene(scene = std::make_shared<Scene>()); }, {}},
           {"every handler", [&](Node&) { touches().removeAll(); }, {}},
           {"its handler", [](Node& top) { top.onTouch({}); }, {"below", "below moved", "below ended"}}}) {
    box(*scene, "below");
    auto& top = scene->add<Node>(Size{200, 200});
    top.onTouch({.began =
                     [&](Point) {
                       act(top);
                       return true;
                     },
                 .moved = [&](Point) { heard.push_back("moved after the end"); },
                 .swallow = false});
    director.touches.began({50, 50});
    director.touches.moved({51, 50});
    director.touches.ended({51, 50});
    EXPECT_EQ(takeHeard(), later) << what;
    scene->removeAllChildren();
    director.step(frame);
    EXPECT_EQ(touches().count(), 0u) << what;
  }
}
}  // namespace
