/*
 * Plays stage fights over a client connection and checks what the server keeps of each: victory,
 * stars, stamina, and a hidden enemy. Each fight takes two requests, begin() to start it and
 * finish() to settle it, and the tests put clock changes, sweeps or lost connections between the
 * two. Server commands set up what would take a player long to reach.
 */
#include "fb.pb.h"
#include "fight.pb.h"
#include "fixture.h"

namespace {

struct StagesTest : PracticeTest {
  StagesTest() {
    useWorld();
    line = play();
    for (auto* one : {"level 30", "crew 10000010 10000016 10000003 10000038 10000020 10000050", "train", "set tili 200",
                      "reach 10700008"})
      server->command(one);
  }
  void begin(int stage) {
    FBStartFightRequestMessage start;
    start.set_fbid(stage);
    line->ask<FightRecordResult>(start);
  }
  FBOverResultMessage finish(int stage) {
    FBOverRequestMessage over;
    over.set_fbid(stage);
    return line->ask<FBOverResultMessage>(over);
  }
  std::unique_ptr<Line> line;
};

TEST_F(StagesTest, AHiddenEnemyWhoseTimeEndsDuringTheFightCounts) {
  server->command("meet hidden");
  begin(10700006);
  const int hidden = finish(10700006).ycfbitem().fbid();
  ASSERT_GT(hidden, 0);
  // The fight begins 1790 seconds on and is settled at 1850, so an enemy whose time ends in
  // between is met alive and settled too late.
  server->command("clock +1790");
  begin(hidden);
  server->command("clock +60");
  const auto end = finish(hidden);
  EXPECT_TRUE(end.success());
  EXPECT_GT(end.awardexp() + end.awardcoin(), 0);
  const auto maps = line->ask<FBQueryAllMapResultMessage>(FBQueryAllMapRequestMessage());
  for (auto& map : maps.mapinfo())
    for (auto& stage : map.fbitem()) EXPECT_NE(stage.fbid(), hidden) << "gone with its victory";
}

TEST_F(StagesTest, ASweepUsesUpTheEntryOfAFightThatWaits) {
  server->command("grant 10300001 9");
  const auto maps = line->ask<FBQueryAllMapResultMessage>(FBQueryAllMapRequestMessage());
  FBSweepRequestMessage sweep;
  // There is no break, so the last stage that fits is swept, for the whole of its done() count.
  for (auto& stage : maps.mapinfo(0).fbitem())
    if (stage.star() == 3 && stage.done()) {
      sweep.set_fbid(stage.fbid());
      sweep.set_sweepcount(stage.done());
    }
  ASSERT_TRUE(sweep.fbid());
  begin(sweep.fbid());
  line->ask<FBSweepResultMessage>(sweep);
  EXPECT_FALSE(finish(sweep.fbid()).success());
}

TEST_F(StagesTest, AFightThatWasTornOffCostsNothing) {
  const auto stamina = [this] {
    line = play();  // past what was pushed
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().tili();
  };
  const auto before = stamina();
  // The order matters: the first fight is cut off by the new line in stamina() and must leave the
  // sum as it was, then the second is quit by request and must cost something.
  for (const bool leaves : {false, true}) {
    begin(10700006);
    if (leaves) line->ask<FBQuitHalfWayResultMessage>(FBQuitHalfWayRequestMessage());
    EXPECT_EQ(stamina() == before, !leaves);
  }
  EXPECT_FALSE(finish(10700006).success());
}

TEST_F(StagesTest, AWorseVictoryTakesNoStarsAway) {
  for (auto* one : {"level 36", "crew 10000002 10000010 10000016 10000003 10000038 10000020", "reach 10700406"})
    server->command(one);
  const auto stars = [this] {
    // Set again before each fight, so both start from the same chance.
    server->command("chance 7");
    begin(10700406);
    return finish(10700406).fbitem().star();
  };
  EXPECT_LT(stars(), 3) << "the beginner falls";
  server->command("reach 10700407");  // with three stars
  EXPECT_EQ(stars(), 3);
}

}  // namespace
