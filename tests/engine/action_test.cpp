#include "action.h"

#include "files.h"
#include "sprite.h"
#include "fixture.h"

namespace {
struct ActionTest : EngineTest {
  std::shared_ptr<Sprite> owned = std::make_shared<Sprite>();
  Sprite& node = *owned;
  ActionTest() { scene->addChild(owned); }
  Action says(std::string text) { return act::call(EngineTest::says(std::move(text))); }
};

TEST_F(ActionTest, movesEndExactlyWhereTheyShould) {
  struct Case {
    const char* what;
    std::function<Action()> make;
    Point at;
    float rotation = 0;
  };
  for (auto& [what, make, at, rotation] :
       std::initializer_list<Case>{{"to",
                                    [] {
                                      return act::moveTo(0.5, {33.3f, 7.7f});
                                    },
                                    {33.3f, 7.7f}},
                                   {"by",
                                    [] {
                                      return act::moveBy(0.5, {-20, 30});
                                    },
                                    {80, 230}},
                                   {"bezier",
                                    [] {
                                      return act::bezierTo(0.5, {0, 0}, {900, 900}, {12, 34});
                                    },
                                    {12, 34}},
                                   {"no time",
                                    [] {
                                      return act::moveTo(-1, {1, 2});
                                    },
                                    {1, 2}},
                                   {"several turns", [] { return act::rotateBy(0.5, 720); }, {100, 200}, 720}}) {
    node.setPosition(100, 200);
    node.setRotation(0);
    node.run(make());
    pass(0.5);
    EXPECT_EQ(node.position(), at) << what;
    EXPECT_EQ(node.rotation(), rotation) << what;
    EXPECT_EQ(node.runningActions(), 0u) << what;
  }
  node.setPosition(0, 0);
  node.run(act::bezierTo(1, {0, 100}, {100, 100}, {100, 0}));
  pass(0.5, 0.1);
  EXPECT_NEAR(node.x(), 50, 0.01);
  EXPECT_NEAR(node.y(), 75, 0.01);
}

TEST_F(ActionTest, turnsTheShorterWay) {
  for (auto [from, to, halfway] :
       {std::tuple{45.f, -45.f, 0.f}, {135, -135, 180}, {0, 110, 55}, {350, 10, 0}, {730, 0, 5}}) {
    node.setRotation(from);
    node.run(act::rotateTo(1, to));
    pass(0.5, 0.1);
    EXPECT_NEAR(std::remainder(node.rotation() - halfway, 360.f), 0, 0.001) << from;
    pass(0.5, 0.1);
    EXPECT_NEAR(node.rotation(), to, 0.001);
  }
}

TEST_F(ActionTest, severalAtOnceAddUp) {
  node.run(act::forever(act::sequence(act::moveBy(0.1, {0, 8}), act::moveBy(0.1, {0, -8}))));
  node.run(act::moveBy(1, {100, 0}));
  node.run(act::fadeIn(1));
  EXPECT_EQ(node.opacity(), 0);  // at once, before anything is drawn
  pass(0.5, 0.05);
  EXPECT_NEAR(node.x(), 50, 0.01);
  EXPECT_NEAR(node.y(), 8, 0.01);
  EXPECT_EQ(node.opacity(), 127);
}

// Time left over in a frame goes to the next step, so that a chain of short steps takes as long as it says.
TEST_F(ActionTest, sequencesLoseNoTime) {
  int steps = 0;
  node.run(act::forever(act::sequence(act::delay(0.01), act::call([&] { ++steps; }), act::delay(-1))));
  pass(0.5, 0.1);
  EXPECT_EQ(steps, 50);
  node.stopAllActions();

  node.run(act::sequence(act::parallel(act::delay(0.1), act::delay(0.25)), says("after the longest"), act::delay(0.05),
                         says("end")));
  pass(0.2, 0.1);
  EXPECT_EQ(takeHeard(), Heard{});
  pass(0.1, 0.1);
  EXPECT_EQ(takeHeard(), (Heard{"after the longest", "end"}));
}

// A pass without length runs once a frame instead of hanging the game.
TEST_F(ActionTest, endlessRepeatsOfNothing) {
  node.run(act::forever(act::sequence(act::delay(0), says("again"))));
  pass(0.2, 0.1);
  EXPECT_EQ(heard, (Heard{"again", "again"}));
}

TEST_F(ActionTest, aStoppedActionNeverCallsBack) {
  struct Case {
    const char* what;
    std::function<void()> act;
  };
  int other = 0;
  for (auto& [what, stop] : std::initializer_list<Case>{
           {"all of the node", [&] { node.stopAllActions(); }},
           {"removed", [&] { node.removeFromParent(); }},
           {"parent removed", [&] { scene->removeAllChildren(); }},
           {"scene replaced", [&] { director.replaceScene(scene = std::make_shared<Scene>()); }}}) {
    node.run(act::sequence(act::delay(0.1), act::call(stop), says("next step"), act::removeSelf()));
    node.run(act::parallel(act::sequence(act::delay(0.1), says("another action")), act::moveBy(9, {9, 9})));
    pass(0.3, 0.1);
    EXPECT_EQ(takeHeard(), Heard{}) << what;
    EXPECT_EQ(node.runningActions(), 0u) << what;
    scene->addChild(owned);
  }
  int first = node.run(act::sequence(act::delay(0.1), says("by its handle")));
  other = node.run(act::sequence(act::delay(0.1), act::call([&] { node.stopAction(other); }), says("itself")));
  node.run(act::sequence(act::delay(0.1), says("the others go on")));
  node.stopAction(first);
  pass(0.1, 0.1);
  EXPECT_EQ(heard, Heard{"the others go on"});
}

TEST_F(ActionTest, frameAnimations) {
  auto folder = std::filesystem::path(testing::TempDir()) / "action_test";
  std::filesystem::create_directories(folder / "upd");
  files().init(folder, folder);
  files().write("upd/film.plist",
                R"(<sheet><f n="a" t="t.png" r="0,0,10,10"/><f n="b" t="t.png" r="10,0,20,10"/></sheet>)");
  ASSERT_TRUE(frames().load("film.plist"));

  node.run(act::frames({.frames = {"a", "missing", "b", "a", "b"}, .delay = 0.1}, EngineTest::says("over")));
  std::string shown;
  for (int i = 0; i < 6; ++i) {
    shown += node.frameName();
    director.step(0.1);
  }
  EXPECT_EQ(shown, "ababbb");
  EXPECT_EQ(takeHeard(), Heard{"over"});

  int loop = node.run(act::frames({.frames = {"a", "b"}, .delay = 0.1, .loop = true}, EngineTest::says("pass")));
  pass(0.6, 0.1);
  EXPECT_EQ(takeHeard(), (Heard{"pass", "pass", "pass"}));
  node.stopAction(loop);
  node.run(act::frames({.frames = {"missing"}, .loop = true}, EngineTest::says("nothing to show")));
  pass(0.6, 0.1);
  EXPECT_EQ(takeHeard(), Heard{"nothing to show"});
  EXPECT_EQ(node.runningActions(), 0u);
}
}  // namespace
