#include "samples.h"

#include "TaskAwardPanel.h"

namespace {

const Sample award{kCCB_TaskAwardPanel, [] { gameUI().openOrGet<TaskAwardPanel>().show(ErrandKind::weekly, "1"); }};

}  // namespace
