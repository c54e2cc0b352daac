// Pictures that change: one frame after the other.
#pragma once
#include "pch.h"

struct FrameAnimation {
  std::vector<std::string> frames;  // in order, repeats allowed; missing ones are skipped
  double delay = 0.05;              // per frame
  bool loop = false;                // false: once, keeping the last frame
};
