#include "tick_handler.h"

#include "device.h"

namespace {

// Runs a start and writes down, frame by frame, what was called.
struct Loop {
  TickHandler ticks;
  std::string heard;
  std::map<char, Connection> functions;

  void tick(char name, std::function<void()> also = {}, std::function<bool()> condition = {}) {
    functions[name] = ticks.addFunc(
        [=, this](double) {
          heard += name;
          if (also) also();
        },
        condition);
  }
  void delay(int frames, char name, std::function<void()> also = {}, std::function<bool()> wanted = {}) {
    ticks.delayCall(
        frames / 30.0,
        [=, this] {
          heard += name;
          if (also) also();
        },
        wanted);
  }
};

struct Case {
  const char* name;
  std::function<void(Loop&)> start;
  const char* heard;  // of four frames
};

const Case cases[] = {
    {"no delay still waits for the frame", [](Loop& l) { l.delay(0, 'a'); }, "a|||"},
    {"no delay, asked for by a tick function: the same frame",
     [](Loop& l) {
       l.tick('t', [&l] {
         l.functions['t'].stop();
         l.delay(0, 'a');
       });
     },
     "ta|||"},
    {"no delay, asked for by a delayed call: the next frame",
     [](Loop& l) { l.delay(0, 'a', [&l] { l.delay(0, 'b'); }); }, "a|b||"},
    {"calls due together run in order",
     [](Loop& l) {
       l.delay(3, 'a');
       l.delay(2, 'b');
       l.delay(3, 'c');
     },
     "|b|ac|"},
    {"one that is no longer wanted is dropped, also on its last frame",
     [](Loop& l) {
       l.delay(2, 'a', {}, [n = 0]() mutable { return ++n < 2; });
       l.delay(2, 'b');
     },
     "|b||"},
    {"a condition gates a frame and removes nothing",
     [](Loop& l) { l.tick('a', {}, [n = 0]() mutable { return ++n % 2 == 0; }); }, "|a||a"},
    {"the lowest empty slot is taken: a later one runs at once, an earlier one in the next frame",
     [](Loop& l) {
       l.tick('a');
       l.tick('b', [&l] {
         if (!l.functions.contains('x')) {
           l.tick('x');
           l.functions['a'].stop();
           l.tick('y');
         }
       });
       l.tick('c');
       l.tick('d');
       l.functions['c'].stop();
     },
     "abxd|ybxd|ybxd|ybxd"},
    {"one removed before its turn is not called",
     [](Loop& l) {
       l.tick('a', [&l] { l.functions['b'].stop(); });
       l.tick('b');
     },
     "a|a|a|a"},
    {"a delayed call that empties the loop ends the pass; what it starts survives",
     [](Loop& l) {
       l.delay(1, 'a', [&l] {
         l.ticks.clear();
         l.delay(1, 'n');
         l.tick('t');
       });
       l.delay(1, 'b');
       l.delay(2, 'c');
     },
     "a|tn|t|t"},
    {"so does a tick function or a condition",
     [](Loop& l) {
       l.tick('a', [&l] { l.ticks.clear(); });
       l.tick('b');
       l.delay(0, 'c');
     },
     "a|||"},
    {"a failing call is given up, the others go on",
     [](Loop& l) {
       l.delay(1, 'a', [] { throw std::runtime_error("broken on purpose"); });
       l.delay(1, 'b');
     },
     "ab|||"},
};

struct TickHandlerTest : Device {};

}  // namespace

TEST_F(TickHandlerTest, Rules) {
  for (auto& c : cases) {
    Loop loop;
    c.start(loop);
    for (int frame = 0; frame < 4; ++frame) {
      if (frame) loop.heard += '|';
      frames(1);
    }
    EXPECT_EQ(loop.heard, c.heard) << c.name;
  }
}

TEST_F(TickHandlerTest, TheClockRunsOnScaledTimeAndOnlyGrows) {
  TickHandler ticks;
  int called = 0;
  ticks.delayCall(3, [&] { ++called; });
  director.setTimeScale(1.5);
  frames(59);
  EXPECT_EQ(called, 0);
  frames(1);
  EXPECT_EQ(called, 1);
  ticks.clear();
  EXPECT_NEAR(ticks.getTime(), 3, 1e-9);
}
