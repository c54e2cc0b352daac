#include "account.pb.h"
#include "arena.pb.h"
#include "fight.pb.h"
#include "fixture.h"
#include "mail.pb.h"
#include "protect.pb.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

struct RivalsTest : PracticeTest {
  RivalsTest() {
    useWorld();
    line = play();
    for (auto* one : {"level 60", "crew 10000010 10000016 10000003 10000038 10000020 10000050", "train"})
      server->command(one);
  }
  ArenaQueryResultMessage arena() { return line->ask<ArenaQueryResultMessage>(ArenaQueryRequestMessage()); }
  ArenaStartFightRequestMessage against(const std::string& uid) {
    ArenaStartFightRequestMessage fight;
    fight.set_playeruid(uid);
    return fight;
  }
  ProtectQueryResultMessage siege() { return line->ask<ProtectQueryResultMessage>(ProtectQueryRequestMessage()); }
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  std::unique_ptr<Line> line;
};

TEST_F(RivalsTest, TheWinnerTakesThePlaceAndHisReportIsKept) {
  const auto before = arena();
  ASSERT_EQ(before.playersimpleinfo_size(), 3);
  EXPECT_FALSE(refused(against("2000001")).empty()) << "not offered";
  const auto& rival = before.playersimpleinfo(2);
  const auto won = line->ask<ArenaFightOverResultMessage>(against(rival.playeruid()));
  EXPECT_TRUE(won.success());
  EXPECT_EQ(won.currank(), rival.rank());
  EXPECT_EQ(won.historyhighrank(), rival.rank());
  EXPECT_GT(won.historyaward(), 0);

  const auto after = arena();
  EXPECT_EQ(after.playersimpleinfoofself().rank(), rival.rank());
  EXPECT_EQ(after.challengeremain(), before.challengeremain() - 1);
  EXPECT_GT(after.cdtime(), 0);
  EXPECT_FALSE(refused(against(after.playersimpleinfo(0).playeruid())).empty()) << "before the rest is over";
  PlayerSimpleInfoQueryRequestMessage who;
  who.set_playeruid(rival.playeruid());
  EXPECT_EQ(line->ask<PlayerSimpleInfoQueryResultMessage>(who).playersimpleinfo().rank(), won.lastrank());

  const auto reports = line->ask<ArenaHistoryResultMessage>(ArenaHistoryRequestMessage());
  ASSERT_EQ(reports.history_size(), 1);
  FightHistoryQueryRequest replay;
  replay.set_historykey(reports.history(0).historykey());
  EXPECT_EQ(line->ask<FightRecordResult>(replay).winpos(), 1);
}

// Many come each night. The player's own challenges stay in the paper, and every report has its own age.
TEST_F(RivalsTest, ThePaperHasBothKindsOfFights) {
  for (int fight = 0; fight < 3; ++fight) {
    line->ask<ArenaFightOverResultMessage>(against(arena().playersimpleinfo(0).playeruid()));
    server->command("clock +601");
  }
  for (int night = 0; night < 3; ++night) {
    server->command("day +1");
    arena();
  }
  const auto paper = line->ask<ArenaHistoryResultMessage>(ArenaHistoryRequestMessage()).history();
  std::set<int64_t> ages;
  std::set<std::string> records;
  int own = 0;
  for (auto& report : paper) {
    ages.insert(report.timestamp());
    records.insert(report.historykey());
    own += !report.state();
  }
  EXPECT_EQ(own, 3);
  EXPECT_EQ(paper.size(), 8);
  EXPECT_EQ(ages.size(), 8u);
  EXPECT_EQ(records.size(), 8u);
}

TEST_F(RivalsTest, EveryNightIsPaidByThePlaceThatHeHeld) {
  line->ask<ArenaFightOverResultMessage>(against(arena().playersimpleinfo(0).playeruid()));
  for (int nights : {1, 3}) {
    const int rank = arena().playersimpleinfoofself().rank();
    server->command(fmt::format("day +{}", nights));
    const auto letter = line->ask<MailResultMessage>(MailRequestMessage()).mailitems(0);
    EXPECT_EQ(letter.title(), fmt::format("竞技场第{}名奖励", rank));
    EXPECT_EQ(letter.mailaward(0).itemnum(), nights * std::max(20, 400 - 2 * rank));
  }
}

