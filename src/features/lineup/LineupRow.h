// A line-up as a row of heads, four at a time: an arrow on each side shows the first four, or those from the fifth on.
//   LineupRow row{*this, "rowNod", "leftMBn", "rightMBn"};
//   row.show(heroesIn(kCardPos_Rob_FS));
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
  void draw();
  Node& row_;
  std::vector<CardView> heroes_;
  size_t first_ = 0;
};

std::vector<CardView> heroesIn(int lineup);  // the player's own, by their places
