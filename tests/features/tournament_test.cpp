// The tournaments' screens against a server in the test's hands.
#include "festival.pb.h"
#include "fight.pb.h"
#include "fixture.h"
#include "lineup/keys.h"
#include "talk.pb.h"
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

TEST_F(TournamentRoom, ARefusedStageLeavesTheBracketAsItWas) {
  gameUI().add(kCCB_FestivalStakePanel);
  answer(stage<StakeQueryResultMessage>(8));
  tap("fourMBn");
  ASSERT_TRUE(sent<StakeQueryRequestMessage>());
  answer(ErrorMessage());
  tap("确定");
  tap("match8_1MBn");
  tap("support1MBn");
  tap("确定");
  const auto bet = sent<StakeRequestMessage>();
  ASSERT_TRUE(bet);
  EXPECT_EQ(bet->type(), 8);
}

TEST_F(TournamentRoom, ARefusedRankingIsEmpty) {
  gameUI().add(kCCB_FERankingListPanel);
  ScoreRankResultMessage points;
  auto& one = *points.add_rankitems();
  one.set_rank(1);
  one.set_playername("鹿野");
  answer(points);
  answer(ErrorMessage());
  tap("确定");
  EXPECT_TRUE(shown("鹿野"));
  tap("dayMBn");
  EXPECT_FALSE(shown("鹿野"));
  tap("weekMBn");
  EXPECT_TRUE(shown("鹿野"));
}

// A bet is looked at again: which report the game asks for when the two contestants have these keys.
struct BetReplay : TournamentRoom {
  template <class Stage, class Report>
  std::string asked(::Key page, const char* match, const std::string& first, const std::string& second) {
    gameUI().add(page);
    auto now = stage<Stage>(2);
    now.mutable_battles(0)->set_hk(first);
    now.mutable_battles(1)->set_iswin(true);
    now.mutable_battles(1)->set_hk(second);
    answer(now);
    tap(match);
    tap("support1MBn");
    const auto report = sent<Report>();
    return report ? report->historykey() : "nothing";
  }
  std::string ofFestival(const std::string& first, const std::string& second) {
    return asked<StakeQueryResultMessage, FightHistoryQueryRequest>(kCCB_FestivalStakePanel, "match8_1MBn", first,
                                                                    second);
  }
  std::string ofSeas(const std::string& first, const std::string& second) {
    return asked<GStakeQueryResultMessage, FightHistoryQueryGFestivalRequest>(kCCB_GFestivalStakePanel, "matchMBn",
                                                                              first, second);
  }
};
TEST_F(BetReplay, OfTheFestivalTakesTheSecondContestantsKey) { EXPECT_EQ(ofFestival("first", "second"), "second"); }
TEST_F(BetReplay, OfTheSeasTakesTheFirstContestantsKey) { EXPECT_EQ(ofSeas("first", "second"), "first"); }
TEST_F(BetReplay, OfTheFestivalTakesTheOnlyKeyThereIs) { EXPECT_EQ(ofFestival("first", ""), "first"); }
TEST_F(BetReplay, OfTheSeasTakesTheOnlyKeyThereIs) {
  EXPECT_EQ(ofSeas("", "second"), "second");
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

TEST_F(TournamentRoom, ThePageOfMatchesFollowsThem) {
  gameUI().add(kCCB_FESaiChangPanel);
  FZhanbaoQueryResultMessage all;
  for (auto* rival : {"阿海", "阿浪"}) {
    auto& match = *all.add_zhanbaos();
    match.set_round(all.zhanbaos_size());
    match.set_playername(rival);
    all.zhanbaos_size() == 1 ? answer(all) : hear(all);
    director.step(0.05);
    EXPECT_TRUE(shown(rival));
  }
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
