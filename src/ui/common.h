// Small rules that many screens share.
#pragma once
#include "pch.h"

// How far the player is within a level: "50/200". The highest one leads nowhere: "50/0", and a full bar.
std::string experienceText(int level, int exp);
float experiencePercent(int level, int exp);

// Times in tables: year, month, day, hour, minute and second, divided by "/" or ":", on the device's clock.
std::vector<std::string> timeFields(std::string_view text);  // always six
int64_t getTimeByString(std::string_view text);              // seconds since the epoch
std::string formatTimeStr(std::string_view text);            // "2015年02月14日09时"

// What is left of a countdown. (Dates and times of day: dateText, in clock.h.)
std::string minutesText(int64_t seconds);  // "04:09"; a hundred minutes and more, too
std::string hoursText(int64_t seconds);    // "07:05:09"
std::string ageText(int64_t seconds);      // "刚刚", "5分钟前", "3小时前", "2天前"
// In these units, the largest first, without those of which there are none:
//   spanText(7500, {{3600, "{}小时"}, {60, "{}分钟"}}) is "2小时5分钟"
std::string spanText(int64_t seconds, std::initializer_list<std::pair<int, const char*>> units);

// A hero in a fashion form has an id of its own and is still the same hero.
bool compareForShizhuang(int formID, int cardID);  // whether the first is a form of the second
// Whether equipment that is bound to a card ("c:10000001", "" for none) may be worn by this one.
bool isSameCard(std::string_view boundUID, std::string_view cardUID);
