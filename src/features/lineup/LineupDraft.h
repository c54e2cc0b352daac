// One of the player's line-ups while he changes it. What he has changed outlasts news of the bag; the server hears of it
// at save().
//   auto draft = std::make_shared<LineupDraft>(kCardPos_FB_GJ);
//   gameUI().openOrGet<GenghuanPanel>().show(draft);
#pragma once
#include "lineups.h"
#include "signal.h"

class LineupDraft {
 public:
  explicit LineupDraft(int lineup) : lineup_(lineup) {}
  int placeOf(const OneCardItem& hero) const;  // 1 to 6; 0: not in it
  Lineup now() const;
  Records<OneCardItem> heroes() const;    // by their places
  void swap(int from, int to);            // whoever stands there changes places
  void toggle(const OneCardItem& hero);   // puts him on the first free place or takes him off
  void takeOff(const OneCardItem& hero);  // but never the last one; what can't be done is said
  void save();                            // nothing, if all is as it was
  Signal<> changed;

 private:
  const int lineup_;
  std::map<std::string, int> moved_;  // the places of those whom the player has moved
};
