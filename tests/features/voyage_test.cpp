/*
 * Takes each of five starters along the early stages and holds his defeats, his hours and the time
 * to his first rise against fixed limits.
 */
#include "voyage.h"

namespace {

TEST_P(VoyageTest, TheFirstChaptersAreWon) {
  for (int chapter = 0; chapter < 3; ++chapter) {
    for (int k : kRoad) {
      const int stage = 10700000 + 100 * chapter + k;
      growUpTo(stage);
      // A win breaks out before the step, so lost counts defeats only; after eight of them the
      // road goes on.
      for (int tries = 0; tries < 8; ++tries, ++lost) {
        prepare();
        if (fight(stage)) break;
      }
      openChests(int(world.tables.row("fbInfo", stage).num("mapID")));
    }
  }
  EXPECT_LE(lost, 2) << log;
  growUpTo(10700301);
  EXPECT_LE(hours, 24 * 2) << "the fourth chapter is closed\n" << log;
}

// Some twenty fights fit into ten minutes. What he finds he keeps for it.
TEST_P(VoyageTest, AStarterAffordsHisFirstRiseWithinTenMinutes) {
  CardGradeUpRequestMessage up;
  up.set_carduid(crew()[0].carduid());
  bool risen = false;
  // The rise is asked for after each fight, and a lost stage is tried again.
  for (size_t reached = 0; !risen && reached < kRoad.size() && fights < 20; risen = ask(up)) {
    draw();
    feed();
    lineUp();
    if (fight(10700000 + kRoad[reached])) ++reached;
  }
  EXPECT_TRUE(risen) << log;
}

INSTANTIATE_TEST_SUITE_P(Starters, VoyageTest, testing::Range(1, 6));

}  // namespace
