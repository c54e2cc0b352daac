// What a piece of gear brings, line by line: on its own panel and where it is sold.
//   Rows<GainRow, GainNote> gains = rows<GainRow, GainNote>("gainsNod");
//   gains.show(linesOf(gear));
#pragma once
#include "screen.h"
#include "table.h"

struct GainLine {
  std::string name, value;
};
using GearLines = std::vector<std::variant<GainLine, std::string>>;  // a text is a note

struct GainRow : Piece {
  static constexpr auto layout = "GainRow";
  using Piece::Piece;
  Label& nameTTF = outlet("nameTTF");
  Label& valueTTF = outlet("valueTTF");
  void show(const GainLine& line);
};

struct GainNote : Piece {
  static constexpr auto layout = "GainNote";
  using Piece::Piece;
  void show(const std::string& note) { ui.get<Label>("noteTTF").setText(note); }
};

// What the piece gives besides its main attribute: to anybody, to one race, and to the heroes it was made for.
GearLines linesOf(const Row& gear, int color = 0);
// The suit's name, its pieces, and what two, three and four of them bring, from `top` down.
void showGearSet(Layout& ui, const Row& set, float top);
