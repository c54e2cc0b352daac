// One stage of the chapters: who waits there, what he may drop, the fight, the sweeps.
#pragma once
#include "keys.h"

struct FubenInfoPanel {
  static constexpr auto key = kCCB_FubenInfoPanel;
  virtual void show(int stage) = 0;

 protected:
  ~FubenInfoPanel() = default;
};
