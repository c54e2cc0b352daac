// The line-ups that the server keeps.
#pragma once
#include "clr.h"
#include "lineup_types.h"
#include "zhenrong_fwd.h"

class LineupClr : public Clr {
 public:
  // `then` is told whether the server has kept the line-up. By then the bag is up to date.
  void save(const ZhenrongAdjustRequestMessage& lineup, std::function<void(bool kept)> then);

  // Changes a line-up place by place. Each step is saved at once: the game may end at any moment.
  void swap(int lineup, int from, int to);            // whoever stands there changes places
  void toggle(int lineup, const OneCardItem& hero);   // puts him on the first free place or takes him off
  void takeOff(int lineup, const OneCardItem& hero);  // but never the last one; what can't be done is said

  int last = kCardPos_FB_GJ;  // the line-up that was used last
  int lent = 0;               // where a mercenary stood in it; 0: nowhere

 private:
  void change(int lineup, const std::function<int(const OneCardItem&)>& placeOf);
  int steps_ = 0;  // changes so far
};
