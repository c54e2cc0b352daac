// One who can march: a hero or a soldier, with his head and name, in the lists of the barracks.
//   Rows<CrewCell> list = rows<CrewCell>("listNod", {.perRow = 5});
//   list.show(soldiers);
#pragma once
#include "rows.h"
#include "views.h"

struct CrewMember {
  CardView card;
  int rest = 0;  // seconds until a fallen general leads again
  bool chosen = false;
};

struct CrewCell : Piece {
  static constexpr auto layout = "CrewCell";
  using Piece::Piece;
  void show(const CrewMember& member);
};

// Offers to bring a fallen general back for diamonds. `revived`: how often that was done today; each time costs more.
void offerRevival(Piece& screen, const std::string& cardUID, const std::function<int()>& revived);
