// The fair's events count what a player does, and the club has its price.
#include "fixture.h"

#include "account.pb.h"
#include "huodong.pb.h"
#include "mail.pb.h"

namespace {

struct Events : PracticeTest {
  std::unique_ptr<Line> line;
  Events() {
    useWorld();
    line = play();
  }
  RechargeAcitvityQueryResultMessage query() {
    return line->ask<RechargeAcitvityQueryResultMessage>(RechargeAcitvityQueryRequestMessage{});
  }
  int state(const std::string& id) {
    const auto told = query();
    for (auto& row : told.recharges())
      if (row.id() == id) return row.state();
    return -1;
  }
  // What came of it; nothing when the server refuses.
  int take(const std::string& id) {
    RechargeAcitvityDrawRequestMessage request;
    request.set_id(id);
    line->send(request);
    while (auto came = line->next()) {
      if (came->id == messageId<ErrorMessage>()) return 0;
      if (came->id == messageId<RechargeAcitvityDrawResultMessage>())
        return static_cast<RechargeAcitvityDrawResultMessage&>(*came->message).awards_size();
    }
    return -1;
  }
  int diamonds() { return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage{}).rolebaseinfo().diamond(); }
};

TEST_F(Events, APresentIsThereOnceItIsEarnedAndOnlyOnce) {
  EXPECT_EQ(state("2010_10"), 0);
  EXPECT_EQ(take("2010_10"), 0);
  server->command("level 12");
  EXPECT_EQ(state("2010_10"), 1);
  EXPECT_EQ(state("2010_20"), 0);
  EXPECT_EQ(take("2010_10"), 2);
  EXPECT_EQ(take("2010_10"), 0);
  restart();
  line = play();
  EXPECT_EQ(state("2010_10"), 2);
  for (auto wrong : {"2010_11", "2010", "", "2005_1", "2012_1", "9999_1", "2004_1"}) EXPECT_EQ(take(wrong), 0) << wrong;
}

TEST_F(Events, WhatDaysInARowHaveEarnedOutlastsAMissedOne) {
  for (int day = 2; day <= 3; ++day) {
    server->command("day +1");
    query();
  }
  server->command("day +5");
  EXPECT_EQ(state("2007_3"), 1);
  EXPECT_EQ(state("2007_7"), 0);
}

TEST_F(Events, WhatIsEarnedAndForgottenComesByMailOnce) {
  const auto letters = [this] {
    query();
    int count = 0;
    const auto mail = line->ask<MailResultMessage>(MailRequestMessage{});
    for (auto& letter : mail.mailitems())
      if (letter.title() == "忘领的奖励") count += letter.mailaward_size();
    return count;
  };
  server->command("level 60");
  server->command("did 3 strengthened");  // a task of the day
  server->command("day +1");
  const int gifts = letters();
  EXPECT_GT(gifts, 0);
  server->command("day -1");
  server->command("day +1");
  EXPECT_EQ(letters(), gifts);
  server->command("did 10 won arena");  // one of the week
  server->command("day +7");
  EXPECT_GT(letters(), gifts);
}

TEST_F(Events, WhatIsBoughtCostsItsPrice) {
  server->command("grant 10410001 5000");
  const int before = diamonds();
  const auto sold = [this](const std::string& id) {
    const auto told = query();
    for (auto& row : told.recharges())
      if (row.id() == id) return fmt::format("{}/{}", row.done(), row.total());
    return std::string();
  };
  EXPECT_EQ(sold("2009_2"), "0/1");
  EXPECT_EQ(sold("2008_8"), "0/1") << "one pack, and no eight";
  EXPECT_GT(take("2009_1"), 0);
  EXPECT_EQ(sold("2009_1"), "1/1");
  EXPECT_EQ(diamonds(), before - 100);
  EXPECT_EQ(state("2001_1"), 1);  // which counts for another event
  EXPECT_EQ(take("2002_1"), 0);   // no such guest
  EXPECT_EQ(take("2011_10"), 0);
  server->command("level 12");
  EXPECT_EQ(take("2011_10"), 0);
  line->ask<BuyGrowUpFundResultMessage>(BuyGrowUpFundRequestMessage{});
  EXPECT_TRUE(query().isbuygrowupfund());
  EXPECT_EQ(take("2011_10"), 1);
}

TEST_F(Events, AChannelsLargerFundGivesMore) {
  for (int times : {1, 10}) {
    options.prices.growthFund = 1000 * times;
    restart();
    line = play(times == 1 ? "small1" : "large1", times == 1 ? "小基金" : "大基金");
    server->command("level 10");
    server->command("set diamond 10000");
    line->ask<BuyGrowUpFundResultMessage>(BuyGrowUpFundRequestMessage{});
    EXPECT_EQ(diamonds(), 10000 - 1000 * times);
    EXPECT_EQ(take("2011_10"), 1);
    EXPECT_EQ(diamonds(), 10000 - 700 * times);
  }
}

TEST_F(Events, ASearchIsFreeOnceADay) {
  server->command("grant 10410001 5000");
  const int before = diamonds();
  const auto search = [&](int type) {
    WabaoAndFishChoukaRequestMessage request;
    request.set_type(type);
    return line->ask<WabaoAndFishChoukaResultMessage>(request);
  };
  const auto first = search(9);
  EXPECT_EQ(first.awards_size(), 1);
  EXPECT_EQ(first.wabaofreecount(), 0);
  EXPECT_EQ(first.fishfreecount(), 1);
  EXPECT_EQ(diamonds(), before);
  EXPECT_EQ(search(12).awards_size(), 5);  // the free one is for a single cast
  EXPECT_EQ(search(11).fishfreecount(), 0);
  EXPECT_EQ(diamonds(), before - 250);
}

TEST_F(Events, OpenedBoxesBringPresents) {
  server->command("grant 10300051 2");
  const auto boxes = [&] { return line->ask<GoldBoxQueryResultMessage>(GoldBoxQueryRequestMessage{}); };
  EXPECT_EQ(boxes().limit(), 1);
  EXPECT_TRUE(line->ask<ErrorMessage>(GoldBoxChengjiuDrawRequestMessage{}).has_msg());
  EXPECT_EQ(line->ask<GoldBoxOpenResultMessage>(GoldBoxOpenRequestMessage{}).current(), 1);
  EXPECT_EQ(line->ask<GoldBoxChengjiuDrawResultMessage>(GoldBoxChengjiuDrawRequestMessage{}).limit(), 10);
  EXPECT_TRUE(line->ask<ErrorMessage>(GoldBoxChengjiuDrawRequestMessage{}).has_msg());
}

TEST_F(Events, TheClubShowsItsHeroesAndSellsSixThings) {
  const auto club = line->ask<JulebuShowResultMessage>(JulebuShowRequestMessage{});
  EXPECT_TRUE(club.show());
  EXPECT_EQ(club.upcard_size(), 5);
  EXPECT_EQ(club.downcard_size(), 5);
  EXPECT_TRUE(club.remainday() >= 1 && club.remainday() <= 7);
  server->command("grant 10410001 5000");
  const int before = diamonds();
  EXPECT_EQ(line->ask<JulebuChooseResultMessage>(JulebuChooseRequestMessage{}).item_size(), 6);
  EXPECT_LE(diamonds(), before - 400);
}

}  // namespace
