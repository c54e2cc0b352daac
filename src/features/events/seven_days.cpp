#include "seven_days.h"

#include "common.h"
#include "client.h"
#include "config.h"
#include "draws/arrival.h"

namespace {

enum { kAnyDay = 1, kRecharge = 2 };  // types that count, and can be taken, on later days, too
enum { kRuns, kDone, kTaken };

bool staysOpen(int type) { return type == kAnyDay || type == kRecharge; }

// A task that the server says nothing about hasn't begun.
const SevenDayTaskSturct* recordOf(const SevenDayQueryResultMessage& days, int day, int type) {
  for (auto& one : days.days())
    for (auto& task : one.tasks())
      if (one.day() == day && task.type() == type) return &task;
  return nullptr;
}

SevenDayTask::Offer offerOf(const SevenDayQueryResultMessage& days, int day, int type, int state) {
  using enum SevenDayTask::Offer;
  const int today = days.index();
  if (day > today) return later;
  if (state == kTaken) return taken;
  if (state == kDone) return take;  // until when, the server knows
  return type == kRecharge ? recharge : day == today ? later : missed;
}

std::string textOf(const Row& row, int type, const SevenDayTaskSturct* record, bool progress) {
  std::string text = row.text("taskName");
  if (!staysOpen(type)) text += "(仅限当日领取)";
  if (!record || !progress) return text;
  const int unit = type == kRecharge ? 10 : 1;  // diamonds are shown as what they cost
  return text + fmt::format("({}/{})", record->done() / unit, record->total() / unit);
}

}  // namespace

std::vector<SevenDayTask> sevenDayTasks(const SevenDayQueryResultMessage& days, int day) {
  std::vector<std::pair<std::pair<int, int>, SevenDayTask>> found;
  for (const Row row : config().table("sevenDayConfig")[day].rows("tasks")) {
    const int type = row.num("taskType");
    if (day < days.index() && !staysOpen(type)) continue;
    const auto* record = recordOf(days, day, type);
    const int state = record ? record->state() : kRuns;
    const int group = state == kDone ? 0 : state == kTaken ? 2 : 1;
    found.push_back({{group, row.num("pos")},
                     {day, type, offerOf(days, day, type, state),
                      textOf(row, type, record, state == kRuns && day <= days.index()), row}});
  }
  std::ranges::stable_sort(found, {}, [](auto& task) { return task.first; });
  std::vector<SevenDayTask> tasks;
  for (auto& [order, task] : found) tasks.push_back(std::move(task));
  return tasks;
}

bool canTakeSevenDay(const SevenDayQueryResultMessage& days, int day, int type) {
  const auto tasks = sevenDayTasks(days, day);
  const auto task = std::ranges::find(tasks, type, &SevenDayTask::type);
  return task != tasks.end() && task->offer == SevenDayTask::Offer::take;
}

void claimSevenDay(int day, int type, int hero) {
  rememberHeroes();
  SevenDayDrawRequestMessage request;
  request.set_day(day);
  request.set_type(type);
  request.set_itemid(hero);
  client().send(request);
}

std::string daysText(int64_t seconds) {
  return spanText(seconds, {{86400, "{}天"}, {3600, "{}小时"}, {60, "{}分钟"}, {1, "{}秒"}});
}
