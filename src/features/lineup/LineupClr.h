// The line-ups that the server keeps.
#pragma once
#include "clr.h"
#include "lineup_types.h"
#include "zhenrong_fwd.h"

class LineupClr : public Clr {
 public:
  // `then` is told whether the server has kept the line-up. By then the bag is up to date.
  void save(const ZhenrongAdjustRequestMessage& lineup, std::function<void(bool kept)> then);
  // Saves a line-up that nobody waits for. The bag has it at once, and is asked for again if the server refuses.
  void leave(const ZhenrongAdjustRequestMessage& lineup);
  int last = kCardPos_FB_GJ;  // the line-up that was used last
};
