// The fair: which events run, what they say about their time, what may be taken.
#include "fixture.h"

#include "clock.h"
#include "common.h"
#include "draws/keys.h"
#include "events/EventsClr.h"
#include "events/keys.h"
#include "gear/PeopleInfoPanel.h"
#include "huodong.pb.h"
#include "shop/keys.h"
#include "zhenrong.pb.h"

namespace {

struct FairTest : RoomTest {
  std::shared_ptr<TestClock> wall = std::make_shared<TestClock>();
  FairTest() {
    setWallClock(wall);
    connect();
  }
  ~FairTest() override { setWallClock(nullptr); }

  // An event with four tasks.
  static std::string event(int id, int pos, const std::string& section = R"("section":1)") {
    return fmt::format(
        R"("{0}":{{"id":{0},"name":"E{0}","resourceID":"event_dig","pos":{1},"content":"","child":{{"1":{{{2},
    "starTime":"","endTime":"",
      "items":[{{"limit":1,"desc":"T1","args":10,"awards":[]}},{{"limit":2,"desc":"T2","args":20,"awards":[]}},
               {{"limit":3,"desc":"T3","args":30,"awards":[]}},{{"limit":4,"desc":"T4","args":40,"awards":[]}}]}}}}}})",
        id, pos, section);
  }
  static RechargeAcitvityQueryResultMessage told(const std::string& open,
                                                 std::initializer_list<std::pair<const char*, int>> states) {
    RechargeAcitvityQueryResultMessage told;
    told.set_open(open);
    for (auto [id, state] : states) {
      auto& row = *told.add_recharges();
      row.set_id(id);
      row.set_state(state);
      row.set_done(5);
      row.set_total(50);
    }
    return told;
  }
  static std::string limits(const FairEvent& event) {
    std::string all;
    for (auto& task : event.tasks) all += std::to_string(task.limit);
    return all;
  }
};

TEST_F(FairTest, AnEventTellsItsTimeByTheFirstRuleThatHolds) {
  // From the 10th, 8 o'clock, to the 20th, 18 o'clock.
  const struct {
    const char *now, *text;
  } cases[] = {{"2024/05/08/23/59/59", ""},
               {"2024/05/09/00/00/00", "明天08时开启"},
               {"2024/05/10/00/00/00", "今天08时开启"},
               {"2024/05/10/07/59/59", "今天08时开启"},
               {"2024/05/10/08/00/01", "10天后截止"},
               {"2024/05/19/23/59/59", "1天后截止"},
               {"2024/05/20/00/00/00", "今天18时截止"},
               {"2024/05/20/17/59/59", "今天18时截止"},
               {"2024/05/20/18/00/00", "该活动已结束"},
               {"2024/05/22/01/01/00", "该活动已结束"},
               {"2024/05/22/01/01/01", ""}};
  for (auto& each : cases)
    EXPECT_EQ(eventTime(getTimeByString(each.now), "2024/05/10:08:00:00", "2024/05/20:18:00:00").text, each.text)
        << each.now;
  // An end past midnight counts for the date it is written with.
  EXPECT_EQ(eventTime(getTimeByString("2024/05/21/00/30/00"), "2024/05/10/08/00/00", "2024/05/20/24/60/60").text,
            "今天24时截止");
}

TEST_F(FairTest, AnEventOfTheFirstDaysIsShownHalfADayLonger) {
  const int64_t opened = getTimeByString("2024/05/10/10/00/00");
  EXPECT_EQ(openingTime(opened, opened, 1).text, "2024年05月10日12时截止");
  EXPECT_EQ(openingTime(opened + 1, opened, 1).text, "活动已结束");
  EXPECT_EQ(openingTime(opened + 43200, opened, 1).text, "活动已结束");
  EXPECT_EQ(openingTime(opened + 43201, opened, 1).text, "");
  EXPECT_EQ(openingTime(opened, opened, 3).text, "2024年05月12日12时截止");
}

TEST_F(FairTest, WhatTheServerSaysPicksTheEventsAndOrdersTheirTasks) {
  table("rechargeActivityConfig",
        "{" + event(2000, 2) + "," + event(2001, 1) + "," + event(2010, 3, R"("section":7)") + "}");
  Fair events;
  events.set(told("2000:1.1:1.7:1_2001:::1_2010:::1_2014:2000:2001:1_2002",
                  {{"2000_1", 2}, {"2000_2", 0}, {"2000_3", 1}, {"2000_4", 0}, {"2001_1", 2}}));
  ASSERT_EQ(events.all().size(), 2u);  // one has no such section, the others no row in the table
  const FairEvent &first = events.all()[0], &second = events.all()[1];
  EXPECT_EQ(first.id, 2001);
  EXPECT_EQ(first.start + first.end, "");
  EXPECT_EQ(limits(first), "2341");  // what the server doesn't list isn't reached yet
  EXPECT_EQ(first.tasks[0].total, 20);
  EXPECT_FALSE(first.news);
  EXPECT_EQ(second.start + "-" + second.end, "1.1-1.7");
  EXPECT_EQ(limits(second), "3241");
  EXPECT_TRUE(second.news);
  EXPECT_EQ(second.next, 2);

  events.claims(2000, "2000_3");
  EXPECT_EQ(events.claimed(), 2000);
  EXPECT_EQ(limits(second), "2413");
  EXPECT_FALSE(second.news);
  events.claimed();  // an answer to nothing
  EXPECT_EQ(limits(second), "2413");
}

