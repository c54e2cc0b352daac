// The tournaments' screens against a server in the test's hands.
#include "festival.pb.h"
#include "fight.pb.h"
#include "fixture.h"
#include "lineup/keys.h"
#include "tournament/cups.h"
#include "tournament/keys.h"
#include "tower/keys.h"
#include "ui_keys.h"

using namespace testing;

namespace {

struct TournamentRoom : RoomTest {
  TournamentRoom() { connect(); }
  template <class M> static M stage(int count) {
    M now;
    now.set_remindstakecount(5);
    for (int i = 0; i < count; ++i) {
      now.add_battles()->set_playeruid(std::to_string(i + 1));
      now.add_zhenrongs();
    }
    return now;
  }
};

TEST_F(TournamentRoom, ABracketShowsNoMoreThanTheAnswerHolds) {
  gameUI().add(kCCB_FestivalStakePanel);
  hear(stage<StakeQueryResultMessage>(2));  // the final's, overtaken by a tap on the last eight
  EXPECT_TRUE(shown("rival8_2"));
  EXPECT_TRUE(shown("match8_1MBn"));
  EXPECT_FALSE(shown("rival8_3"));
  EXPECT_FALSE(shown("match8_2MBn"));
  hear(stage<StakeQueryResultMessage>(8));
  EXPECT_TRUE(shown("match8_4MBn"));
}

// A bet is looked at again: which report the game asks for when the two contestants have these keys.
struct BetReplay : TournamentRoom {
  std::string asked(const std::string& first, const std::string& second) {
    gameUI().add(kCCB_GFestivalStakePanel);
    auto now = stage<GStakeQueryResultMessage>(2);
    now.mutable_battles(0)->set_hk(first);
    now.mutable_battles(1)->set_iswin(true);
    now.mutable_battles(1)->set_hk(second);
    answer(now);
    tap("matchMBn");
    tap("support1MBn");
    const auto report = sent<FightHistoryQueryGFestivalRequest>();
    return report ? report->historykey() : "nothing";
  }
};
TEST_F(BetReplay, TakesTheSecondContestantsKey) { EXPECT_EQ(asked("first", "second"), "second"); }
TEST_F(BetReplay, TakesTheOnlyKeyThereIs) {
  EXPECT_EQ(asked("first", ""), "first");
  EXPECT_EQ(room<TournamentClr>().watched[kBattle_GFestival_Stake], 32) << "the stage to come back to";
}

TEST_F(TournamentRoom, APrizeCanBeAskedForOnce) {
  gameUI().add(kCCB_FESaiChangPanel);
  FZhanbaoQueryResultMessage all;
  for (int round : {2, 1}) {
    auto& match = *all.add_zhanbaos();
    match.set_round(round);
    match.set_iswin(round == 2);
    match.set_isdrawaward(false);
  }
  answer(all);
  tap("drawMBn");
  ASSERT_TRUE(sent<FZhanbaoDrawRequestMessage>());
  EXPECT_FALSE(shown("drawMBn")) << "before the answer";
  FZhanbaoDrawResultMessage paid;
  paid.add_awards()->set_itemid(10410001);
  answer(paid);
  EXPECT_TRUE(gameUI().get(kCCB_DMGetRewardPanel));
}

// After a replay the page of matches opens before the server has said whether the player takes part.
TEST_F(TournamentRoom, ThePageOfMatchesLearnsLaterWhoTakesPart) {
  gameUI().add(kCCB_GFestivalPanel);
  gameUI().add(kCCB_GFESaiChangPanel);
  tap("applyMBn");
  EXPECT_FALSE(shown("您未被入选异次元!"));
  GFestivalQueryResultMessage state;
  state.set_isjoin(true);
  answer(state);
  answer(GFZhanbaoQueryResultMessage());
  gameUI().remove(kCCB_ShuomingPanel);
  tap("applyMBn");
  EXPECT_TRUE(gameUI().get(kCCB_LineupPanel));
}

}  // namespace
