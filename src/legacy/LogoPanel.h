// The logo for three seconds, and then the start screen.
#pragma once
#include "game_ui.h"
#include "keys.h"

namespace legacy {

struct LogoPanel {
  static constexpr auto key = kCCB_LogoPanel;
  virtual void showHttpFailed() = 0;  // the update has failed: the start screen will say so

 protected:
  ~LogoPanel() = default;
};

}  // namespace legacy
