#include "samples.h"

#include "TaskAwardPanel.h"
#include "keys.h"
#include "task.pb.h"

namespace {

// Every state: to be taken, not yet, under way, done, closed.
TaskQueryResultMessage tasks() {
  TaskQueryResultMessage told;
  for (auto [id, done, state] : {std::array{3, 0, 1}, {4, 0, -1}, {6, 1, 0}, {7, 2, 0}, {8, 6, 0}, {13, 3, 2}, {9, 0, -1}}) {
    auto& task = *told.add_dailytasks();
    task.set_id(id);
    task.set_done(done);
    task.set_state(state);
  }
  return told;
}
ChengjiuQueryResultMessage achievements() {
  ChengjiuQueryResultMessage told;
  for (auto [id, done, state] :
       {std::tuple{"102", 30, 1}, {"103", 32, 0}, {"111", 0, 0}, {"121", 73, 0}, {"101", 10, -1}}) {
    auto& one = *told.add_tongyongchengjiu();
    one.set_id(id);
    one.set_done(done);
    one.set_state(state);
  }
  return told;
}

const Sample daily(kCCB_TaskItem, [] {
  gameUI().add(kCCB_TaskItem);
  Sample::hear(tasks());
});
const Sample ever(kCCB_ChengjiuItem, [] {
  gameUI().add(kCCB_ChengjiuItem);
  Sample::hear(achievements());
});
const Sample award{kCCB_TaskAwardPanel, [] { gameUI().openOrGet<TaskAwardPanel>().show(ErrandKind::weekly, "1"); }};

}  // namespace
