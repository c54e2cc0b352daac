/*
 * Follows the knockout cups from the player's side: betting on matches, signing up, fighting,
 * claiming prizes and reading the letters that result. Stages advance with the server's clock,
 * which nextStage() moves, so a test asks for a round, lets time pass and asks again to compare.
 * Entries of a round stand in pairs, two neighbours to a match. A replay is fetched by the history
 * key of an entry and must agree with the result told there.
 */
#include "account.pb.h"
#include "festival.pb.h"
#include "fight.pb.h"
#include "fixture.h"
#include "mail.pb.h"

using namespace testing;

namespace {

struct TournamentTest : PracticeTest {
  TournamentTest() {
    useWorld();
    line = play();
    for (auto* one :
         {"level 60", "crew 10000010 10000016 10000003 10000038 10000020 10000050", "train", "grant 10410001 5000"})
      server->command(one);
  }
  // The type is the size of the round: 8 asks for the last eight, 4 for the last four. Sizes that
  // aren't a round, such as 3, are refused.
  StakeQueryResultMessage stage(int type) {
    return line->ask<StakeQueryResultMessage>(of<StakeQueryRequestMessage>(type));
  }
  // Builds a request of whichever kind has a type field, for the home cup and the one over the
  // seas alike.
  template <class M> static M of(int type) {
    M asked;
    asked.set_type(type);
    return asked;
  }
  static StakeRequestMessage on(int type, const std::string& uid) {
    auto bet = of<StakeRequestMessage>(type);
    bet.set_playeruid(uid);
    return bet;
  }
  // An answer carries the sid of the request, which tells it from pages of the same kind that the
  // server pushed. Older messages are dropped on the way, and if the line runs dry the result is
  // an empty list. The list is returned as a copy, so it outlives its message.
  auto matches() {  // as they are now, past all that was pushed before
    line->send(FZhanbaoQueryRequestMessage());
    while (auto came = line->next())
      if (auto* all = dynamic_cast<FZhanbaoQueryResultMessage*>(came->message.get()); all && came->sid == line->sid)
        return all->zhanbaos();
    return FZhanbaoQueryResultMessage().zhanbaos();
  }
  // One second more than three minutes, enough to pass one stage. The ping waits for an answer, so
  // the server has handled a request at the new time before the test goes on.
  void nextStage() {
    server->command("clock +181");
    line->ask<PingResultMessage>(PingMessage{});
  }
  // Asks for an ErrorMessage in place of the usual answer, so a test can check the refusal by its
  // text.
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  std::unique_ptr<Line> line;
};

TEST_F(TournamentTest, BetsAreTakenOnceAndOnlyWhileTheMatchIsOpen) {
  const auto eight = stage(8);
  ASSERT_EQ(eight.battles_size(), 8);
  ASSERT_EQ(eight.zhenrongs_size(), 8);
  // Exactly one of the first pair has won, so that match is over, while places 2 and 3 still wait
  // for theirs.
  EXPECT_NE(eight.battles(0).iswin(), eight.battles(1).iswin());
  EXPECT_FALSE(refused(on(8, eight.battles(0).playeruid())).empty()) << "over";
  EXPECT_FALSE(refused(on(4, "")).empty()) << "nobody knows yet who it will be";
  EXPECT_FALSE(refused(of<StakeQueryRequestMessage>(3)).empty());
  line->ask<StakeResultMessage>(on(8, eight.battles(2).playeruid()));
  EXPECT_FALSE(refused(on(8, eight.battles(3).playeruid())).empty()) << "the same match";
  EXPECT_TRUE(stage(8).battles(2).isstake());
  EXPECT_EQ(stage(8).remindstakecount(), eight.remindstakecount() - 1);

  nextStage();
  const auto after = stage(8), four = stage(4);
  // Match n is fought by places 2n and 2n+1, and its winner takes place n of the next round. Match
  // 3, for instance, is places 6 and 7 of the eight and fills place 3 of the four.
  for (int match = 0; match < 4; ++match) {
    const auto &one = after.battles(2 * match), &other = after.battles(2 * match + 1);
    // Needed before the choice below, which takes the other one as the winner whenever the first
    // has lost.
    ASSERT_NE(one.iswin(), other.iswin());
    EXPECT_EQ(four.battles(match).playeruid(), (one.iswin() ? one : other).playeruid());
    FightHistoryQueryRequest replay;
    // The key is that of the first of the pair, so winpos 1 in the replay has to mean that he won.
    replay.set_historykey(one.hk());
    EXPECT_EQ(line->ask<FightRecordResult>(replay).winpos() == 1, one.iswin())
        << "the fight that is shown is the one that was fought";
  }
}

// Overnight the best captains grow with the player.
TEST_F(TournamentTest, TheNextMorningAReplayStillShowsTheFightThatWasFought) {
  const auto seas = [this] { return line->ask<GStakeQueryResultMessage>(of<GStakeQueryRequestMessage>(32)).battles(); };
  const std::time_t now = line->ask<PingResultMessage>(PingMessage{}).systime();
  const auto* clock = std::localtime(&now);
  // Stops four minutes before midnight. At 10:00:00, 36000 seconds of the day are gone, so the
  // clock moves by 50160 to 23:56:00. nextStage() then brings it to 23:59:01, still the same day,
  // and the 100 seconds further down carry it to 00:00:41 of the next.
  server->command(fmt::format("clock +{}", 86400 - 240 - clock->tm_hour * 3600 - clock->tm_min * 60 - clock->tm_sec));
  seas();
  nextStage();
  const auto fought = seas();
  // Raised after the fights were decided, so captains made anew from the player's strength would
  // no longer be those who fought.
  server->command("set zhanli 60000");
  server->command("clock +100");
  for (int match = 0; match < 16; ++match) {
    FightHistoryQueryRequest replay;
    replay.set_historykey(fought[2 * match].hk());
    EXPECT_EQ(line->ask<FightRecordResult>(replay).winpos() == 1, fought[2 * match].iswin()) << match;
  }
}

TEST_F(TournamentTest, TheFirstChampionLeadsTheRanking) {
  const auto ranking = [this] { return line->ask<GRankResultMessage>(GRankRequestMessage()).rankitems(); };
  EXPECT_EQ(ranking().size(), 32);
  // Five stages lead from 32 to a single winner: 16, 8, 4, 2, 1.
  for (int i = 0; i < 5; ++i) nextStage();
  const auto last = line->ask<GStakeQueryResultMessage>(of<GStakeQueryRequestMessage>(2)).battles();
  // The bool serves as an index: if place 1 won the final it picks entry 1, otherwise entry 0.
  EXPECT_EQ(ranking()[0].playeruid(), last[last[1].iswin()].playeruid());
}

TEST_F(TournamentTest, ALetterTellsHowEachBetEnded) {
  const auto eight = stage(8);
  // Places 2, 5 and 6 belong to matches 1, 2 and 3, so no bet is refused as a second one on the
  // same match.
  for (int place : {2, 5, 6}) line->ask<StakeResultMessage>(on(8, eight.battles(place).playeruid()));
  nextStage();
  const auto after = stage(8);
  const auto letters = line->ask<MailResultMessage>(MailRequestMessage()).mailitems();
  for (int place : {2, 5, 6}) {
    const auto& backed = after.battles(place);
    // Letters are told apart by their text, which begins with the name of the captain that was
    // backed.
    const auto letter =
        std::ranges::find_if(letters, [&](auto& one) { return one.msg().starts_with(backed.playername()); });
    ASSERT_NE(letter, letters.end()) << backed.playername();
    // A won bet must bring exactly one gift and a lost one none, as the bool compares as 1 or 0.
    ASSERT_EQ(letter->mailaward_size(), backed.iswin());
    if (backed.iswin()) EXPECT_EQ(letter->mailaward(0).itemnum(), 3);
  }
}

TEST_F(TournamentTest, WhoSignsUpFightsInTheNextOneAndGetsEachPrizeOnce) {
  stage(8);
  EXPECT_FALSE(line->ask<FestivalQueryResultMessage>(FestivalQueryRequestMessage()).isjoin());
  line->ask<FestivalSignUpResultMessage>(FestivalSignUpRequestMessage());
  EXPECT_TRUE(line->ask<FestivalQueryResultMessage>(FestivalQueryRequestMessage()).isjoin());
  EXPECT_EQ(matches().size(), 0);
  // Eight stages see the running cup out and take the next one far enough for his own fights.
  for (int i = 0; i < 8; ++i) nextStage();
  // Nothing was asked for here: await() takes the page that the server sends by itself, before
  // matches() throws away what is waiting.
  EXPECT_GT(line->await<FZhanbaoQueryResultMessage>().zhanbaos_size(), 0) << "his page follows them";
  const auto fought = matches();
  ASSERT_GT(fought.size(), 0);
  for (auto& match : fought) {
    FZhanbaoDrawRequestMessage claim;
    claim.set_round(match.round());
    if (match.iswin()) EXPECT_GT(line->ask<FZhanbaoDrawResultMessage>(claim).awards_size(), 0);
    // Holds for both outcomes: after a victory this is the second claim, after a defeat the first.
    EXPECT_FALSE(refused(claim).empty());
  }
  for (int i = 0; i < 4; ++i) nextStage();
  EXPECT_EQ(matches().size(), fought.size()) << "once a day; they can be watched until he enters again";
}

// His rivals are his equals: who loses too often meets weaker ones.
TEST_F(TournamentTest, WhoeverGetsAmongTheLastEightIsInvitedOverTheSeas) {
  stage(8);
  line->ask<FestivalSignUpResultMessage>(FestivalSignUpRequestMessage());
  int tries = 0;
  // Winning is left to chance, so a new cup is tried each day until he gets through. He signed up
  // once, before the loop, and the invitation must be absent at the start of each day.
  for (bool there = false; !there && tries < 12; ++tries) {
    EXPECT_FALSE(line->ask<GFestivalQueryResultMessage>(GFestivalQueryRequestMessage()).isjoin());
    server->command("day +1");
    for (int i = 0; i < 4; ++i) nextStage();
    // A victory in round 3 is what puts him among the last eight.
    there = std::ranges::any_of(matches(), [](auto& match) { return match.round() == 3 && match.iswin(); });
  }
  EXPECT_LT(tries, 12);
  EXPECT_TRUE(line->ask<GFestivalQueryResultMessage>(GFestivalQueryRequestMessage()).isjoin());
}

TEST_F(TournamentTest, WhoSignsUpAndLeavesHasFoughtWhenHeComesBack) {
  stage(8);
  line->ask<FestivalSignUpResultMessage>(FestivalSignUpRequestMessage());
  // Ten hours pass in a single step, so the server has to play many stages at once, with nobody
  // asking in between.
  server->command("clock +36000");
  line->ask<PingResultMessage>(PingMessage{});
  EXPECT_GT(matches().size(), 0);
  server->command("day +300");  // nobody waits for as many cups
  EXPECT_GT(stage(8).battles_size(), 0);
}

TEST_F(TournamentTest, EachDayThatHeIsAwayPays) {
  // Adds up the item 10410002 over all letters in the box. Letters stay there, so what a stretch
  // of days paid is the difference between two sums.
  const auto gold = [this] {
    int64_t sum = 0;
    const auto mail = line->ask<MailResultMessage>(MailRequestMessage());
    for (auto& letter : mail.mailitems())
      for (auto& gift : letter.mailaward())
        if (gift.itemid() == 10410002) sum += gift.itemnum();
    return sum;
  };
  server->command("league -40");
  stage(8);
  line->ask<FestivalSignUpResultMessage>(FestivalSignUpRequestMessage());
  server->command("day +1");
  const int64_t before = gold();
  server->command("day +20");
  const int64_t away = gold() - before;
  // Twenty days are passed and more than 18 times 20000, that is 360000, must have come in, which
  // leaves room for a day or two without a win.
  EXPECT_GT(away, 18 * 20000) << "a round that is won brings so much";
  // Going back must neither take letters away nor send new ones.
  server->command("day -20");
  EXPECT_EQ(gold(), before + away);
  // These nineteen days were already paid on the way to day 20, so only a little may be added:
  // with 400000 paid before, less than 80000.
  server->command("day +19");
  EXPECT_LT(gold() - before - away, away / 5) << "days that a clock had shown too early are paid once";
}

}  // namespace