TEST_F(RivalsTest, OthersComeWheneverTheyAreAskedFor) {
  const auto rivals = [&] {
    std::string all;
    const auto now = arena();
    for (auto& one : now.playersimpleinfo()) all += one.playeruid() + " ";
    return all;
  };
  std::string last = rivals();
  EXPECT_EQ(rivals(), last) << "a page that opens asks twice";
  int changed = 0;
  for (int i = 0; i < 10; ++i) {
    server->command("clock +2");
    changed += rivals() != std::exchange(last, rivals());
  }
  EXPECT_GE(changed, 8) << "chance may bring the same";
  const auto chosen = against(arena().playersimpleinfo(0).playeruid());
  server->command("day +1");
  arena();
  line->ask<ArenaFightOverResultMessage>(chosen);  // the line-up was open meanwhile
  EXPECT_THAT(refused(chosen), HasSubstr("不在挑战名单里"));

  for (server->command("set vip 2"); arena().challengeremain();) {
    server->command("clock +601");
    line->ask<ArenaFightOverResultMessage>(against(arena().playersimpleinfo(0).playeruid()));
  }
  const auto diamonds = [this] {
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().diamond();
  };
  const auto before = diamonds();
  EXPECT_EQ(line->ask<ArenaBuyChallengeResultMessage>(ArenaBuyChallengeRequestMessage()).challengeremain(), 1);
  EXPECT_EQ(diamonds(), before - 20);
}

TEST_F(RivalsTest, WoundsLastAndEachChestIsOpenedOnce) {
  ASSERT_EQ(siege().curgate(), 1);
  ProtectStartFightRequestMessage fight;
  fight.set_gate(2);
  EXPECT_FALSE(refused(fight).empty()) << "one after the other";
  EXPECT_FALSE(refused(ProtectDrawAwardRequestMessage()).empty());
  fight.set_gate(1);
  EXPECT_EQ(line->ask<FightRecordResult>(fight).winpos(), 1);
  const auto won = siege();
  EXPECT_EQ(won.gatestate(), 1);
  EXPECT_EQ(won.selfcardrecord_size(), 6);
  EXPECT_FALSE(refused(fight).empty()) << "its chest waits";
  EXPECT_GT(line->ask<ProtectDrawAwardResultMessage>(ProtectDrawAwardRequestMessage()).protectcoin(), 0);
  EXPECT_FALSE(refused(ProtectDrawAwardRequestMessage()).empty());
  EXPECT_EQ(siege().curgate(), 2);

  EXPECT_FALSE(refused(ProtectSweepRequestMessage()).empty()) << "never cleared";
  fight.set_gate(2);
  line->ask<FightRecordResult>(fight);
  const auto coins = [this] {
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().protectcoin();
  };
  const auto before = coins();
  line->ask<ProtectResetResultMessage>(ProtectResetRequestMessage());
  EXPECT_GT(coins(), before) << "the chest that waited";
  const auto anew = siege();
  EXPECT_EQ(anew.curgate(), 1);
  EXPECT_EQ(anew.selfcardrecord_size(), 0);
  EXPECT_FALSE(refused(ProtectResetRequestMessage()).empty());
}

TEST_F(RivalsTest, AnotherCaptainsHeroesShowWhatTheyFightWith) {
  const auto rival = arena().playersimpleinfo(0);
  int power = 0;
  for (auto& shown : rival.items()) {
    CheckPlayerCardWithEquipRequestMessage look;
    look.set_playeruid(rival.playeruid());
    look.set_cardid(shown.cardid());
    const auto hero = line->ask<CheckPlayerCardWithEquipResultMessage>(look);
    EXPECT_EQ(hero.equips_size(), 4);
    EXPECT_GT(hero.card().fightdatainfo().hplimit(), hero.card().cleanhp()) << "his gear counts";
    power += hero.card().zhandouli();
  }
  EXPECT_EQ(power, rival.zhanli());
}

}  // namespace
