#include "fixture.h"

namespace {
using SchedulerTest = EngineTest;

TEST_F(SchedulerTest, countdownsDontDriftAndFireOnceAFrame) {
  int seconds = 0, frames = 0;
  auto countdown = scheduler().every(1, [&] { ++seconds; });
  auto scroll = scheduler().every(0.001, [&] { ++frames; });
  pass(600, 0.07);          // no frame ends on a full second
  EXPECT_EQ(seconds, 599);  // 8571 frames of 0.07 s are 599.97 s
  EXPECT_EQ(frames, 8571);

  scheduler().stepTimers(3.5);  // a hiccup is not made up for beyond one interval
  director.step(0.01);
  director.step(0.01);
  EXPECT_EQ(seconds, 601);
}

TEST_F(SchedulerTest, aDelayOfZeroFiresInTheNextFrame) {
  for (double delay : {0., -1.}) {
    scheduler().after(delay, [&, delay] {
      heard.push_back("first");
      scheduler().after(delay, says("second"));
    });
    EXPECT_EQ(takeHeard(), Heard{});
    director.step(frame);
    EXPECT_EQ(takeHeard(), Heard{"first"});
    director.step(frame);
    EXPECT_EQ(takeHeard(), Heard{"second"});
  }
}

TEST_F(SchedulerTest, earlierTimersComeFirstInALongFrame) {
  scheduler().after(0.09, says("close"));
  scheduler().after(0.03, says("show"));
  director.step(0.1);
  EXPECT_EQ(heard, (Heard{"show", "close"}));
}

// Whoever is stopped or gone isn't called any more, even when due in the same frame.
TEST_F(SchedulerTest, callbacksMayEndTimersAndTheirOwners) {
  auto screen = std::make_unique<Owner>();
  Timer repeating = scheduler().every(0.1, [&] {
    heard.push_back("stops itself and the screen");
    repeating.stop();
    screen.reset();
  });
  screen->after(0.1, says("of the closed screen"));
  auto wrapped = screen->whileAlive(says("of the closed screen"));
  scheduler().after(0.1, [&] { throw std::runtime_error("a fault in a callback"); });
  scheduler().after(0.1, says("the next goes on"));
  pass(0.3, 0.1);
  wrapped();
  EXPECT_EQ(heard, (Heard{"stops itself and the screen", "the next goes on"}));
  EXPECT_EQ(scheduler().count(), 0u);
}

TEST_F(SchedulerTest, assigningATimerStopsTheOldOne) {
  Timer timer = scheduler().every(0.1, says("old"));
  timer = scheduler().every(0.1, says("new"));
  pass(0.1, 0.1);
  EXPECT_EQ(heard, Heard{"new"});
}

TEST_F(SchedulerTest, listenersMayLeaveAndDestroyTheSender) {
  auto signal = std::make_unique<Signal<int>>();
  Connection second;
  Connection first = signal->connect([&](int n) {
    heard.push_back("first " + std::to_string(n));
    second.stop();
    if (n == 2) signal.reset();
  });
  second = signal->connect([&](int) { heard.push_back("second"); });
  Connection third = signal->connect([&](int n) { heard.push_back("third " + std::to_string(n)); });
  (*signal)(1);
  (*signal)(2);
  EXPECT_EQ(heard, (Heard{"first 1", "third 1", "first 2"}));
}
}  // namespace
