/*
 * Judges the texts and buttons of a node tree in two passes. Reader::read walks it in drawing
 * order and checks what is visible of each label against the plates and texts met so far,
 * forgetting those that something later covers. Reader::compare then paints the tree without the
 * remaining texts and measures each against the lightness behind it. It needs the list that read
 * leaves, so the order is fixed; both add their findings to `wrong`.
 */
#include "legible.h"

#include <SDL.h>

#include "control.h"
#include "list.h"
#include "painter.h"
#include "sprite.h"
#include "ui_keys.h"

namespace {

constexpr float kSlack = 3, kBar = 30;  // a text may be higher than the bar it stands on
constexpr float kBuilding = 150;        // a button as high is a picture: texts may stand before it
constexpr float kContrast = 1.4f;       // an outline makes up for less

// An intersection of boxes that only touch has a side of 0, and that counts as empty too.
bool empty(const Rect& r) { return r.width <= 0 || r.height <= 0; }
// The inner box may stick out by 3 on each side: one from -3 to 103 is still held by one from 0 to
// 100.
bool holds(const Rect& outer, const Rect& inner) {
  return inner.x >= outer.x - kSlack && inner.y >= outer.y - kSlack && inner.right() <= outer.right() + kSlack &&
         inner.top() <= outer.top() + kSlack;
}

// What the letters cover: a line is higher than they are.
Rect inkOf(const Label& label) {
  Rect box = label.screenBox();
  if (label.lines().empty()) return {};
  // Turns the label's units into screen units: a label 200 wide that is shown 100 wide gives 0.5.
  // Line widths are multiples of the font size, so a line of 5 at size 24 is then 60 wide.
  const float unit = label.width() > 0 ? box.width / label.width() : 1;
  float width = 0;
  for (auto& line : label.lines()) width = std::max(width, line.width * label.style().size * unit);
  if (width < box.width) {
    // The share of the free room that lies left of the letters. With 40 to spare, centred text
    // starts 20 further in and right-aligned text 40.
    const float across = label.align() == Align::left ? 0 : label.align() == Align::right ? 1 : 0.5f;
    box.x += (box.width - width) * across;
    box.width = width;
  }
  // Takes a fifth of the font size off above and below, 4 each at size 20.
  const float air = label.style().size * unit * 0.2f;
  return {box.x, box.y + air, box.width, box.height - 2 * air};
}

// Undoes the screen's gamma and weighs the channels as the eye does. The weights add up to 1, so
// black gives 0 and white 1.
float lightness(Color c) {
  const auto linear = [](uint8_t v) { return std::pow(float(v) / 255, 2.2f); };
  return 0.2126f * linear(c.r) + 0.7152f * linear(c.g) + 0.0722f * linear(c.b);
}
// Runs from 1 for equal lightness to 21 for black on white, 1.05 / 0.05. The 0.05 also prevents a
// division by zero.
float contrast(float a, float b) { return (std::max(a, b) + 0.05f) / (std::min(a, b) + 0.05f); }

struct Seen {
  Label* label;
  Rect ink;
};

// What the texts stand on: the picture without them, in small.
class Ground {
 public:
  // The picture is 320 wide whatever the screen: 640 x 960 is scaled by 0.5 to 320 x 480. Texts
  // are made transparent for the painting only, and their opacities are kept in the same order so
  // that each gets its own back.
  Ground(Node& root, const Rect& screen, const std::vector<Seen>& texts)
      : scale_(320 / screen.width), top_(screen.height) {
    std::vector<int> opacities;
    for (auto& text : texts) {
      opacities.push_back(text.label->opacity());
      text.label->setOpacity(0);
    }
    const auto canvas = Canvas::on(picture_.get());
    canvas->start();
    {
      // The negative scale turns the picture over, as nodes count y upwards and rows count
      // downwards: at 0.5, y 960 lands on row 0. The block ends the painter before the canvas is
      // finished.
      Painter painter(*canvas, {scale_, 0, 0, -scale_, 0, top_ * scale_});
      root.visit(painter);
    }
    canvas->finish();
    for (size_t i = 0; i < texts.size(); ++i) texts[i].label->setOpacity(opacities[i]);
  }
  float under(const Rect& ink) const {
    // Uses the same turned-over mapping, so the ink's top edge gives the first row. Parts outside
    // the picture are dropped, and if nothing is left the result is 0, as for black.
    const Area all =
        Area::inside({ink.x * scale_, (top_ - ink.top()) * scale_, ink.width * scale_, ink.height * scale_})
            .intersection({0, 0, picture_->w, picture_->h});
    float sum = 0;
    for (int y = all.y; y < all.bottom(); ++y) {
      // Rows are found through the pitch, since a surface may pad them beyond its width.
      const auto* row =
          reinterpret_cast<const uint32_t*>(static_cast<const char*>(picture_->pixels) + y * picture_->pitch);
      for (int x = all.x; x < all.right(); ++x) sum += lightness(Color::hex(row[x]));
    }
    return all.empty() ? 0 : sum / float(all.width * all.height);
  }

 private:
  // These must stay above picture_, whose initialiser uses both to work out its height; that is
  // rounded up, so 568.9 rows become 569.
  float scale_, top_;
  std::shared_ptr<SDL_Surface> picture_{
      SDL_CreateRGBSurfaceWithFormat(0, 320, int(std::ceil(top_* scale_)), 32, SDL_PIXELFORMAT_RGB888),
      SDL_FreeSurface};
};

class Reader {
 public:
  std::vector<std::string> wrong;
  Rect screen;

