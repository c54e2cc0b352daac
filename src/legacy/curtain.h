// Two clouds that close over the screen before a fight and open when it begins.
#pragma once
#include "keys.h"

namespace legacy {

struct LoadingYunPanel {
  static constexpr auto key = kCCB_LoadingYunPanel;
  virtual void playOpenAni() = 0;
  std::function<void()> closedOver = [] {};  // the clouds have met

 protected:
  ~LoadingYunPanel() = default;
};

}  // namespace legacy
