#include "action.h"
#include "fixture.h"

namespace {
using NodeTest = EngineTest;

struct Corner : Node {
  using Node::Node;
  Corner(Size size) : Node(size) { setPlacedByCorner(true); }
};

void expectNear(Point is, Point should) {
  EXPECT_NEAR(is.x, should.x, 0.01);
  EXPECT_NEAR(is.y, should.y, 0.01);
}

TEST_F(NodeTest, placesAPointOnTheScreen) {
  auto& parent = scene->add<Node>(Size{200, 100});
  parent.setAnchor(anchor::topRight);
  parent.setPosition(300, 400);  // its content box begins at 100, 300
  auto& child = parent.add<Node>(Size{40, 20});
  child.setPosition(50, 50);
  expectNear(child.toScreen({0, 0}), {130, 340});
  child.setRotation(90);  // clockwise: the right end points down
  expectNear(child.toScreen({40, 10}), {150, 330});
  child.setScale(2, 1);
  expectNear(child.toScreen({40, 10}), {150, 310});
  expectNear(child.toLocal({150, 310}), {40, 10});
  parent.setScale(0.5f);  // about its anchor
  expectNear(child.toScreen({20, 10}), {225, 375});
  parent.setSize({100, 100});
  expectNear(child.toScreen({20, 10}), {275, 375});
}

TEST_F(NodeTest, aCornerPlacedNodeScalesAboutItsMiddle) {
  auto& layer = scene->add<Corner>(Size{640, 960});
  layer.setScale(1.5f);
  EXPECT_EQ(layer.screenBox(), (Rect{-160, -240, 960, 1440}));
}

TEST_F(NodeTest, childrenStandInDrawingOrder) {
  for (int z : {0, 5, -1, 0, 5}) {
    auto child = std::make_shared<Node>();
    child->name = std::to_string(z) + "abcde"[scene->children().size()];
    scene->addChild(child, z);
  }
  auto order = [&] {
    std::string names;
    for (auto& child : scene->children()) names += child->name + " ";
    return names;
  };
  EXPECT_EQ(order(), "-1c 0a 0d 5b 5e ");
  scene->find("0a")->setZ(5);  // among equals the order of adding holds
  EXPECT_EQ(order(), "-1c 0d 0a 5b 5e ");
  scene->find("5b")->setZ(-1);
  EXPECT_EQ(order(), "5b -1c 0d 0a 5e ");
}

TEST_F(NodeTest, aHeldNodeCanBeAddedAgain) {
  auto node = std::make_shared<Node>(Size{10, 10});
  node->add<Node>();
  scene->addChild(node);
  node->owner().after(0.1, says("timer"));
  node->children()[0]->run(act::sequence(act::delay(0.1), act::call(says("action"))));
  scene->removeAllChildren();
  EXPECT_FALSE(node->shown());
  pass(0.2);
  EXPECT_EQ(takeHeard(), Heard{"timer"});  // the node lives, its removed actions don't
  auto& other = scene->add<Node>();
  other.addChild(node, 3);
  EXPECT_EQ(node->parent(), &other);
  EXPECT_TRUE(node->children()[0]->shown());
}

TEST_F(NodeTest, aRemovedNodeIsSilentAtOnceAndDestroyedAtTheEndOfTheFrame) {
  auto& node = scene->add<Node>();
  auto& child = node.add<Node>();
  std::weak_ptr<Node> watched = child.shared();
  child.owner().after(0.05, says("timer of a removed node"));
  scheduler().after(0.05, [&] { heard.push_back("never comes second"); });
  child.owner().after(0.04, [&] {
    node.removeFromParent();
    child.setPosition(1, 1);  // still there for whoever called
    heard.push_back(watched.expired() ? "gone" : "there");
  });
  director.step(0.1);
  EXPECT_EQ(heard, (Heard{"there", "never comes second"}));
  EXPECT_TRUE(watched.expired());
}

// Entering and leaving may change the tree around the node.
TEST_F(NodeTest, hooksMayAddAndRemoveNodes) {
  struct Restless : Node {
    void entered() override {
      add<Node>().name = "made on entering";
      if (leaves) removeFromParent();
    }
    void left() override {
      removeAllChildren();
      if (sibling) sibling->removeFromParent();
    }
    bool leaves = false;
    Node* sibling = nullptr;
  };
  auto nodes = Node::alive();
  auto& stays = scene->add<Restless>();
  EXPECT_TRUE(stays.find("made on entering")->shown());
  auto leaver = std::make_shared<Restless>();
  leaver->leaves = true;
  leaver->add<Node>();
  scene->addChild(leaver);
  EXPECT_FALSE(leaver->running());
  stays.sibling = &scene->add<Node>();
  scene->removeAllChildren();
  leaver.reset();
  director.step(frame);
  EXPECT_EQ(Node::alive(), nodes);
}
}  // namespace
