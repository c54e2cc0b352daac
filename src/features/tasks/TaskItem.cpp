#include "TaskAwardPanel.h"
#include "errands.h"
#include "events/task_icon.h"
#include "task.pb.h"
#include "task_ways.h"
#include "vip.pb.h"
#include "ways.h"

namespace {

enum State { running = 0, ready = 1 };       // others: closed
enum Meal { lunch = 3, midnightSnack = 5 };  // the daily tasks that have their hours

struct TaskCell : Piece {
  static constexpr auto layout = "TaskCell";
  using Piece::Piece;
  void show(const Errand& task) {
    showErrand(*this, task);
    showTaskIcon(*this, outlet("iconNod"), task.icon);
  }
};

RowState stateOf(const TaskStruct& task, bool daily) {
  const bool meal = daily && task.id() >= lunch && task.id() <= midnightSnack;
  return task.state() == ready     ? RowState::take
         : task.state() == running ? RowState::go
         : meal                    ? RowState::later
                                   : RowState::done;
}

// The tasks in the order of the list: first those with a reward to take, then the others as in the table.
std::vector<Errand> errands(TaskList list, const google::protobuf::RepeatedPtrField<TaskStruct>& told) {
  const bool daily = list == TaskList::daily;
  const Row table = daily ? config().table("dailyTask") : config().table("weekTask");
  std::vector<TaskStruct> tasks(told.begin(), told.end());
  std::erase_if(tasks, [&](auto& task) { return !table[task.id()]; });
  std::ranges::sort(
      tasks, {}, [&](auto& task) { return std::tuple(task.state() != ready, table[task.id()].num("pos"), task.id()); });
  std::vector<Errand> errands;
  for (auto& task : tasks) {
    const Row row = table[task.id()];
    const auto kind = daily ? ErrandKind::daily : ErrandKind::weekly;
    auto text = row.text("taskDesc");
    if (daily && task.id() == 1) text += fmt::format("(剩余{}天)", task.done());
    errands.push_back({.name = row.text("taskName"),
                       .text = text,
                       .icon = row.text("resourceID"),
                       .awards = awardsOfErrand(kind, std::to_string(task.id())),
                       .state = stateOf(task, daily),
                       .done = task.done(),
                       .limit = row.num("limit"),
                       .take =
                           [list, id = task.id()] {
                             TaskDrawRequestMessage take;
                             take.set_type(int(list));
                             take.set_id(id);
                             client().send(take);
                           },
                       .go = wayOf(list, task.id())});
  }
  return errands;
}

class TaskItem final : public ErrandsPage<TaskCell> {
 public:
  static constexpr auto key = kCCB_TaskItem;
  explicit TaskItem(Layout& layout) : ErrandsPage(layout, {"dailyMBn", "weekMBn"}) {
    on<TaskQueryResultMessage>([this](auto& told) {
      show(errands(TaskList::daily, told.dailytasks()), errands(TaskList::weekly, told.weektasks()));
    });
    on<TaskDrawResultMessage>([](auto& taken) {
      const auto kind = ErrandKind(taken.type());
      const auto id = std::to_string(taken.id());
      if (!awardsOfErrand(kind, id).empty()) gameUI().openOrGet<TaskAwardPanel>().show(kind, id);
      client().send(TaskQueryRequestMessage());
    });
    on<VipBuyTiliCoinResult>([] { client().send(TaskQueryRequestMessage()); });  // one of them is to buy some
    client().send(TaskQueryRequestMessage());
  }
};

// Plays the sound even if the page was closed before the answer came.
struct TaskClr : Clr {
  TaskClr() {
    on<TaskDrawResultMessage>([] { soundHandler().playUISound("ui_getaward"); });
    on<ChengjiuDrawResultMessage>([] { soundHandler().playUISound("ui_getaward"); });
  }
};

const RegisterScreen<TaskItem> registered;
const RegisterPiece<TaskCell> cell;
const RegisterClr<TaskClr> room_;
const RegisterWay way{kCCB_TaskItem, opensBigPage, systemLevel};

}  // namespace
