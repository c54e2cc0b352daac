/*
 * Checks the order and timing of the functions that TickHandler calls once a frame. Each case sets
 * up a Loop, runs four frames and compares the letters heard, with a bar between frames.
 */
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
          // Written before also runs, so a function that throws is heard too.
          heard += name;
          if (also) also();
        },
        condition);
  }
};

struct Case {
  const char* name;
  std::function<void(Loop&)> start;
  const char* heard;  // of four frames
};

const Case cases[] = {
    {"a condition gates a frame and removes nothing",
     [](Loop& l) { l.tick('a', {}, [n = 0]() mutable { return ++n % 2 == 0; }); }, "|a||a"},
    {"the lowest empty slot is taken: a later one runs at once, an earlier one in the next frame",
     [](Loop& l) {
       // The slots are a, b, a hole, d. In the first frame b adds x, which fills the hole ahead
       // and runs at once; then a stops and y takes its slot, already passed, so y waits a frame:
       // abxd, then ybxd.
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
    {"one that empties the loop ends the pass; what it starts survives",
     [](Loop& l) {
       l.tick('a', [&l] {
         l.ticks.clear();
         l.tick('t');
       });
       l.tick('b');
     },
     "a|t|t|t"},
    {"so does a condition",
     [](Loop& l) {
       // True would let the function run, but it was removed with the rest, so not even a is
       // heard.
       l.tick('a', {}, [&l] {
         l.ticks.clear();
         return true;
       });
       l.tick('b');
     },
     "|||"},
    {"a failing one is given up for this frame, the others go on",
     [](Loop& l) {
       l.tick('a', [] { throw std::runtime_error("broken on purpose"); });
       l.tick('b');
     },
     "ab|ab|ab|ab"},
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
  director.setTimeScale(1.5);
  frames(60);
  // Clearing removes functions, not time: 60 frames of 1/30 second at speed 1.5 make 3.
  ticks.clear();
  EXPECT_NEAR(ticks.getTime(), 3, 1e-9);
}
