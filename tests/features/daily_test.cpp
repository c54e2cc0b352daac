// Presents day by day: what a day's page offers, and that nothing given is passed over.
#include "events/seven_days.h"

#include "draws/presents.h"
#include "events/keys.h"
#include "fixture.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "item.pb.h"

namespace {

struct DailyTest : RoomTest {
  DailyTest() { connect(); }
  ~DailyTest() override { gameUI().clear(true); }
  void pass(double seconds) {
    for (int i = 0; i < int(seconds * 30); ++i) director.step(1. / 30);
  }
};

SevenDayQueryResultMessage week(int today, std::vector<std::array<int, 5>> tasks) {  // day, type, state, done, total
  SevenDayQueryResultMessage days;
  days.set_index(today);
  for (auto [day, type, state, done, total] : tasks) {
    auto& one = *days.add_days();
    one.set_day(day);
    auto& task = *one.add_tasks();
    task.set_type(type);
    task.set_state(state);
    task.set_done(done);
    task.set_total(total);
  }
  return days;
}

TEST_F(DailyTest, ADayOffersWhatCanStillBeHad) {
  using Offer = SevenDayTask::Offer;
  struct Case {
    SevenDayQueryResultMessage days;
    int day;
    std::vector<std::pair<int, Offer>> offers;  // types, in their order
    std::string first;                          // text
  };
  const Case cases[] = {
      {week(2, {{2, 1, 2, 2, 2}, {2, 3, 0, 1, 5}, {2, 4, 1, 8, 8}, {2, 2, 0, 65, 300}}),
       2,
       {{4, Offer::take}, {3, Offer::later}, {2, Offer::recharge}, {1, Offer::taken}},
       "打赢8个关卡(仅限当日领取)"},
      {week(4, {{2, 1, 0, 1, 2}, {2, 2, 0, 65, 300}}), 2, {{1, Offer::missed}, {2, Offer::recharge}}, "上船满2天(1/2)"},
      {week(3, {{7, 1, 0, 3, 7}}), 7, {{1, Offer::later}}, "上船满7天，带走一位英雄"},
      {week(9, {{7, 1, 1, 7, 7}}), 7, {{1, Offer::take}}, "上船满7天，带走一位英雄"},
      {week(2, {}), 2, {{1, Offer::later}, {3, Offer::later}, {4, Offer::later}, {2, Offer::recharge}}, "上船满2天"},
  };
  for (auto& one : cases) {
    const auto tasks = sevenDayTasks(one.days, one.day);
    std::vector<std::pair<int, Offer>> offers;
    for (auto& task : tasks) offers.emplace_back(task.type, task.offer);
    EXPECT_EQ(offers, one.offers) << one.first;
    EXPECT_EQ(tasks.at(0).text, one.first);
  }
  EXPECT_EQ(sevenDayTasks(cases[0].days, 2)[2].text, "累计充值30元(6/30)");
  EXPECT_EQ(daysText(4 * 86400 + 6 * 3600 + 8), "4天6小时8秒");
}

TEST_F(DailyTest, WhatWasMissedKeepsAButtonThatGivesNothing) {
  const auto claimed = [&](int state) {
    hear(week(4, {{2, 1, state, 1, 2}}));
    tap("index2MBn");
    pass(0.2);
    tap("领取");
    pass(0.2);
    return client.waiting();
  };
  EXPECT_FALSE(claimed(0));
  EXPECT_TRUE(claimed(1));
}

TEST_F(DailyTest, TwoHeroesAndASecondRewardAllAppear) {
  showGiven({{.id = 10000010}, {.id = 10300006, .num = 5}, {.id = 10000020}});
  EXPECT_EQ(text("cardnameBTF"), "赤羽元帅罗兰");
  pass(2);
  tap("peoOkMBn");
  EXPECT_EQ(text("cardnameBTF"), "猫王赫连");
  pass(2);
  tap("peoOkMBn");
  showGiven({{.id = 10300003}});
  pass(1);
  EXPECT_TRUE(shown("寻宝令"));
  EXPECT_FALSE(shown("大经验鱼汤"));
}

TEST_F(DailyTest, ABagThatCannotBeHadIsNotAskedFor) {
  SpringActivityQueryResultMessage festival;
  festival.set_currentscore(98);
  festival.set_remindsmallcount(1);
  festival.set_remindmiddlecount(1);
  hear(festival);
  pass(0.2);
  for (auto [bag, why] : {std::pair{"bigMBn", "今日该福袋的兑换次数已用完!"}, {"middleMBn", "积分不足!"}}) {
    tap(bag);
    tap("duihuanMBn");
    EXPECT_TRUE(shown(why)) << bag;
    gameUI().removeNow(kCCB_SpringActivityChildPanel);
    pass(2);
  }
  tap("smallMBn");
  tap("duihuanMBn");
  EXPECT_EQ(sent<BuyAndUseSpringFestivalItemRequestMessage>()->type(), 3);
}

TEST_F(DailyTest, TheCalendarDoublesForVipAndAsksAnewAfterAClaim) {
  role.set_vip(3);
  dataCenter().setRoleBaseInfo(role);
  gameUI().add(kCCB_SignInPanel);
  sent<DailySignInQueryRequestMessage>();
  DailySignInQueryResultMessage month;
  month.set_month(12);
  for (int day = 1; day <= 30; ++day) {
    auto& one = *month.add_dailysignin();
    one.set_day(day);
    one.set_itemid(10300003);
    one.set_itemnum(50);
    one.set_doublevip(3);
    one.set_state(day < 3 ? 2 : day == 3);
  }
  answer(month);
  pass(0.2);
  EXPECT_EQ(text("monthTTF"), "12");
  EXPECT_EQ(text("countTTF"), "2");
  tap("sparkSpr");
  EXPECT_EQ(text("countTTF"), "x100");
  tap("sureMBn");
  EXPECT_EQ(sent<DailySignInDrawRequestMessage>()->day(), 3);
  answer(DailySignInDrawResultMessage());
  EXPECT_TRUE(sent<DailySignInQueryRequestMessage>());
}

}  // namespace
