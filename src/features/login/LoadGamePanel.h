// The start screen, through which every login enters the game.
#pragma once
#include "account_service.h"
#include "ui_keys.h"

struct LoadGamePanel {
  static constexpr auto key = kCCB_LoadGamePanel;
  virtual void onEnterGame() = 0;                       // what the enter button does
  virtual void showHttpFailed() = 0;                    // says that the update failed, and why
  virtual void setAccount(const Credentials& who) = 0;  // what the player has typed or just made: logs in with it

 protected:
  ~LoadGamePanel() = default;
};
