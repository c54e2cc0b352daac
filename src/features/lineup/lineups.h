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
Records<OneCardItem> heroesOf(int lineup);                               // by their places
Lineup lineupBy(const std::function<int(const OneCardItem&)>& placeOf);  // as this tells everybody's place
// The line-up that was used last: as which another begins that has nobody yet. Where a mercenary stood, the strongest of
// the player's other heroes does.
Lineup lastLineup();
Lineup lineupToBegin(int lineup);  // this one, or that as which it will begin

// How many heroes the player's level lets into a line-up, and what the next unlock brings; its level is 0 after the
// last.
struct LineupLimit {
  int listed = 0;  // as the table says; 0 below its first row
  int next = 0, nextLevel = 0;
  int heroes() const { return listed ? listed : 6; }
  std::string full() const;  // what the player reads when there can't be more
};
LineupLimit lineupLimit(int level);
