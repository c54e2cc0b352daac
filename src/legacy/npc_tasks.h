// The quests that the people of a town give, and which of them comes next.
#pragma once
#include "json.h"

namespace legacy {

class TaskData {
 public:
  enum State { kAccepted = 2, kCompleted = 3 };
  struct Sorted {
    std::vector<Json> completed, accepted, acceptable, notYet;  // main quests first
  };
  explicit TaskData(std::function<int()> playerLevel) : playerLevel_(std::move(playerLevel)) {}
  Json npcInfo;  // whom the player talks to
  int curTaskId = 0;
  std::string curTaskUid;
  std::function<void(const Json&)> setCurrentTask = [](auto&) {};  // on the main screen

  const std::vector<Json>& getTaskData() const { return tasks_; }
  Json getTaskById(int id) const;
  Json getMainTask() const;
  void addOneTask(Json task) { tasks_.push_back(std::move(task)); }
  void addMoreTask(const std::vector<Json>& tasks) { tasks_.insert(tasks_.end(), tasks.begin(), tasks.end()); }
  void removeTaskById(int id);
  void changeTaskDataById(int id, int state, const Json& data = {});
  int numTaskForNpc(int npc) const;
  Sorted sortTasks(const std::vector<Json>& tasks) const;
  Json getPriorityTask() const;
  Json getCurTaskInfo() const;  // nothing: there is none
  void updatePlayerLevel() { setCurrentTask(getCurTaskInfo()); }

 private:
  std::function<int()> playerLevel_;
  std::vector<Json> tasks_;
};

}  // namespace legacy
