#include "TalkCell.h"

#include "data_center.h"
#include "font.h"
#include "icons.h"
#include "label.h"
#include "layout.h"

namespace {

constexpr float kWidest = 340;             // the text
constexpr float kAbove = 30, kBelow = 14;  // between the bubble and the next rows
constexpr float kTail = 32;                // of the bubble, with the rim on that side
constexpr Size kRim{kTail + 18, 26};       // the bubble around its text
constexpr int kLongest = 200;              // characters of a line that somebody else's game let through

// Makes one paragraph of what somebody wrote: line breaks become blanks, and a very long text is cut.
std::string paragraph(std::string_view text) {
  std::string all;
  for (int n = 0; !text.empty(); ++n) {
    if (n == kLongest) return all + "…";
    const char32_t c = font::next(text);
    font::append(all, c < ' ' ? ' ' : c);
  }
  return all;
}

}  // namespace

TalkLine lineOf(const TalkMessageItem& item) {
  Said line{std::make_shared<TalkMessageItem>(item), paragraph(item.msg()), {}};
  Label label(line.text, textStyle("row"));
  label.setWrap(kWidest);
  float widest = 0;
  for (auto& row : label.lines()) widest = std::max(widest, row.width);
  line.size = {widest * label.style().size + 1, label.height()};
  if (item.fromplayeruid() == dataCenter().playerUID()) return SaidByMe{line};
  return line;
}

template <class Line> float TalkCell<Line>::heightOf(const Line& line) {
  return std::max(84.f, kAbove + line.size.height + kRim.height + kBelow);
}

template <class Line> void TalkCell<Line>::show(const Line& line) {
  constexpr bool mine = std::is_same_v<Line, SaidByMe>;
  const float height = heightOf(line);
  node().setSize({node().width(), height});
  ui.get<Node>("topNod").setY(height);
  const auto who = Talker::of(*line.item);
  ui.get<Label>("nameTTF").setText(fmt::format("Lv.{} {}", who.level, who.name));
  auto& text = ui.get<Label>("textTTF");
  text.setText(line.text);
  ui.get<Node>("bubbleSpr").setSize({line.size.width + kRim.width, line.size.height + kRim.height});
  if (mine) text.setX(ui.get<Node>("bubbleSpr").x() - line.size.width - kTail);
  auto& head = ui.get<Node>("headNod");
  showHead(head, who.headID, 68);
  if constexpr (!mine) onTap(head, [who] { gameUI().openOrGet<ChatDialog>().show(who); });
}

template struct TalkCell<Said>;
template struct TalkCell<SaidByMe>;

namespace {
const RegisterPiece<TalkCell<Said>> theirs;
const RegisterPiece<TalkCell<SaidByMe>> mine;
}  // namespace
