// Where the go button of a running task leads: the way of the main screen's own button, with its level and what it says
// below it.
#pragma once
#include "pch.h"

enum class TaskList { daily = 1, weekly = 2 };  // as the server counts them
using TaskWay = std::function<void()>;
TaskWay wayOf(TaskList list, int task);  // empty: it leads nowhere
