#include "common.h"

#include "clock.h"
#include "config.h"
#include "split.h"

namespace {

// Finds the hero that a fashion form belongs to.
int baseOf(int cardID) {
  const Row form = config().equipShizhuangReverseConfig(cardID);
  return form ? form.num("cardId") : cardID;
}

int cardOf(std::string_view uid) { return std::atoi(std::string(uid.substr(uid.find(':') + 1)).c_str()); }

int experienceNeeded(int level) {  // 0 at the highest
  const Row levels = config().playerLevelUp(), next = levels[level + 1];
  return next ? next.num("exp") - levels[level].num("exp") : 0;
}

}  // namespace

std::string experienceText(int level, int exp) { return fmt::format("{}/{}", exp, experienceNeeded(level)); }

float experiencePercent(int level, int exp) {
  const int needed = experienceNeeded(level);
  return needed > 0 ? float(exp) * 100 / float(needed) : 100;
}

std::vector<std::string> timeFields(std::string_view text) {
  std::string all(text);
  std::ranges::replace(all, ':', '/');
  auto six = split(all, '/');
  six.resize(6);
  return six;
}

int64_t getTimeByString(std::string_view text) {
  int at[6];
  std::ranges::transform(timeFields(text), at, [](auto& field) { return std::atoi(field.c_str()); });
  return timeOf(at[0], at[1], at[2], at[3], at[4], at[5]);
}

std::string formatTimeStr(std::string_view text) {
  const auto at = timeFields(text);
  return fmt::format("{}年{}月{}日{}时", at[0], at[1], at[2], at[3]);
}

std::string minutesText(int64_t seconds) {
  seconds = std::max<int64_t>(seconds, 0);
  return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

std::string hoursText(int64_t seconds) {
  seconds = std::max<int64_t>(seconds, 0);
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string ageText(int64_t seconds) {
  if (seconds >= 86400) return fmt::format("{}天前", seconds / 86400);
  if (seconds >= 3600) return fmt::format("{}小时前", seconds / 3600);
  if (seconds >= 60) return fmt::format("{}分钟前", seconds / 60);
  return "刚刚";
}

std::string spanText(int64_t seconds, std::initializer_list<std::pair<int, const char*>> units) {
  std::string text;
  for (auto& [unit, words] : units) {
    if (const int64_t count = seconds / unit) text += fmt::format(fmt::runtime(words), count);
    seconds %= unit;
  }
  return text;
}

bool compareForShizhuang(int formID, int cardID) { return formID != cardID && baseOf(formID) == cardID; }

bool isSameCard(std::string_view boundUID, std::string_view cardUID) {
  return boundUID.empty() || boundUID == cardUID || baseOf(cardOf(boundUID)) == baseOf(cardOf(cardUID));
}
