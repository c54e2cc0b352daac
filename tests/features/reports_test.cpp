// Stored fights that are asked for and don't come.
#include "battle_clr.h"
#include "fixture.h"
#include "talk.pb.h"

namespace {

TEST_F(RoomTest, AReportThatNeverComesLeavesTheNextFightALiveOne) {
  connect();
  const auto ask = [] {
    dataCenter().setIsReplay(true);
    dataCenter().setIsPvpZhanbao(true);
    room<BattleClr>().showReport(kBattle_Pvp, "1");
  };
  const auto marked = [] { return dataCenter().isReplay() || dataCenter().isPvpZhanbao(); };
  ask();
  const int sid = int(next().sid);
  hear(ErrorMessage());   // about something else
  EXPECT_TRUE(marked());
  peer.tell(ErrorMessage(), sid);
  EXPECT_TRUE(until([&] { return !marked(); }));
  ask();
  pass(12);               // nobody answers
  EXPECT_FALSE(marked());
}

}  // namespace
