// A place on an exploration map: who waits there, what they may drop, and the way into the fight.
#pragma once
#include "countdown.h"
#include "game_ui.h"
#include "keys.h"
#include "table.h"
#include "views.h"

struct ExploreStage {
  Row stage;            // of exploreFBInfo
  Row spot;             // of the map's own
  int systemID = 0;     // its map: 1001 to 1004
  int remainCount = 0;  // fights left there today
  TimeLeft cooldown;
};
struct ExploreFubenInfoPanel {
  static constexpr auto key = kCCB_ExploreFubenInfoPanel;
  virtual void show(const ExploreStage&) = 0;

 protected:
  ~ExploreFubenInfoPanel() = default;
};

// Of rows that may differ by the weekday: those for all days, else today's.
Row today(const Row& byDay);
// What a row of exploreFBAward names, without numbers: the first four, as drops() shows them.
std::vector<AwardView> exploreDrops(const Row& award);
