/*
 * Breaks pushed texts and pictures into parts that fit a frame's width and hangs them on line
 * nodes stacked downwards from 0. pushItem() has text() or image() cut the content into one part a
 * line, opens a new line before each part but the first, and places the parts. pendingPositionX_
 * lasts between pushes, so a piece goes on where the one before ended. The last entries of lines_
 * and bottoms_ belong together and are the open line.
 */
#include "framed_text.h"

#include "log.h"
#include "sprite.h"
#include "tap.h"

namespace legacy {
namespace {

// In UTF-8 the bytes after a character's first look like 10xxxxxx, so a Chinese character of three
// bytes counts once.
bool startsCharacter(char c) { return (uint8_t(c) & 0xC0) != 0x80; }
size_t characters(std::string_view text) { return size_t(std::ranges::count_if(text, startsCharacter)); }

}  // namespace

std::string_view clip(std::string_view text, size_t count) {
  size_t at = 0;
  // Counts down only where a character starts, so none is cut in half: "世a" with count 1 passes
  // bytes 0 to 2 and stops at byte 3.
  for (; at < text.size(); ++at)
    if (startsCharacter(text[at]) && count-- == 0) break;
  return text.substr(0, at);
}

FrameRichLabel::FrameRichLabel(float width, float defaultLineHeight)
    : frame_(std::make_shared<Node>()), width_(width), defaultLineHeight_(defaultLineHeight) {
  insertNewLine();
}

void FrameRichLabel::insertNewLine() {
  // With a line height of 30 the first bottom is -30; if that line grew to -50, the next starts at
  // -80.
  const float bottom = (bottoms_.empty() ? 0 : bottoms_.back()) - defaultLineHeight_;
  auto& line = frame_->add<Node>();
  line.setPosition(0, bottom);
  lines_.push_back(line.shared());
  bottoms_.push_back(bottom);
}

// Lines only grow.
void FrameRichLabel::place(const std::shared_ptr<Node>& part, float x) {
  part->setAnchor(anchor::bottomLeft);
  part->setPosition(x, 0);
  lines_.back()->addChild(part);
  // The line's top is the bottom of the line above, or 0. A part 50 high on a first line at -30
  // moves it to -50.
  const float top = bottoms_.size() > 1 ? bottoms_[bottoms_.size() - 2] : 0;
  bottoms_.back() = std::min(bottoms_.back(), top - part->height());
  lines_.back()->setY(bottoms_.back());
}

// How much fits on a line is reckoned from the average character, so a line may stand out a little.
FrameRichLabel::Parts FrameRichLabel::text(std::string_view text, const Formatter& format) {
  const TextStyle style{.size = format.size, .color = format.color};
  Parts parts;
  // x refers to the member itself, so setting it to 0 for a further line also sets where the next
  // push starts.
  for (float& x = pendingPositionX_;; x = 0) {
    auto whole = std::make_shared<Label>(text, style);
    const float room = width_ - x;
    if (whole->width() <= room) {
      x += whole->width();
      parts.push_back(text.empty() ? nullptr : whole);
      return parts;
    }
    // Ten characters 200 wide with room for 90 give 4.5, cut to 4. Room below 0 gives 0.
    auto count = size_t(std::max(0.f, float(characters(text)) * room / whole->width()));
    if (!count && x == 0) count = 1;  // a frame narrower than a character
    const auto fits = clip(text, count);
    parts.push_back(fits.empty() ? nullptr : std::make_shared<Label>(fits, style));
    text.remove_prefix(fits.size());
    if (text.empty()) {
      x += parts.back()->width();
      return parts;
    }
  }
}

FrameRichLabel::Parts FrameRichLabel::image(const std::string& path) {
  auto picture = Sprite::fromFile(path);
  Parts parts{picture};
  // The empty first part makes pushItem() open a line before it places the picture.
  if (width_ - pendingPositionX_ < picture->width()) {
    parts.insert(parts.begin(), nullptr);
    pendingPositionX_ = 0;
  }
  pendingPositionX_ += picture->width();
  print("insert image end PositionX:{}", pendingPositionX_);
  return parts;
}

void FrameRichLabel::pushItem(const std::string& content, const Formatter& format, Touched touched, int tag) {
  // Read before text() or image() moves the position on; only the first part starts here.
  const float start = pendingPositionX_;
  const Parts parts = format.type == Formatter::c_RichImage ? image(content) : text(content, format);
  for (size_t i = 0; i < parts.size(); ++i) {
    if (i) insertNewLine();
    if (!parts[i]) continue;
    place(parts[i], i ? 0 : start);
    if (format.underline.size > 0)
      parts[i]
          ->add<ColorLayer>(Size{parts[i]->width(), format.underline.size}, format.underline.color)
          .setY(-format.underline.offset);
    if (format.link)
      parts[i]->onTouch({.began = [touched, tag](Point) {
        if (!touched) return false;
        touched(tag);
        return true;
      }});
  }
}

void setClilckEventListener(RichLabel& label, std::string_view text, std::function<void(const RichRun&)> tapped) {
  const auto runs = parseString(text);
  // A child's tag is its run's index, so the text must be the one the label was made of; at()
  // throws for a tag beyond the runs.
  for (auto& piece : label.children()) onTap(*piece, [run = runs.at(size_t(piece->tag)), tapped] { tapped(run); });
}

}  // namespace legacy