  void compare(Node& root, const Rect& screen) {
    if (texts_.empty()) return;
    const Ground ground(root, screen, texts_);
    for (auto& [label, ink] : texts_) {
      const auto& style = label->style();
      const float own = lightness(style.color);
      // An outline that stands out clearly from the letters makes them readable on any ground, so
      // the ground isn't looked at.
      if (style.outline && contrast(own, lightness(*style.outline)) > 3) continue;
      if (const float than = contrast(own, ground.under(ink)); than < kContrast)
        say(*label, fmt::format("can hardly be told from its ground: {:.1f}", than));
    }
  }

  // `view`: what is seen here. Text may leave it along x or y where that can be scrolled.
  void read(Node& node, Rect view, bool scrollsX, bool scrollsY) {
    // Returning here skips the children as well, so nothing inside a hidden node or a Clip is
    // judged.
    if (!node.visible() || node.opacity() == 0 || dynamic_cast<Clip*>(&node)) return;
    if (auto* scroller = dynamic_cast<Scroller*>(&node)) {
      view = view.intersection(node.screenBox());
      // An inner scroller replaces what the outer one allowed instead of adding to it. A ListView
      // counts as scrolling up and down even when its rows fit.
      scrollsX = scroller->content().width() > node.width() + 1;
      scrollsY = dynamic_cast<ListView*>(&node) || scroller->content().height() > node.height() + 1;
    }
    scrollsX |= node.screenBox().width > screen.width + kSlack;  // a chart, moved by the finger
    auto child = node.children().begin();
    // Children with a negative z are drawn before their parent and the others after it, so the
    // walk does the same. It relies on the children being sorted by z.
    for (; child != node.children().end() && (*child)->z() < 0; ++child) read(**child, view, scrollsX, scrollsY);
    if (auto* label = dynamic_cast<Label*>(&node)) text(*label, view, scrollsX, scrollsY);
    // Only a fully opaque sprite that covers the whole screen counts as a page.
    const bool isPage = dynamic_cast<Sprite*>(&node) && node.opacity() == 255 && holds(node.screenBox(), screen);
    if (isPage) {  // hides all before it
      texts_.clear();
      plates_.clear();
    }
    const auto* button = dynamic_cast<Button*>(&node);
    if (button && node.height() < kBuilding) whole(*button, view, scrollsX, scrollsY);
    if (dynamic_cast<NineSlice*>(&node) || (button && node.height() < kBuilding))
      plate(node, node.screenBox().intersection(view));
    for (; child != node.children().end(); ++child) read(**child, view, scrollsX, scrollsY);
  }

 private:
  void plate(const Node& node, const Rect& box) {
    if (empty(box)) return;
    // Only plates two levels below the notification panel are treated as notices. Texts are
    // reported before the next step forgets those that the plate covers entirely.
    if (node.parent() && node.parent()->parent() && node.parent()->parent()->name == kCCB_NotificationPanel) {
      for (auto& [label, ink] : texts_)
        if (const Rect both = ink.intersection(box); both.width > kSlack && both.height > kSlack)
          say(*label, "lies under the notices");
    }
    std::erase_if(texts_, [&](const Seen& text) { return holds(box, text.ink); });  // it lies over them
    plates_.push_back(box);
  }
  void whole(const Button& button, const Rect& view, bool scrollsX, bool scrollsY) {
    const Rect box = button.screenBox(), seen = box.intersection(view);
    // A button scrolled wholly out of view is no fault; one seen in part is, unless it can be
    // scrolled in that direction.
    if (empty(seen)) return;
    if ((!scrollsX && seen.width < box.width - kSlack) || (!scrollsY && seen.height < box.height - kSlack))
      wrong.push_back(fmt::format("the button {} is cut off", button.name));
  }
  void text(Label& label, const Rect& view, bool scrollsX, bool scrollsY) {
    const Rect ink = inkOf(label);
    const Rect seen = ink.intersection(view);
    if (empty(ink) || empty(seen)) return;
    if (!scrollsX && seen.width < ink.width - kSlack) say(label, "is cut off at its side");
    if (!scrollsY && seen.height < ink.height - kSlack) say(label, "is cut off above or below");
    const Point middle{seen.x + seen.width / 2, seen.y + seen.height / 2};
    // Goes back from the plate drawn last. The first that is at least 30 high and lies under the
    // text's middle decides, and plates beneath it are ignored.
    for (auto plate = plates_.rbegin(); plate != plates_.rend(); ++plate) {
      if (plate->height < kBar || !plate->contains(middle)) continue;
      if (!holds(*plate, seen))
        say(label, fmt::format("is larger than its plate of {:.0f} x {:.0f}", plate->width, plate->height));
      break;
    }
    for (auto& other : texts_) {
      // Texts must overlap by more than 3 both ways to be reported; 10 x 2 still passes.
      const Rect both = other.ink.intersection(seen);
      if (both.width > kSlack && both.height > kSlack) say(label, "lies over \"" + other.label->text() + "\"");
    }
    // Only the visible part is kept, so later plates, texts and the ground are compared with what
    // the player sees.
    texts_.push_back({&label, seen});
  }
  void say(const Label& label, const std::string& what) {
    // A label without a name is reported under its parent's, so it must have a parent.
    const auto& name = label.name.empty() ? label.parent()->name : label.name;
    wrong.push_back(fmt::format("\"{}\" {} {}", label.text(), name, what));
  }
  std::vector<Rect> plates_;
  std::vector<Seen> texts_;
};

}  // namespace

std::vector<std::string> illegible(Node& root, Rect screen) {
  Reader reader;
  // The screen has to be set before the walk, which uses it to recognise pages and nodes wider
  // than the display.
  reader.screen = screen;
  reader.read(root, screen, false, false);
  reader.compare(root, screen);
  return reader.wrong;
}
