// What ends a script besides its own steps.
#include "pilot.h"

#include <gmock/gmock.h>

#include "director.h"
#include "hang_watch.h"

using namespace testing;

namespace {
// The volatile counter keeps the compiler from dropping the endless loop, and noinline keeps a
// frame of its own on the stack, so that the name can turn up in the watch's output.
[[gnu::noinline]] void sailInCircles() {
  for (volatile int round = 0;;) round = round + 1;
}
}  // namespace

TEST(Pilot, AFailedCallbackEndsTheScriptAtItsLine) {
  Director director({640, 960});
  const auto eachFrame =
      director.pollEachFrame([] { guarded("voyage", [] { throw std::runtime_error("the ship sinks"); }); });
  Pilot pilot("# Away\npass .1\npass .1", "voyage.pilot", [](auto&) { return ""; });
  EXPECT_THAT(pilot.run(), StartsWith("voyage.pilot:2: pass .1: voyage: the ship sinks"));
}

TEST(PilotDeathTest, AnEndlessLoopIsNamed) {
  Director director({640, 960});
  const auto eachFrame = director.pollEachFrame(sailInCircles);
  const auto play = [&] {
    const HangWatch watch([] { return "voyage.pilot:2"; }, 1);
    director.step(0);
  };
  EXPECT_EXIT(play(), ExitedWithCode(1), "voyage.pilot:2: the game stands still in\n(.*\n)*.*sailInCircles");
}
