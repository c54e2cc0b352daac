#include "legible.h"

#include "control.h"
#include "list.h"

namespace {

constexpr float kSlack = 3, kBar = 30;   // a text may be higher than the bar it stands on

bool empty(const Rect& r) { return r.width <= 0 || r.height <= 0; }
bool holds(const Rect& outer, const Rect& inner) {
  return inner.x >= outer.x - kSlack && inner.y >= outer.y - kSlack && inner.right() <= outer.right() + kSlack &&
         inner.top() <= outer.top() + kSlack;
}

// What the letters cover: a line is higher than they are.
Rect inkOf(const Label& label) {
  Rect box = label.screenBox();
  if (label.lines().empty()) return {};
  const float unit = label.width() > 0 ? box.width / label.width() : 1;
  float width = 0;
  for (auto& line : label.lines()) width = std::max(width, line.width * label.style().size * unit);
  if (width < box.width) {
    const float across = label.align() == Align::left ? 0 : label.align() == Align::right ? 1 : 0.5f;
    box.x += (box.width - width) * across, box.width = width;
  }
  const float air = label.style().size * unit * 0.2f;
  return {box.x, box.y + air, box.width, box.height - 2 * air};
}

class Reader {
 public:
  std::vector<std::string> wrong;

  // `view`: what is seen here. Text may leave it along x or y where that can be scrolled.
  void read(Node& node, Rect view, bool scrollsX, bool scrollsY) {
    if (!node.visible() || node.opacity() == 0 || dynamic_cast<Clip*>(&node)) return;
    if (auto* scroller = dynamic_cast<Scroller*>(&node)) {
      view = view.intersection(node.screenBox());
      scrollsX = scroller->content().width() > node.width() + 1;
      scrollsY = dynamic_cast<ListView*>(&node) || scroller->content().height() > node.height() + 1;
    }
    auto child = node.children().begin();
    for (; child != node.children().end() && (*child)->z() < 0; ++child) read(**child, view, scrollsX, scrollsY);
    if (auto* label = dynamic_cast<Label*>(&node)) text(*label, view, scrollsX, scrollsY);
    if (dynamic_cast<NineSlice*>(&node) || dynamic_cast<Button*>(&node)) plate(node.screenBox().intersection(view));
    for (; child != node.children().end(); ++child) read(**child, view, scrollsX, scrollsY);
  }

 private:
  struct Seen {
    const Label* label;
    Rect ink;
  };
  void plate(const Rect& box) {
    if (empty(box)) return;
    std::erase_if(texts_, [&](const Seen& text) { return holds(box, text.ink); });   // it lies over them
    plates_.push_back(box);
  }
  void text(const Label& label, const Rect& view, bool scrollsX, bool scrollsY) {
    const Rect ink = inkOf(label);
    const Rect seen = ink.intersection(view);
    if (empty(ink) || empty(seen)) return;
    if (!scrollsX && seen.width < ink.width - kSlack) say(label, "is cut off at its side");
    if (!scrollsY && seen.height < ink.height - kSlack) say(label, "is cut off above or below");
    const Point middle{seen.x + seen.width / 2, seen.y + seen.height / 2};
    for (auto plate = plates_.rbegin(); plate != plates_.rend(); ++plate) {
      if (plate->height < kBar || !plate->contains(middle)) continue;
      if (!holds(*plate, seen))
        say(label, fmt::format("is larger than its plate of {:.0f} x {:.0f}", plate->width, plate->height));
      break;
    }
    for (auto& other : texts_) {
      const Rect both = other.ink.intersection(seen);
      if (both.width > kSlack && both.height > kSlack) say(label, "lies over \"" + other.label->text() + "\"");
    }
    texts_.push_back({&label, seen});
  }
  void say(const Label& label, const std::string& what) {
    const auto& name = label.name.empty() ? label.parent()->name : label.name;
    wrong.push_back(fmt::format("\"{}\" {} {}", label.text(), name, what));
  }
  std::vector<Rect> plates_;
  std::vector<Seen> texts_;
};

}  // namespace

std::vector<std::string> illegible(Node& root, Rect screen) {
  Reader reader;
  reader.read(root, screen, false, false);
  return reader.wrong;
}
