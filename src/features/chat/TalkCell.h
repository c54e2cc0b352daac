// A line of talk: who, and in a bubble what, on the left, or on the right for the player's own. It grows with its text.
#pragma once
#include "ChatDialog.h"
#include "rows.h"
#include "talk.pb.h"

struct Said {
  std::shared_ptr<const TalkMessageItem> item;
  std::string text;
  Size size;  // of the text in its bubble
};
struct SaidByMe : Said {};
using TalkLine = std::variant<Said, SaidByMe>;
TalkLine lineOf(const TalkMessageItem& item);

template <class Line> struct TalkCell : Piece {
  static constexpr auto layout = std::is_same_v<Line, SaidByMe> ? "ChatMineCell" : "ChatItemNode";
  using Piece::Piece;
  static float heightOf(const Line& line);
  void show(const Line& line);
};
