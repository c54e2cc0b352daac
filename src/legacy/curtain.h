// Two clouds that close over the line-up, which then begins its fight, and open when that is ready.
#pragma once
#include "keys.h"

namespace legacy {

struct LoadingYunPanel {
  static constexpr auto key = kCCB_LoadingYunPanel;
  virtual void playOpenAni() = 0;

 protected:
  ~LoadingYunPanel() = default;
};

}  // namespace legacy
