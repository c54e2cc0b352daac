// The day on which scripts and tests begin; `beginOnQuietDay()` is in clock.h.
#pragma once
#include <cstdint>

int64_t quietShift();  // how much machineTime() differs from the true time since then; 0 in a usual game
