#include "ranking.h"

#include "icons.h"

RankerCell::RankerCell(Layout& layout) : Piece(layout) {
  button("checkMBn", [this] { look_(); });
}

void RankerCell::show(const Ranker& one) {
  constexpr int kLookedAt = 3;
  showIcon(outlet("numNod"), {rankBadge(one.rank)});
  showHead(outlet("headiconNod"), one.head, 68, one.honorID);
  ui.get<Label>("nameBTF").setText(one.name);
  ui.get<Label>("lvBTF").setText(fmt::format("Lv.{}{}", one.level, one.from.empty() ? "" : "  " + one.from));
  ui.get<Label>("scoreBTF").setText(one.score);
  ui.get<Label>("unitBTF").setText(one.unit);
  ui.get<Sprite>("rowSpr").setFrame(one.me ? "row_on.png" : "row.png");
  look_ = one.look;
  ui.get<Button>("checkMBn").setVisible(look_ && one.rank >= 1 && one.rank <= kLookedAt);
}

static const RegisterPiece<RankerCell> registered;
