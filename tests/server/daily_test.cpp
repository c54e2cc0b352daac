// What coming back brings: once each, in its time, and kept.
#include "fixture.h"

#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "item.pb.h"
#include "mail.pb.h"
#include "server/tables.h"
#include "thing_ids.h"

namespace {

struct Daily : PracticeTest {
  Daily() { useWorld(); }
  template <class M> static bool refused(Line& line, const M& asked) { return line.ask<ErrorMessage>(asked).has_msg(); }

  static DailySignInDrawRequestMessage signOn(int day) {
    DailySignInDrawRequestMessage request;
    request.set_day(day);
    return request;
  }
  static OnlineAwardDrawRequestMessage gift(int tier) {
    OnlineAwardDrawRequestMessage request;
    request.set_index(tier);
    return request;
  }
  static SevenDayDrawRequestMessage task(int day, int type, int hero = 0) {
    SevenDayDrawRequestMessage request;
    request.set_day(day);
    request.set_type(type);
    request.set_itemid(hero);
    return request;
  }
  static std::vector<int> tiers(Line& line) {
    std::vector<int> states;
    const auto gifts = line.ask<OnlineAwardQueryResultMessage>(OnlineAwardQueryRequestMessage{});
    for (auto& tier : gifts.list()) states.push_back(tier.state());
    return states;
  }
};

TEST_F(Daily, TheCalendarGivesTodaysPresentOnce) {
  auto line = play();
  const auto today = [&] {
    const auto month = line->ask<DailySignInQueryResultMessage>(DailySignInQueryRequestMessage{});
    std::vector<int> days;
    for (auto& day : month.dailysignin())
      if (day.state() == 1) days.push_back(day.day());
    return days;
  };
  ASSERT_EQ(today().size(), 1u);
  const int day = today()[0];
  EXPECT_TRUE(refused(*line, signOn(day == 1 ? 2 : day - 1)));
  EXPECT_EQ(line->ask<DailySignInDrawResultMessage>(signOn(day)).day(), day);
  EXPECT_TRUE(today().empty());
  EXPECT_TRUE(refused(*line, signOn(day)));
  line.reset();
  restart();
  line = play();
  EXPECT_TRUE(today().empty());
  server->command("day +40");
  EXPECT_EQ(today().size(), 1u);
  server->command("day -40");
  EXPECT_TRUE(today().empty()) << "once is once, also after a look at the next month";
  server->command("day +1");
  EXPECT_EQ(today().size(), 1u);
}

TEST_F(Daily, OnlyTimeInTheGameBringsTheNextGift) {
  auto line = play();
  EXPECT_EQ(tiers(*line), (std::vector{2, 0, 0, 0}));
  EXPECT_TRUE(refused(*line, gift(1)));
  server->command("clock +300");
  EXPECT_EQ(tiers(*line), (std::vector{1, 0, 0, 0}));
  EXPECT_TRUE(refused(*line, gift(2)));
  line->ask<OnlineAwardDrawResultMessage>(gift(1));
  EXPECT_EQ(tiers(*line), (std::vector{3, 2, 0, 0}));
  line.reset();
  restart();
  server->command("clock +900");
  line = play();
  EXPECT_EQ(tiers(*line), (std::vector{3, 2, 0, 0}));
}

TEST_F(Daily, TheSeventhDayGivesOneOfItsHeroes) {
  auto line = play();
  EXPECT_GT(line->ask<SevenDayDrawResultMessage>(task(1, 1)).awards_size(), 0);
  EXPECT_TRUE(refused(*line, task(1, 1)));
  EXPECT_TRUE(refused(*line, task(2, 1)));  // tomorrow's
  for (int day = 2; day <= 7; ++day) {
    server->command("day +1");
    line->ask<SevenDayQueryResultMessage>(SevenDayQueryRequestMessage{});
  }
  EXPECT_TRUE(refused(*line, task(7, 1)));
  EXPECT_TRUE(refused(*line, task(7, 1, 10000010)));
  practice::Tables tables{practiceTables()};
  const auto offer = tables.row("sevenDayConfig", 7).rows("tasks")[0].rows("awards");
  const int hero = int(offer[1].num("itemID"));
  const auto got = line->ask<SevenDayDrawResultMessage>(task(7, 1, hero));
  ASSERT_EQ(got.awards_size(), 1);
  EXPECT_EQ(got.awards(0).itemid(), hero);
  EXPECT_TRUE(refused(*line, task(7, 1, hero)));
}

TEST_F(Daily, WhatTheFirstDaysBroughtCanBeTakenLater) {
  auto line = play();
  server->command("did 4 won stage");
  server->command("day +1");
  EXPECT_TRUE(refused(*line, task(1, 4))) << "four of five";
  server->command("did 8 won stage");
  server->command("day +1");
  EXPECT_GT(line->ask<SevenDayDrawResultMessage>(task(2, 4)).awards_size(), 0);
  EXPECT_TRUE(refused(*line, task(2, 4)));
}

TEST_F(Daily, WhatTheFirstDaysLeftBehindCanBeSeenInItsLetters) {
  auto line = play();
  for (int day = 1; day <= 7; ++day) {
    for (auto* deed : {"won stage", "strengthened", "fed hero", "won arena", "drew"})
      server->command(fmt::format("did 100 {}", deed));
    server->command("day +1");
  }
  server->command("charge 2 100");
  server->command("day +3");
  int heroes = 0;
  const auto mail = line->ask<MailResultMessage>(MailRequestMessage{});
  for (auto& letter : mail.mailitems()) {
    int things = 0, itsHeroes = 0;
    for (auto& gift : letter.mailaward()) {
      things += kindOf(gift.itemid()) != thing::money;
      itsHeroes += kindOf(gift.itemid()) == thing::hero;
    }
    EXPECT_LE(things, 4) << letter.title();
    EXPECT_LE(itsHeroes, 1) << letter.title();
    heroes += itsHeroes;
  }
  EXPECT_EQ(heroes, 3);
}

TEST_F(Daily, LuckyBagsTakePointsThatSpendingBrings) {
  auto line = play();
  BuyAndUseSpringFestivalItemRequestMessage small;
  small.set_type(3);
  EXPECT_TRUE(refused(*line, small));
  GoldBoxBuyRequestMessage box;
  box.set_type(1);
  line->ask<GoldBoxBuyResultMessage>(box);  // a hundred diamonds
  EXPECT_TRUE(line->ask<BuyAndUseSpringFestivalItemResultMessage>(small).has_award());
  const auto festival = line->ask<SpringActivityQueryResultMessage>(SpringActivityQueryRequestMessage{});
  EXPECT_EQ(festival.currentscore(), 2);
  EXPECT_EQ(festival.remindsmallcount(), 9);
}

}  // namespace
