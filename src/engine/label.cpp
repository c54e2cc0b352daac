#include "label.h"

#include "director.h"
#include "font.h"
#include "painter.h"
#include "pixels.h"

namespace {
bool isBold(const std::string& font) {
  return font.find("bold") != std::string::npos || font.find("Bold") != std::string::npos;
}

struct Character {
  char32_t code;
  float width;  // in em
};
using Characters = std::vector<Character>;

// Splits a text into its paragraphs.
std::vector<Characters> read(std::string_view text, bool bold) {
  std::vector<Characters> all(1);
  while (!text.empty()) {
    char32_t c = font::next(text);
    if (c == '\n') all.emplace_back();
    if (c == '\t') c = ' ';
    if ((c = font::seen(c, bold))) all.back().push_back({c, font::advance(c, bold)});
  }
  return all;
}

float widthOf(std::span<const Character> characters) {
  float sum = 0;
  for (auto& c : characters) sum += c.width;
  return sum;
}

// Chinese text breaks between any two characters, but a line doesn't begin with closing or end with opening
// punctuation; words of letters and digits stay whole.
bool mayBreak(char32_t before, char32_t after) {
  static constexpr std::u32string_view closing = U"，。、；：？！）》〉」』】〕〗”’…—～·％,.;:?!)]}%";
  static constexpr std::u32string_view opening = U"（《〈「『【〔〖“‘([{";
  if (before == ' ') return after != ' ';
  if (closing.find(after) != closing.npos || opening.find(before) != opening.npos) return false;
  constexpr char32_t chinese = 0x2e80;
  return before >= chinese || after >= chinese || closing.find(before) != closing.npos;
}

std::vector<std::span<const Character>> wrap(std::span<const Character> all, float width) {
  std::vector<std::span<const Character>> lines;
  size_t start = 0, chance = 0;
  float x = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    if (i > start && mayBreak(all[i - 1].code, all[i].code)) chance = i;
    x += all[i].width;
    if (x <= width + 0.001f || i == start || all[i].code == ' ') continue;
    const size_t end = chance > start ? chance : i;  // a word longer than the line is cut
    size_t seen = end;
    while (seen > start && all[seen - 1].code == ' ') --seen;
    lines.push_back(all.subspan(start, seen - start));
    start = end;
    x = widthOf(all.subspan(start, i + 1 - start));
  }
  lines.push_back(all.subspan(start));
  return lines;
}

// Cuts a line that is too wide, and adds the ending.
void cut(Characters& line, float width, const Characters& ending) {
  float whole = widthOf(line);
  if (whole <= width + 0.001f) return;
  for (whole += widthOf(ending); !line.empty() && whole > width; line.pop_back()) whole -= line.back().width;
  line.insert(line.end(), ending.begin(), ending.end());
}

constexpr float kWidestOutline = 8;
constexpr float kOverBox = 1.05f;  // a line has a little room above and below its letters
size_t renderings = 0;

// How much of the free room lies to the left of the text.
float shareLeft(Align align) { return align == Align::left ? 0 : align == Align::right ? 1 : 0.5f; }

// How much of each pixel the text covers.
struct Coverage {
  int width, height;
  std::vector<uint8_t> bytes = std::vector<uint8_t>(size_t(width) * height);
  void add(const SDL_Surface& line, int left, int top) {
    for (int y = std::max(0, -top); y < line.h && top + y < height; ++y) {
      const uint32_t* from = pixels::row(&line, y);
      uint8_t* to = &bytes[size_t(top + y) * width];
      for (int x = std::max(0, -left); x < line.w && left + x < width; ++x)
        to[left + x] = std::max(to[left + x], uint8_t(from[x] >> 24));
    }
  }
  // Grown by `radius` pixels on all sides, with soft edges.
  Coverage grown(float radius) const {
    Coverage out{width, height};
    const int reach = int(std::ceil(radius));
    for (int dy = -reach; dy <= reach; ++dy)
      for (int dx = -reach; dx <= reach; ++dx) {
        const int share = int(std::clamp(radius + 1 - std::hypot(float(dx), float(dy)), 0.f, 1.f) * 256);
        if (!share) continue;
        for (int y = std::max(0, -dy); y < std::min(height, height - dy); ++y) {
          const uint8_t* from = &bytes[size_t(y + dy) * width] + dx;
          uint8_t* to = &out.bytes[size_t(y) * width];
          for (int x = std::max(0, -dx), end = std::min(width, width - dx); x < end; ++x)
            to[x] = std::max(to[x], uint8_t(from[x] * share >> 8));
        }
      }
    return out;
  }
};
}  // namespace

Label::Label(std::string_view text, const TextStyle& style) : text_(text), style_(style) {
  Node::setColor(style.color);
  changed();
}

void Label::setText(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  changed();
}

void Label::setStyle(const TextStyle& style) {
  style_ = style;
  Node::setColor(style.color);
  changed();
}

void Label::setFontSize(float size) {
  if (size == style_.size) return;
  style_.size = size;
  changed();
}

void Label::setOutline(std::optional<Color> color, float width) {
  if (color == style_.outline && width == style_.outlineWidth) return;
  style_.outline = color;
  style_.outlineWidth = width;
  picture_.reset();
}

void Label::setColor(Color c) {
  if (c == style_.color) return;
  style_.color = c;
  Node::setColor(c);
  picture_.reset();
}

void Label::setAlign(Align h, VAlign v) {
  align_ = h;
  valign_ = v;
  changed();
}

