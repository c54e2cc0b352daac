#include "action.h"
#include "control.h"
#include "edit_box.h"
#include "list.h"
#include "log.h"
#include "fixture.h"

namespace {
using DirectorTest = EngineTest;

TEST_F(DirectorTest, orderInAFrame) {
  auto poll = director.pollEachFrame(says("events"));
  auto each = scheduler().eachFrame([&](double) { heard.push_back("each frame"); });
  scheduler().after(0, [&] {
    heard.push_back("timer");
    director.atFrameEnd(says("end"));
  });
  scene->run(act::call(says("action")));
  director.step(frame);
  EXPECT_EQ(heard, (Heard{"events", "each frame", "timer", "action", "end"}));
}

TEST_F(DirectorTest, timeScaleAndPause) {
  double passed = 0;
  auto each = scheduler().eachFrame([&](double dt) { passed += dt; });
  auto timer = scheduler().every(0.3, says("timer"));
  scene->run(act::moveBy(3, {300, 0}));
  director.setTimeScale(3);
  pass(0.5, 0.1);
  EXPECT_NEAR(passed, 1.5, 1e-6);
  EXPECT_EQ(heard.size(), 5u);
  EXPECT_NEAR(scene->x(), 150, 0.01);

  director.pause();
  auto poll = director.pollEachFrame(says("events go on"));
  takeHeard();
  pass(0.2, 0.1);
  EXPECT_EQ(takeHeard(), (Heard{"events go on", "events go on"}));
  EXPECT_NEAR(director.time(), 1.5, 1e-6);
  EXPECT_NEAR(scene->x(), 150, 0.01);
  director.resume();
  director.step(0.1);
  EXPECT_NEAR(scene->x(), 180, 0.01);
}

// A fault in any callback is reported, and the frame goes on.
TEST_F(DirectorTest, survivesFailingCallbacks) {
  auto fail = [](auto&&...) { throw std::runtime_error("a fault"); };
  auto poll = director.pollEachFrame(fail);
  auto each = scheduler().eachFrame(fail);
  scheduler().after(0, fail);
  director.atFrameEnd(fail);
  auto& button = scene->add<Button>();
  button.setSize({640, 960});
  button.setPosition(320, 480);
  button.onTap(fail);
  scene->run(act::sequence(act::call(fail), act::call(says("the rest of the sequence"))));
  tap({300, 300});
  director.step(frame);
  EXPECT_EQ(heard, Heard{"the rest of the sequence"});
}

TEST_F(DirectorTest, fadesThroughAColour) {
  auto counts = director.counts();
  std::weak_ptr<Scene> old = scene;
  scene->onEnter = says("wrong: entered again");
  auto& button = scene->add<Button>();
  button.setSize({640, 960});
  button.setPosition(320, 480);
  button.onTap(says("wrong: tapped while fading"));

  auto dropped = std::make_shared<Scene>();
  dropped->onEnter = says("wrong: a later call replaces it");
  director.fadeTo(std::move(dropped), 0.6);
  auto next = std::make_shared<Scene>();
  next->onEnter = says("entered");
  director.fadeTo(next, 0.6);
  pass(0.2);
  EXPECT_EQ(director.scene(), scene.get());
  tap({300, 300});
  EXPECT_EQ(takeHeard(), Heard{});
  scene.reset();
  pass(0.1);
  EXPECT_EQ(director.scene(), next.get());
  EXPECT_TRUE(old.expired());
  EXPECT_EQ(takeHeard(), Heard{"entered"});
  pass(0.4);
  EXPECT_EQ(director.counts(), counts);
}

// What a game does on the screen: lists, buttons, motions, timers, picked up by a restart from a touch callback.
struct Game : Owner {
  explicit Game(std::function<void()> restart) {
    auto scene = std::make_shared<Scene>();
    auto& list = scene->add<ListView>(Size{640, 960});
    list.setSource({[] { return 50; }, [](int) { return 100.f; },
                    [restart](int) {
                      auto row = std::make_shared<Node>(Size{640, 100});
                      auto& button = row->add<Button>();
                      button.setSize({640, 100});
                      button.setPosition(320, 50);
                      button.setCaption("restart");
                      button.onTap(restart);
                      row->run(act::forever(act::moveBy(1, {1, 0})));
                      return row;
                    }});
    every(0.1, [&list] { list.reload(Reload::keepPlace); });
    auto& box = scene->add<EditBox>("", Size{100, 40});
    scene->onEnter = [&box] { box.focus(); };
    director().fadeTo(scene, 0.6);
  }
};

TEST_F(DirectorTest, restartsTenTimesInPlaceFromATouchCallback) {
  std::unique_ptr<Game> game;
  int restarts = 0;
  std::function<void()> restart = [&] {
    director.atFrameEnd([&] {
      ++restarts;
      game.reset();
      director.clear();
      game = std::make_unique<Game>(restart);
    });
  };
  scene.reset();
  game = std::make_unique<Game>(restart);
  pass(1);
  auto counts = director.counts();
  EXPECT_GT(counts.handlers, 5u);
  for (int i = 1; i <= 10; ++i) {
    director.setTimeScale(3);
    director.pause();
    tap({300, 300});
    director.step(frame);
    ASSERT_EQ(restarts, i);
    pass(1);
    EXPECT_EQ(director.counts(), counts);
  }
  game.reset();
  director.clear();
  EXPECT_EQ(director.counts(), (Director::Counts{1, 0, 0, counts.textures, 0}));
}
}  // namespace
