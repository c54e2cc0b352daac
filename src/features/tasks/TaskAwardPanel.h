// What a finished task or achievement has brought.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "views.h"

enum class ErrandKind { daily = 1, weekly = 2, achievement = 3 };
struct TaskAwardPanel {
  static constexpr auto key = kCCB_TaskAwardPanel;
  virtual void show(ErrandKind kind, const std::string& id) = 0;

 protected:
  ~TaskAwardPanel() = default;
};
// The rewards of a task. How many sweep tickets the second of the day brings is a matter of the VIP level.
std::vector<AwardView> awardsOfErrand(ErrandKind kind, const std::string& id);