TEST_F(FairTest, AClaimIsAnsweredWithItsPresents) {
  hear(told("2010:::1_", {{"2010_10", 1}, {"2010_20", 1}}));
  director.step(0.1);
  ASSERT_TRUE(shown("领取"));
  tap("领取");
  director.step(0.2);
  const auto claim = sent<RechargeAcitvityDrawRequestMessage>();
  ASSERT_TRUE(claim);
  RechargeAcitvityDrawResultMessage got;
  got.add_awards()->set_itemid(10300001);
  answer(got);
  EXPECT_TRUE(gameUI().get(kCCB_SevenDayAwardPanel));
  EXPECT_EQ(room<EventsClr>().events().find(2010)->tasks.back().key, claim->id());

  gameUI().removeNow(kCCB_SevenDayAwardPanel);
  for (int i = 0; i < 9; ++i) got.add_awards()->set_itemid(10300001);
  hear(got);
  EXPECT_TRUE(gameUI().get(kCCB_DrawCardAwardPanel));  // ten are revealed one by one
  EXPECT_FALSE(gameUI().get(kCCB_SevenDayAwardPanel));
}

TEST_F(FairTest, WhoHasNoFundReadsThatItMustBeBought) {
  auto fair = told("2011:::1_", {{"2011_10", 0}});
  for (bool bought : {false, true}) {
    fair.set_isbuygrowupfund(bought);
    hear(fair);
    director.step(0.1);
    EXPECT_EQ(shown("未购买") != nullptr, !bought);
    EXPECT_EQ(shown("未达成") != nullptr, bought);
  }
}

TEST_F(FairTest, OnceTheTreasureIsFoundNobodyDigs) {
  WabaoAndFishChoukaResultMessage drawn;
  drawn.set_type(9);
  drawn.set_wabaofreecount(2);
  drawn.add_awards()->set_itemid(10300001);
  hear(drawn);
  EXPECT_EQ(text("xblhavecountBTF"), "免费:2次");
  tap("againMBn");
  EXPECT_EQ(sent<WabaoAndFishChoukaRequestMessage>()->type(), 9);
  drawn.set_ishavemain(true);
  answer(drawn);
  tap("againMBn");
  EXPECT_TRUE(shown("恭喜成功获得宝物，活动结束，下次活动再见！"));
  EXPECT_FALSE(client.waiting());
}

TEST_F(FairTest, ASecondResultTakesThePlaceOfARevealThatStillRuns) {
  const auto draw = [&](int count) {
    JulebuChooseResultMessage six;
    for (int i = 0; i < count; ++i) six.add_item()->set_itemid(10300001);
    hear(six);
  };
  const auto pass = [&](double seconds) {
    for (int i = 0; i < int(seconds * 30); ++i) director.step(1. / 30);
  };
  draw(6);
  pass(2);
  draw(3);
  EXPECT_FALSE(shown("num1Nod"));
  pass(5);
  EXPECT_TRUE(shown("tenMeu"));
  EXPECT_TRUE(shown("num3Nod"));
  EXPECT_FALSE(shown("num4Nod"));
}

TEST_F(FairTest, TheClubDrawsForExactlyItsPrice) {
  const int price = config().choukaLimitConfig().num("julebuDiamondNeed");
  role.set_vip(9);
  role.set_diamond(price - 1);
  dataCenter().setRoleBaseInfo(role);
  CardBag own;
  own.push_back(std::make_shared<OneCardItem>());
  own.front()->set_cardid(10000010);
  own.front()->set_cardlevel(40);
  dataCenter().setCardBagData(own);
  gameUI().add(kCCB_HeroClubItem);
  EXPECT_FALSE(shown("deadLineBTF"));  // nobody has said anything yet
  JulebuShowResultMessage club;
  club.set_show(true);
  club.set_remainday(3);
  for (int id : {10000030, 10000010, 10000020}) club.add_upcard(id);
  club.add_downcard(10500010);
  answer(club);
  EXPECT_EQ(text("deadLineBTF"), "该活动将在3天后结束!");
  EXPECT_EQ(text("mainNameBTF"), config().cardinfo()[10000020].text("cardName"));
  EXPECT_EQ(text("name1BTF"), config().cardinfo()[10000010].text("cardName"));
  EXPECT_EQ(text("zuanshiTTF"), std::to_string(price - 1));
  tap("player1MBn");  // the player has raised this hero
  EXPECT_FALSE(shown("40")) << "the club shows him as he will come";
  gameUI().removeNow(PeopleInfoPanel::key);
  tap("drawMBn");
  EXPECT_FALSE(client.waiting());
  EXPECT_TRUE(gameUI().get(kCCB_DialogPanel));  // the way to more diamonds
  gameUI().removeNow(kCCB_DialogPanel);
  role.set_diamond(price);
  dataCenter().setRoleBaseInfo(role);
  tap("drawMBn");
  EXPECT_TRUE(sent<JulebuChooseRequestMessage>());
}

}  // namespace
