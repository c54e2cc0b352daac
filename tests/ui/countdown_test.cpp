/*
 * Runs a countdown against a wall clock that the tests move by hand, apart from the game's own
 * steps. A step makes the countdown look at the wall clock, refresh its label and, at the end,
 * call either over or ask. The asking tests then follow how often it turns to the server when the
 * answers bring no new time.
 */
#include "countdown.h"

#include "account.pb.h"
#include "fixture.h"

namespace {

using testing::ElementsAre;

struct Countdowns : GameTest {
  Label& label = gameUI().container().add<Label>();
  Countdown left{label};
  int over = 0, asked = 0;
};

TEST_F(Countdowns, FollowTheWallClockWhateverTheGameDoes) {
  left.start(249, {.over = [this] { ++over; }});
  EXPECT_EQ(label.text(), "04:09");
  // Neither a faster game nor a paused one may change the count: nine wall seconds make 249 into
  // 240, which is "04:00".
  director.setTimeScale(3);
  wall->time += 9;
  director.step(0.05);
  EXPECT_EQ(label.text(), "04:00");
  director.pause();
  wall->time += 1000;  // in the background
  director.step(0.05);
  EXPECT_EQ(label.text(), "00:00");
  for (int i = 0; i < 3; ++i) director.step(0.05);
  EXPECT_EQ(over, 1);
}

TEST_F(Countdowns, AskEverySecondWhileTheAnswerLeavesThemAtTheirEnd) {
  std::vector<int> counts;
  // Starting again within the same second asks nothing new, and nine seconds missed at once bring
  // one question, not nine.
  for (int second : {0, 0, 1, 1, 9}) {
    left.start(0, {.ask = [this] { ++asked; }});
    wall->time += second;
    for (int i = 0; i < 3; ++i) director.step(0.05);
    counts.push_back(asked);
  }
  EXPECT_THAT(counts, ElementsAre(1, 1, 2, 3, 4));
  left.start(10, {.text = hoursText});  // the answer
  wall->time += 20;
  director.step(0.05);
  EXPECT_EQ(asked, 4);
  EXPECT_EQ(label.text(), "00:00:00");
}

TEST_F(Countdowns, AskNoMoreWhenTheServerAlwaysLeavesThemAtTheirEnd) {
  for (const bool answered : {true, false}) {
    // A start with time left lets the asking begin afresh, so the second round can reach ten
    // again.
    left.start(9);
    asked = 0;
    const auto start = [&] { left.start(0, {.ask = [this] { ++asked; }}); };
    start();
    for (int second = 0; second < 3600; ++second, ++wall->time) {
      const int before = asked;
      director.step(0.05);
      // Answered, the countdown is restarted at zero after each question; unanswered, it is left
      // alone. Both stop at ten questions within the hour.
      if (answered && asked > before) start();
    }
    EXPECT_EQ(asked, 10);
  }
}

// Else the mask of a server that hangs would never end.
TEST_F(Countdowns, ThePauseBeginsWhenTheQuestionHasEnded) {
  ASSERT_TRUE(connect());
  left.start(0, {.ask = [this] {
               ++asked;
               client.send(VersionRequestMessage());
             }});
  pass(9);
  EXPECT_TRUE(masked || blocked());
  pass(4);  // it was given up after ten seconds
  EXPECT_FALSE(blocked());
  // Thirteen seconds have gone by, but only about three since the request was given up, so the
  // pause still runs.
  EXPECT_EQ(asked, 1);
  pass(4);
  EXPECT_EQ(asked, 2);
}

}  // namespace
