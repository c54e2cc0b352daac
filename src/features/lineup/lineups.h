// Who of the player's heroes stands where in each of his line-ups (lineup_types.h).
#pragma once
#include "bag.h"

int placeIn(const OneCardItem& card, int lineup);  // 1 to 6; 0: not in it
void setPlaceIn(OneCardItem& card, int lineup, int place);

struct Lineup {
  std::array<std::shared_ptr<OneCardItem>, 6> places;  // nullptr: nobody
  int count = 0;
  int64_t power = 0;
};
Lineup lineupOf(int lineup);
int lastLineup();                  // the one that was used last: as which another begins that has nobody yet
Lineup lineupToBegin(int lineup);  // this one, or that as which it will begin
// How many heroes the player's level lets into a line-up, and what the next unlock brings; its level is 0 after the
// last.
struct LineupLimit {
  int heroes = 6, next = 0, nextLevel = 0;
};
LineupLimit lineupLimit(int level);
