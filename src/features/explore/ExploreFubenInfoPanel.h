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

// Some tables have one row for all days, others one for each weekday. This gives the one that counts today.
Row today(const Row& byDay);
// The first four things of a row of exploreFBAward, without their numbers.
std::vector<AwardView> exploreDrops(const Row& award);
