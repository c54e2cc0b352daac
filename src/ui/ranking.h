// Rows of a ranking: the place, who, from where, and with what. The first three let others look at their line-ups.
//   Rows<RankerCell> list = rows<RankerCell>("listNod");
//   std::vector<Ranker> lines;
#pragma once
#include "screen.h"

struct Ranker {
  int64_t rank = 0;
  std::string name;
  int level = 0;
  std::string from;            // a guild; "": none
  std::string score, unit;     // "18210", "伤害"
  int head = 0, honorID = 0;   // the card on the portrait, the honour item that colours its ring
  std::function<void()> look;  // none: no button
  bool me = false;             // the player's own row is lit
};

struct RankerCell : Piece {
  static constexpr auto layout = "RankerCell";
  explicit RankerCell(Layout& layout);
  void show(const Ranker& one);

 private:
  std::function<void()> look_;
};
