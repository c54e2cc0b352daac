// One stage of the guild's dungeon: who still stands there, what it may drop, and the way into the fight.
#pragma once
#include "game_ui.h"
#include "ghfb.pb.h"
#include "keys.h"

struct GhFubenInfoPanel {
  static constexpr auto key = kCCB_GhFubenInfoPanel;
  virtual void show(const GHFbMapInfoResultMessage& map, int stage) = 0;

 protected:
  ~GhFubenInfoPanel() = default;
};
