#include "rich_label.h"

#include "action.h"
#include "sprite.h"

namespace {

constexpr auto npos = std::string_view::npos;

// Finds the bracket that closes the one at `at`, or npos.
size_t closing(std::string_view text, size_t at) {
  int depth = 0;
  for (size_t i = at; i < text.size(); ++i) {
    if (text[i] == '[') ++depth;
    if (text[i] == ']' && --depth == 0) return i;
  }
  return npos;
}

// "color=ff0000 image=jinbi.png": the first key is the tag's name.
std::string_view readTag(std::string_view tag, RichRun& run) {
  std::string_view name;
  while (!tag.empty()) {
    const auto attribute = tag.substr(0, tag.find(' '));
    tag.remove_prefix(std::min(tag.size(), attribute.size() + 1));
    const size_t equals = attribute.find('=');
    if (equals == npos) continue;
    const auto key = attribute.substr(0, equals);
    auto value = attribute.substr(equals + 1);
    value = value.substr(0, value.find('='));
    if (name.empty()) name = key;
    if (key == "color") run.color = tagColor(value);
    if (key == "image") run.image = value;
  }
  return name;
}

// Removes control characters, which labels don't show.
std::string clean(const std::string& text) {
  const Label label(text);
  std::string all;
  for (auto& line : label.lines()) all += line.text;
  return all;
}

// How wide the texts of a row may be. It counts thirds of a character, and keeps a little room for each.
float room(float rowWidth, float size) { return std::floor(rowWidth / std::ceil((size + 2) / 3)) * size / 3; }

std::shared_ptr<Node> picture(const std::string& frame, Size size) {
  auto sprite = std::make_shared<Sprite>();
  sprite->setFrame(frames().orPlaceholder(frame));
  sprite->setScale(size.width / sprite->width(), size.height / sprite->height());
  sprite->run(act::forever(act::sequence(act::moveBy(0.5, {0, 2}), act::moveBy(0.5, {0, -2}))));
  return sprite;
}

}  // namespace

Color tagColor(std::string_view value) {
  if (value.size() != 6) return {};
  uint32_t rgb = 0;
  for (const char c : value) {
    const auto digit = std::string_view("0123456789abcdef").find(char(std::tolower(c)));
    if (digit == npos) print("Wrong color value.");
    rgb = rgb * 16 + (digit == npos ? 0 : uint32_t(digit));
  }
  return Color::hex(rgb);
}

std::string plainText(std::string_view text) {
  std::string plain;
  for (const char c : text) {
    if (c == '[') plain += "［";
    else if (c == ']') plain += "］";
    else plain += c;
  }
  return plain;
}

std::vector<RichRun> parseString(std::string_view text) {
  std::vector<RichRun> runs;
  bool tagged = false;
  for (size_t at = text.find('['); at != npos; at = text.find('[', at)) {
    const size_t end = closing(text, at);
    if (end == npos || text[at + 1] == '/') {
      ++at;
      continue;
    }
    tagged = true;
    RichRun run;
    const auto name = readTag(text.substr(at + 1, end - at - 1), run);
    at = end + 1;
    if (name.empty()) continue;
    const auto close = fmt::format("[/{}]", name);
    const size_t stop = std::min(text.find(close, at), text.size());
    run.text = text.substr(at, stop - at);
    runs.push_back(std::move(run));
    at = std::min(stop + close.size(), text.size());
  }
  if (!tagged && !text.empty()) runs.push_back({std::string(text)});
  return runs;
}

RichLabel::RichLabel(std::string_view text, float rowWidth, const TextStyle& style)
    : rowWidth_(rowWidth), style_(style) {
  setAnchor(anchor::topLeft);
  setText(text);
}

void RichLabel::setText(std::string_view text) {
  removeAllChildren();
  widest_ = 0;
  const auto runs = parseString(text);
  std::string whole;
  std::vector<size_t> ends;  // where each run ends in it
  for (auto& run : runs) ends.push_back((whole += clean(run.text)).size());
  Label rows(whole, style_);
  rows.setWrap(room(rowWidth_, style_.size));
  setSize(whole.empty() ? Size{} : rows.size());
  const float pitch = rows.height() / float(rows.lines().size());
  Point place{0, height() - pitch / 2};
  size_t at = 0, run = 0;
  for (auto& row : rows.lines()) {
    at = whole.find(row.text, at);  // the spaces at a row's end are gone
    for (const size_t end = at + row.text.size(); at < end;) {
      while (ends[run] <= at) ++run;
      const size_t stop = std::min(end, ends[run]);
      place.x += put(runs[run], whole.substr(at, stop - at), place);
      children().back()->tag = int(run);
      at = stop;
    }
    widest_ = std::max(widest_, place.x);
    place = {0, place.y - pitch};
  }
}

void RichLabel::fitInto(Size room) {
  if (!children().empty()) setScale(std::min({1.f, room.width / widest_, room.height / height()}));
}

float RichLabel::put(const RichRun& run, const std::string& text, Point place) {
  TextStyle style = style_;
  if (run.color) style.color = *run.color;
  auto node = std::static_pointer_cast<Node>(std::make_shared<Label>(text, style));
  const float width = node->width();
  if (!run.image.empty()) node = picture(run.image, {width, style.size});
  node->setPosition(place.x + width / 2, place.y);
  addChild(node);
  return width;
}
