// A line-up as a row of heads, four at a time: where there are more, an arrow on each side shows the first four, or those
// from the fifth on.
//   LineupRow row{*this, "rowNod", "leftMBn", "rightMBn"};
//   row.show(viewsOf(kCardPos_Rob_FS));
#pragma once
#include "lineups.h"
#include "screen.h"
#include "views.h"

class LineupRow {
 public:
  LineupRow(Piece& screen, const std::string& row, const std::string& left, const std::string& right);
  LineupRow(const LineupRow&) = delete;
  void show(std::vector<CardView> heroes);  // empty places are left out

 private:
  void draw(size_t first);
  Node& row_;
  Button &left_, &right_;
  std::vector<CardView> heroes_;
};

std::vector<CardView> viewsOf(int lineup);  // the player's own, by their places
