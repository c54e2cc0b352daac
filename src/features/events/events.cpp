#include "events.h"

#include "clock.h"
#include "common.h"
#include "config.h"
#include "split.h"

namespace {

constexpr int64_t kDay = 86400;  // in seconds

// "2000:7.1:7.7:1_2004:::2_": id, start, end and section. What follows the last "_" doesn't count.
struct Opened {
  std::string start, end;
  int section = 0;
};
std::map<int, Opened> openedEvents(const std::string& text) {
  std::map<int, Opened> opened;
  auto entries = split(text, '_');
  if (!entries.empty()) entries.pop_back();
  for (auto& entry : entries) {
    auto fields = split(entry, ':');
    fields.resize(4);
    opened[std::atoi(fields[0].c_str())] = {fields[1], fields[2], std::atoi(fields[3].c_str())};
  }
  return opened;
}

// A time as the tables write it.
struct Written {
  explicit Written(std::string_view text) : moment(getTimeByString(text)) {
    const auto fields = timeFields(text);
    hour = fields[3];
    const auto number = [&](size_t i) { return std::atoi(fields[i].c_str()); };
    midnight = timeOf(number(0), number(1), number(2));
    last = timeOf(number(0), number(1), number(2), 24, 60, 60);
  }
  int64_t moment, midnight, last;  // `last`: a little after the day's end
  std::string hour;
};

int64_t midnightOf(int64_t moment) {
  const std::tm day = wallClock().local(moment);
  return timeOf(day.tm_year + 1900, day.tm_mon + 1, day.tm_mday);
}

// By their dates: where clocks change, a day has 23 or 25 hours.
int64_t daysBetween(int64_t from, int64_t to) {
  return std::llround(double(midnightOf(to) - midnightOf(from)) / double(kDay));
}

}  // namespace

void Fair::set(const RechargeAcitvityQueryResultMessage& told) {
  told_ = told;
  events_.clear();
  std::map<std::string, const RechargeActivityStruct*> rows;
  for (auto& row : told_.recharges()) rows[row.id()] = &row;
  const auto opened = openedEvents(told_.open());
  for (Row activity : config().rechargeActivityConfig()) {
    const auto open = opened.find(activity.num("id"));
    if (open == opened.end()) continue;
    const Row children = activity.rows("child");
    const auto section =
        std::ranges::find_if(children, [&](const Row& child) { return child.num("section") == open->second.section; });
    if (section == children.end()) continue;
    FairEvent event{.id = open->first,
                    .row = activity,
                    .section = *section,
                    .start = open->second.start,
                    .end = open->second.end,
                    .tasks = {}};
    for (Row item : event.section.rows("items")) {
      EventTask task{.row = item, .key = fmt::format("{}_{}", event.id, item.num("limit")), .limit = item.num("limit")};
      if (const auto row = rows.find(task.key); row != rows.end()) {
        task.state = row->second->state();
        task.done = row->second->done();
        task.total = row->second->total();
      } else task.total = item.num("args");
      event.tasks.push_back(std::move(task));
    }
    arrange(event);
    events_.push_back(std::move(event));
  }
  std::ranges::stable_sort(events_, {}, [](auto& event) { return event.row.num("pos"); });
}

void Fair::arrange(FairEvent& event) {
  constexpr int order[] = {1, 0, 2};
  std::ranges::stable_sort(event.tasks, {},
                           [&](auto& task) { return std::pair(order[std::clamp(task.state, 0, 2)], task.limit); });
  const auto open = std::ranges::find(event.tasks, 0, &EventTask::state);
  event.next = open == event.tasks.end() ? 0 : open->limit;
  event.news = !event.tasks.empty() && event.tasks[0].state == 1;
  if (event.id == kEventDig || event.id == kEventFish) event.news = freeDraws(event.id) > 0 && !ended(event.id);
}

const FairEvent* Fair::find(int id) const {
  const auto event = std::ranges::find(events_, id, &FairEvent::id);
  return event == events_.end() ? nullptr : &*event;
}

int Fair::claimed() {
  const auto [id, key] = std::exchange(claimed_, {});
  for (auto& event : events_) {
    if (event.id != id) continue;
    for (auto& task : event.tasks)
      if (task.key == key) task.state = 2;
    arrange(event);
  }
  return id;
}

void Fair::drew(const WabaoAndFishChoukaResultMessage& drawn) {
  told_.set_wabaofreecount(drawn.wabaofreecount());
  told_.set_fishfreecount(drawn.fishfreecount());
  if (drawn.type() <= 10) told_.set_wabaoishavemain(drawn.ishavemain());
  else told_.set_fishishavemain(drawn.ishavemain());
  for (auto& event : events_) arrange(event);
}

void Fair::boughtFund(int level) {
  told_.set_isbuygrowupfund(true);
  for (auto& event : events_) {
    if (event.id != kEventFund) continue;
    for (auto& task : event.tasks) task.state = level >= task.limit;
    arrange(event);
  }
}

EventTime eventTime(int64_t now, std::string_view start, std::string_view end) {
  const Written from(start), to(end);
  if (now < from.midnight - kDay || now > to.last + kDay) return {};
  if (now < from.midnight) return {"明天" + from.hour + "时开启"};
  if (now < from.moment) return {"今天" + from.hour + "时开启"};
  if (to.midnight <= now && now < to.moment) return {"今天" + to.hour + "时截止"};
  if (to.moment <= now) return {"该活动已结束", true};
  return {fmt::format("{}天后截止", daysBetween(now, to.midnight))};
}

EventTime openingTime(int64_t now, int64_t opened, int day) {
  const int64_t end = opened + (day - 1) * kDay;
  if (end + kDay / 2 < now) return {};
  if (end < now) return {"活动已结束", true};
  return {dateText("%Y年%m月%d日12时截止", end)};
}

int rechargeDay(int64_t now, std::string_view start) {
  if (start.empty()) return 1;
  return int(std::max<int64_t>(1, daysBetween(Written(start).midnight, now) + 1));
}