void Label::setWrap(float width) {
  wrap_ = width;
  box_ = {};
  changed();
}

void Label::setBox(Size box) {
  box_ = box;
  wrap_ = box.width;
  changed();
}

void Label::changed() {
  picture_.reset();
  const bool bold = isBold(style_.font);
  auto paragraphs = read(text_, bold);
  fontSize_ = std::clamp(style_.size, 1.f, 500.f);
  if (fit_ > 0) {
    float longest = 0;
    for (auto& p : paragraphs) longest = std::max(longest, widthOf(p) * fontSize_);
    if (longest > fit_) {
      // Below half its size a text can't be read: it ends in "…" instead, a little larger. A number always stays whole.
      const bool isNumber = text_.find_first_not_of("0123456789,./+-% ") == std::string::npos;
      fontSize_ *= isNumber || fit_ >= longest / 2 ? fit_ / longest : 0.7f;
      for (auto& p : paragraphs) cut(p, fit_ / fontSize_, read("…", bold).front());
    }
  }
  float width = 0, height = 0;
  const auto breakLines = [&] {
    lines_.clear();
    width = 0;
    for (auto& paragraph : paragraphs)
      for (auto part : wrap(paragraph, wrap_ > 0 ? wrap_ / fontSize_ : 1e9f)) {
        Line line{{}, widthOf(part)};
        for (auto& c : part) font::append(line.text, c.code);
        width = std::max(width, line.width * fontSize_);
        lines_.push_back(std::move(line));
      }
    height = float(lines_.size()) * (font::lineHeight(bold) * fontSize_ + style_.lineSpacing) - style_.lineSpacing;
  };
  breakLines();
  while (box_.height > 0 && height > box_.height * kOverBox && fontSize_ > style_.size / 2) {
    fontSize_ *= 0.95f;
    breakLines();
  }
  const Size size{wrap_ > 0 ? wrap_ : width, box_.height > 0 ? box_.height : height};
  const float side = shareLeft(align_);
  const float up = valign_ == VAlign::bottom ? 0 : valign_ == VAlign::top ? 1 : 0.5f;
  block_ = {(size.width - width) * side, (size.height - height) * up, width, height};
  setSize(size);
}

size_t Label::rendered() { return renderings; }

void Label::render(float scale) {
  ++renderings;
  const bool bold = isBold(style_.font);
  const float outline = style_.outline ? std::max(std::min(style_.outlineWidth, kWidestOutline) * scale, 0.75f) : 0;
  const float side = shareLeft(align_);
  const int margin = int(std::ceil(outline)) + 2;
  constexpr int most = 16384, mostPixels = 1 << 25;  // a card takes no larger picture
  const auto pixelsOf = [&](float size) { return std::clamp(int(std::ceil(size * scale)) + 2 * margin, 1, most); };
  const int across = pixelsOf(block_.width);
  Coverage text{across, std::min(pixelsOf(block_.height), mostPixels / across)};
  const float step = font::lineHeight(bold) * fontSize_ + style_.lineSpacing;
  for (size_t i = 0; i < lines_.size() && float(i) * step * scale < float(text.height); ++i) {
    auto* line = font::line(lines_[i].text, bold, fontSize_ * scale);
    if (!line) continue;
    const float free = float(text.width - 2 * margin - line->w);
    text.add(*line, margin + int(std::lround(free * side)), margin + int(std::lround(float(i) * step * scale)));
    SDL_FreeSurface(line);
  }
  const Color c = style_.color, o = style_.outline.value_or(c);
  const Coverage around = outline > 0 ? text.grown(outline) : Coverage{0, 0};
  auto* picture = SDL_CreateRGBSurfaceWithFormat(0, text.width, text.height, 32, SDL_PIXELFORMAT_ARGB8888);
  if (!picture) return warnOnce("text of {} x {} pixels: {}", text.width, text.height, SDL_GetError());
  for (int y = 0; y < text.height; ++y) {
    uint32_t* row = pixels::row(picture, y);
    for (int x = 0; x < text.width; ++x) {
      const size_t at = size_t(y) * text.width + x;
      row[x] = pixels::solid(c.r, c.g, c.b, text.bytes[at]);
      if (outline > 0 && text.bytes[at] < 255)
        row[x] = pixels::over(row[x], pixels::solid(o.r, o.g, o.b, around.bytes[at]));
    }
  }
  if (picture_) director().keepUntilFrameEnd(picture_);  // the frame in progress may have drawn it
  picture_ = std::make_shared<Texture>(picture);
  pictureScale_ = scale;
  const float width = float(text.width) / scale, height = float(text.height) / scale, edge = float(margin) / scale;
  pictureAt_ = {block_.x - edge + (block_.width - width + 2 * edge) * side, block_.top() + edge - height, width,
                height};
}

void Label::draw(Painter& painter) {
  const float scale = painter.pixelScale();
  if (lines_.empty() || !(scale > 0.02f)) return;
  // While it grows or shrinks the picture at hand is stretched; it is made anew once the scale stands still.
  const bool still = scale == std::exchange(lastScale_, scale);
  const float change = pictureScale_ > 0 ? scale / pictureScale_ : 0;
  if (!picture_ || change > 1.5f || (still && std::abs(change - 1) > 0.002f)) render(std::min(scale, 16.f));
  if (!picture_) return;
  const Size pixels = picture_->size();
  painter.draw(picture_, {pictureAt_, {0, 0, pixels.width, pixels.height}, {}, opacity()});
}
