// The story box: characters talk, line after line, each tapped on by the player.
#pragma once
#include "key.h"
#include "table.h"

struct Talk {
  Row lines;  // a row of fbTalkInfo
  std::function<void()> over = {};
  int depth = kUIDepth_high;
  bool slow = false;  // typed at the tutorial's pace
};
// Returns false, and does nothing, if there is nothing to tell or another story is being told.
bool tell(Talk talk);
