// The start screen, through which every login enters the game.
#pragma once
#include "keys.h"

struct LoadGamePanel {
  static constexpr auto key = kCCB_LoadGamePanel;
  virtual void onEnterGame() = 0;      // what the enter button does
  virtual void showHttpFailed() = 0;   // says that the update failed, and why

 protected:
  ~LoadGamePanel() = default;
};
