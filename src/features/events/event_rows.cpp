#include "event_rows.h"

#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "popups.h"
#include "EventsClr.h"
#include "task_icon.h"

namespace {

constexpr RowState kStates[] = {RowState::later, RowState::take, RowState::done};
RowState stateOf(const EventTask& task) { return kStates[std::clamp(task.state, 0, 2)]; }

bool isBought(int event) { return event == kEventVip || event == kEventWeekly || event == kEventOnce; }

std::string taskText(const FairEvent& event, const EventTask& task) {
  const auto text = task.row.text("desc");
  if (event.id == kEventVip) return task.limit <= dataCenter().vip() + 1 ? text + " " + task.row.text("detail") : text;
  if (task.state == 2 && event.id != kEventDaily) return text;
  const int done = event.id == kEventLevel ? dataCenter().level() : task.done;
  return fmt::format("{}({}/{})", text, done, event.id == kEventDaily ? task.row.num("args") : task.total);
}

// Whether the fair still sells it at the same price: the next one may have others.
std::function<bool()> sells(const FairEvent& event, const EventTask& task) {
  return [id = event.id, key = task.key, price = task.row.num("args")] {
    const auto* now = room<EventsClr>().events().find(id);
    return now && std::ranges::any_of(now->tasks, [&](auto& one) {
             return one.key == key && one.state == 1 && one.row.num("args") == price;
           });
  };
}

TaskLine taskLine(const FairEvent& event, const EventTask& task) {
  const bool next = event.id == kEventDaily || (event.id == kEventCharge && task.limit == event.next);
  const int price = isBought(event.id) ? task.row.num("args") : 0;
  return {.text = taskText(event, task),
          .awards = awardViews(task.row.rows("awards")),
          .state = !task.state && next ? RowState::go : stateOf(task),
          .price = price,
          .act = [id = event.id, key = task.key, price] { room<EventsClr>().claim(id, key, price); },
          .stands = sells(event, task)};
}

EventLine offerLine(const FairEvent& event, const EventTask& task) {
  const bool fund = event.id == kEventFund, waits = fund && !room<EventsClr>().events().told().isbuygrowupfund();
  const int diamonds = task.row.num("args");
  const auto text = task.row.text("desc");
  return {.name = fund ? fmt::format("{}钻石", diamonds) : text,
          .text = fund ? text : fmt::format("限购1次，消耗{}钻石", diamonds),
          .icon = fund ? "zuanshi_1" : task.row.text("taskResouceID"),
          .colour = "dark-green",
          .state = stateOf(task),
          .wait = waits ? "未购买" : "未达成",
          .price = fund ? 0 : diamonds,
          .act = [id = event.id, key = task.key] { room<EventsClr>().claim(id, key); },
          .look = {},
          .stands = sells(event, task)};
}

EventLine newsLine(const Row& row, const char* name, const char* icon, const EventTime& time) {
  return {.name = row.text(name),
          .text = time.text,
          .icon = row.text(icon),
          .colour = time.over ? "dark-red" : "dark-green",
          .act = [row] { gameUI().openOrGet<ActivityRemarkPanel>().show(row); },
          .look =
              [row] {
                const auto detail = row.has("detail") ? row.text("detail") : "";
                gameUI().openOrGet<ActivityDescPanel>().show(detail.empty() ? row.text("desc") : detail);
              }};
}

std::vector<EventRow> newsRows(const FairEvent& event) {
  std::vector<EventRow> rows;
  const auto& told = room<EventsClr>().events().told();
  for (auto& task : event.tasks) {
    const auto time = eventTime(told.nowtime() / 1000, task.row.text("taskStartTime"), task.row.text("taskEndTime"));
    if (!time.text.empty()) rows.push_back(newsLine(task.row, "desc", "taskResouceID", time));
  }
  const Row table = config().table("clientActivityConfig");
  std::vector<Row> first(table.begin(), table.end());
  std::ranges::stable_sort(first, {}, [](auto& row) { return row.num("ID"); });
  for (auto& row : first) {
    const auto time = openingTime(wallClock().now(), told.openareatime() / 1000, row.num("day"));
    if (!time.text.empty()) rows.push_back(newsLine(row, "title", "resouceID", time));
  }
  return rows;
}

}  // namespace

std::vector<EventRow> rowsOf(const FairEvent& event) {
  if (event.id == kEventNews) return newsRows(event);
  std::vector<EventRow> rows;
  const int today = rechargeDay(room<EventsClr>().events().told().nowtime() / 1000, event.section.text("starTime"));
  for (auto& task : event.tasks) {
    if (event.id == kEventDaily) {
      if (task.limit == today) rows.push_back(OnlyTask{taskLine(event, task)});
    } else if (event.id == kEventOnce || event.id == kEventFund) rows.push_back(offerLine(event, task));
    else rows.push_back(taskLine(event, task));
  }
  return rows;
}

void WonderfulActivityCell::show(const EventLine& line) {
  Node& row = outlet("rowNod");
  showRowState(row, line.state);
  ui.get<Label>("nameTTF").setText(line.name);
  Label& text = ui.get<Label>("contentTTF");
  text.setText(line.text);
  ui.get<Label>("waitTTF").setText(line.wait);
  if (line.state != RowState::done) text.setColor(styleColor(line.colour));
  ui.get<Button>("lingquMBn").setCaption(line.price > 0 ? "购买" : "领取");
  ui.get<Button>("goMBn").setCaption("详情");

  showTaskIcon(*this, outlet("iconNod"), line.icon, IconFrom::shared);
  offer(*this, "lingquMBn", line.price, line.act, line.stands);
  wire(outlet("goMBn"), line.act);
  if (line.look) onTap(row, line.look);
}

namespace {
const RegisterPiece<WonderfulActivityCell> registered;
}
