// What exploring costs and gives, and what is left of it the next day.
#include "fixture.h"

#include "account.pb.h"
#include "explore.pb.h"
#include "ghfb.pb.h"
#include "mail.pb.h"

namespace {

struct Exploring : PracticeTest {
  std::unique_ptr<Line> line;
  Exploring() {
    useWorld();
    line = play();
    for (auto* given : {"level 60", "set tili 100", "set diamond 500"}) server->command(given);
  }
  static ExploreStartFightRequestMessage fight(int system, int stage) {
    ExploreStartFightRequestMessage fight;
    fight.set_systemid(system);
    fight.set_fbid(stage);
    return fight;
  }
  std::string refused(const Message& asked) {
    line->send(asked);
    return line->await<ErrorMessage>().msg();
  }
  RoleBaseInfo role() { return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo(); }
  int left(int system) {
    ExploreMapQueryRequestMessage map;
    map.set_systemid(system);
    return line->ask<ExploreMapQueryResultMessage>(map).remaincount();
  }
};

TEST_F(Exploring, ThreeFightsADayWithARestAfterEach) {
  EXPECT_EQ(refused(fight(1001, 10710201)), "地图上没有这个地方");
  EXPECT_EQ(refused(fight(1005, 10719001)), "没有这张探险地图");
  EXPECT_EQ(line->ask<ExploreStartFightResultMessage>(fight(1001, 10710101)).fbid(), 10710101);
  EXPECT_EQ(role().tili(), 92);
  EXPECT_EQ(refused(fight(1001, 10710101)), "冷却中........");
  EXPECT_EQ(line->ask<ExploreStartFightResultMessage>(fight(1002, 10710201)).systemid(), 1002);
  for (int n = 0; n < 2; ++n) {
    server->command("clock +301");
    line->ask<ExploreStartFightResultMessage>(fight(1001, 10710101));
  }
  server->command("clock +301");
  EXPECT_EQ(refused(fight(1001, 10710101)), "当前地图次数已用完!");
  EXPECT_EQ(left(1002), 2);
  server->command("day +1");
  EXPECT_EQ(left(1001), 3);
}

// Others are no stronger than they are: who fights as well stands among them.
TEST_F(Exploring, AStagesRecordsCanBeReached) {
  for (auto* given : {"crew 10000010 10000016 10000003 10000038 10000020 10000050", "train"}) server->command(given);
  ASSERT_TRUE(line->ask<ExploreStartFightResultMessage>(fight(1001, 10710102)).success());
  GHFbRankQueryRequestMessage asked;
  asked.set_mapid(1001);
  asked.set_fbid(10710102);
  const auto records = line->ask<GHFbRankQueryResultMessage>(asked).randitems();
  ASSERT_EQ(records.size(), 11);
  const auto mine = std::ranges::find(records, role().playeruid(), [](auto& one) { return one.playeruid(); });
  ASSERT_NE(mine, records.end());
  EXPECT_GT(3 * mine->hurt(), records[0].hurt());
}

TEST_F(Exploring, WhereTheEnemiesChangeByTheDayOthersHaveRecordsToo) {
  GHFbRankQueryRequestMessage asked;
  asked.set_mapid(1003);
  for (int stage = 10710301; stage <= 10710304; ++stage) {
    asked.set_fbid(stage);
    EXPECT_GE(line->ask<GHFbRankQueryResultMessage>(asked).randitems_size(), 10) << stage;
  }
}

TEST_F(Exploring, TheBossRanksTodayAndPaysInTheMorning) {
  for (auto* given : {"crew 10000010 10000016 10000003 10000038 10000020 10000050", "train"}) server->command(given);
  const auto first = line->ask<WorldBossFightResultMessage>(WorldBossFightRequestMessage());
  EXPECT_GT(first.currhurt(), 0);
  EXPECT_EQ(first.lastindex(), -1);
  EXPECT_GE(first.currindex(), 0);
  line->ask<WorldBossFightResultMessage>(WorldBossFightRequestMessage());
  EXPECT_EQ(refused(WorldBossFightRequestMessage()), "今日挑战次数已用完");
  EXPECT_EQ(line->ask<BuyBossRemainCountResultMessage>(BuyBossRemainCountRequestMessage()).remaincount(), 1);
  EXPECT_EQ(refused(BuyBossRemainCountRequestMessage()), "今日已经没有购买次数,明天再来吧!");
  EXPECT_EQ(role().diamond(), 450);

  const auto ranking = line->ask<BossRankResultMessage>(BossRankRequestMessage());
  EXPECT_GE(ranking.currindex(), 0);
  EXPECT_GE(ranking.currhurt(), first.currhurt());
  EXPECT_EQ(ranking.zhenrongs_size(), 3);
  const int before = line->ask<MailResultMessage>(MailRequestMessage()).mailitems_size();
  server->command("set zhanli 60000");  // the other captains grow with him overnight
  server->command("day +3");
  const auto tomorrow = line->ask<WorldBossQueryResultMessage>(WorldBossQueryRequestMessage());
  EXPECT_EQ(tomorrow.currindex(), -1);
  EXPECT_EQ(tomorrow.remaincount(), 3) << "the day's two, and the one that he has paid for";
  const auto letters = [&] { return line->ask<MailResultMessage>(MailRequestMessage()).mailitems_size(); };
  const int withPrize = letters();
  EXPECT_GT(withPrize, before) << "the place's prize";
  const auto title = fmt::format("世界首领第{}名奖励", ranking.currindex() + 1);
  const auto mail = line->ask<MailResultMessage>(MailRequestMessage());
  EXPECT_TRUE(std::ranges::count(mail.mailitems(), title, &MailItem::title)) << "of the day on which he fought";
  server->command("day +1");
  EXPECT_EQ(letters(), withPrize) << "once";
}

}  // namespace
