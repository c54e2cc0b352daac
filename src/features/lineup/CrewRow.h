// The heroes of a line-up in a row, four at a time, with arrows: the part <crew_row/>.
//   CrewRow row{*this};
//   row.show(crewOf(kCardPos_Pvp_FS));
#pragma once
#include "screen.h"
#include "views.h"

std::vector<CardView> crewOf(int lineup);   // in the order of their places

class CrewRow {
 public:
  explicit CrewRow(Piece& screen);
  void show(std::vector<CardView> crew);

 private:
  void turn(int first);
  void draw();
  Piece& screen_;
  std::vector<CardView> crew_;
  int first_ = 0;
};
