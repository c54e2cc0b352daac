// What a day of the first seven offers, in the order of its page.
#pragma once
#include "huodong.pb.h"
#include "table.h"

inline constexpr int kSevenDays = 7;

struct SevenDayTask {
  enum class Offer { take, missed, recharge, taken, later };  // missed: its day is over
  int day, type;
  Offer offer;
  std::string text;  // with how far it is
  Row row;
};
std::vector<SevenDayTask> sevenDayTasks(const SevenDayQueryResultMessage& days, int day);

bool canTakeSevenDay(const SevenDayQueryResultMessage& days, int day, int type);
void claimSevenDay(int day, int type, int hero = 0);  // `hero`: the one that the player has chosen
std::string daysText(int64_t seconds);                // "4天6小时12分钟8秒", without what is 0
