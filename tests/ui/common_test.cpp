/*
 * Checks the small helpers that turn times into text and that decide whether two card ids mean the
 * same hero. The time helpers are called with fixed values and need no setup. The hero checks
 * first write a table of fashion forms, which has to be there before the first comparison reads
 * it.
 */
#include "common.h"
#include "fixture.h"

namespace {

struct Common : GameTest {};

TEST_F(Common, Times) {
  EXPECT_EQ(getTimeByString("2015/02/14/09:30:00"), getTimeByString("2015:02:14:09:30:00"));
  // One day, one minute and seven seconds: 86400 + 60 + 7.
  EXPECT_EQ(getTimeByString("2015/02/14/09:30:07") - getTimeByString("2015/02/13/09:29:00"), 86467);
  EXPECT_EQ(formatTimeStr("2015/02/14/09:30:00"), "2015年02月14日09时");
  EXPECT_EQ(formatTimeStr("soon"), "soon年月日时");
  EXPECT_EQ(minutesText(249), "04:09");
  EXPECT_EQ(minutesText(6001), "100:01");
  EXPECT_EQ(hoursText(25509), "07:05:09");
  EXPECT_EQ(hoursText(-1), "00:00:00");
  EXPECT_EQ(ageText(59), "刚刚");
  EXPECT_EQ(ageText(60), "1分钟前");
  EXPECT_EQ(ageText(3600), "1小时前");
  EXPECT_EQ(ageText(25 * 3600), "1天前");
  // A unit that comes to zero is left out, here the minutes.
  EXPECT_EQ(spanText(2 * 3600 + 5, {{3600, "{:02}时"}, {60, "{:02}分"}, {1, "{:02}秒"}}), "02时05秒");
  // The largest unit given takes all that is left, so 26 hours don't wrap at a day.
  EXPECT_EQ(spanText(26 * 3600 + 300, {{3600, "{}小时"}, {60, "{}分钟"}}), "26小时5分钟");
}

TEST_F(Common, AFashionFormIsTheSameHero) {
  table("equipShizhuangConfig", R"({"1":{"cardId":10,"relatedCardId":11},"2":{"cardId":10,"relatedCardId":12}})");
  // The order counts: the form comes first, the hero it belongs to second.
  EXPECT_TRUE(compareForShizhuang(11, 10));
  EXPECT_FALSE(compareForShizhuang(10, 11));
  EXPECT_FALSE(compareForShizhuang(10, 10));
  // 11 and 12 are both forms of 10, so either may stand for the other though no row links them
  // directly.
  for (auto [bound, worn, may] : {std::tuple{"", "c:10", true},
                                  {"c:7", "c:7", true},
                                  {"c:7", "c:8", false},
                                  {"c:11", "c:10", true},
                                  {"c:10", "c:12", true},
                                  {"c:11", "c:12", true},
                                  {"c:11", "c:7", false}})
    EXPECT_EQ(isSameCard(bound, worn), may) << bound << " " << worn;
}

}  // namespace
