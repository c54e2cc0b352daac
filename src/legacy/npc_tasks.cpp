/*
 * Holds the quests in one list and works out from state, level limit and type which should be
 * shown. Sorting is done afresh for each question, so a new player level counts at once, but the
 * screen learns of it only through setCurrentTask.
 */
#include "npc_tasks.h"

namespace legacy {
namespace {

bool isMain(const Json& task) { return task["type"].num() == 1; }
auto hasId(int id) {
  return [id](const Json& task) { return task["taskId"].whole() == id; };
}

}  // namespace

Json TaskData::getTaskById(int id) const {
  const auto at = std::ranges::find_if(tasks_, hasId(id));
  return at == tasks_.end() ? Json() : *at;
}
Json TaskData::getMainTask() const {
  const auto at = std::ranges::find_if(tasks_, isMain);
  return at == tasks_.end() ? Json() : *at;
}
void TaskData::removeTaskById(int id) { std::erase_if(tasks_, hasId(id)); }

// Null data leaves the quest's old taskData in place. The state is written before the screen is
// told, because getCurTaskInfo() reads the quest back from the list.
void TaskData::changeTaskDataById(int id, int state, const Json& data) {
  const auto task = std::ranges::find_if(tasks_, hasId(id));
  if (task == tasks_.end()) return;
  task->set("state", state);
  if (!data.isNull()) task->set("taskData", data);
  if (id == curTaskId && state == kCompleted) setCurrentTask(getCurTaskInfo());
}

int TaskData::numTaskForNpc(int npc) const {
  return int(std::ranges::count_if(tasks_, [npc](auto& task) { return task["npc_id"].whole() == npc; }));
}

TaskData::Sorted TaskData::sortTasks(const std::vector<Json>& tasks) const {
  Sorted sorted;
  for (auto& task : tasks) {
    // State goes before level, so a limit matters only for quests not yet taken. A limit equal to
    // the level is enough: at level 10 a limit of 10 is acceptable and 11 is not yet.
    const int state = task["state"].whole();
    auto& list = state == kCompleted                         ? sorted.completed
                 : state == kAccepted                        ? sorted.accepted
                 : task["levelLimit"].num() > playerLevel_() ? sorted.notYet
                                                             : sorted.acceptable;
    list.push_back(task);
  }
  for (auto* list : {&sorted.completed, &sorted.accepted, &sorted.acceptable, &sorted.notYet})
    std::ranges::stable_sort(*list, std::less(), [](auto& task) { return task["type"].num(); });
  return sorted;
}

// Completed quests come first, of whatever type. Then a main quest wins even if it is only
// acceptable while a side quest is already accepted; without one, accepted goes before acceptable
// and that before not yet.
Json TaskData::getPriorityTask() const {
  const Sorted all = sortTasks(tasks_);
  if (!all.completed.empty()) return all.completed[0];
  for (auto* list : {&all.accepted, &all.acceptable})
    if (const auto main = std::ranges::find_if(*list, isMain); main != list->end()) return *main;
  for (auto* list : {&all.accepted, &all.acceptable, &all.notYet})
    if (!list->empty()) return list->front();
  return {};
}

// A curTaskId that is no longer in the list falls back to the priority.
Json TaskData::getCurTaskInfo() const {
  const Json current = getTaskById(curTaskId);
  return current.isNull() ? getPriorityTask() : current;
}

}  // namespace legacy
