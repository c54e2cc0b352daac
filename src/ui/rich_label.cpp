#include "rich_label.h"

#include "action.h"
#include "sprite.h"

namespace {

constexpr auto npos = std::string_view::npos;

// Where the bracket at `at` is balanced; npos: nowhere.
size_t closing(std::string_view text, size_t at) {
  int depth = 0;
  for (size_t i = at; i < text.size(); ++i) {
    if (text[i] == '[') ++depth;
    if (text[i] == ']' && --depth == 0) return i;
  }
  return npos;
}

Color colorOf(std::string_view value) {
  if (value.size() != 6) return {};
  uint32_t rgb = 0;
  for (const char c : value) {
    const auto digit = std::string_view("0123456789abcdef").find(char(std::tolower(c)));
    if (digit == npos) print("Wrong color value.");
    rgb = rgb * 16 + (digit == npos ? 0 : uint32_t(digit));
  }
  return Color::hex(rgb);
}

// "color=ff0000 image=jinbi.png": the first key is the tag's name.
std::string_view readTag(std::string_view tag, RichRun& run) {
  std::string_view name;
  while (!tag.empty()) {
    const auto attribute = tag.substr(0, tag.find(' '));
    tag.remove_prefix(std::min(tag.size(), attribute.size() + 1));
    const size_t equals = attribute.find('=');
    if (equals == npos) continue;
    const auto key = attribute.substr(0, equals), rest = attribute.substr(equals + 1), value = rest.substr(0, rest.find('='));
    if (name.empty()) name = key;
    if (key == "color") run.color = colorOf(value);
    if (key == "image") run.image = value;
  }
  return name;
}

std::vector<std::string_view> characters(std::string_view text) {
  std::vector<std::string_view> all;
  while (!text.empty()) {
    const auto lead = uint8_t(text[0]);
    const size_t size = lead < 0xc0 || lead > 0xf7 ? 1 : lead < 0xe0 ? 2 : lead < 0xf0 ? 3 : 4;
    all.push_back(text.substr(0, size));
    text.remove_prefix(std::min(size, text.size()));
  }
  return all;
}

std::shared_ptr<Node> picture(const RichRun& run, Size size) {
  auto sprite = std::make_shared<Sprite>();
  sprite->setFrame(frames().orPlaceholder(run.image));
  sprite->setScale(size.width / sprite->width(), size.height / sprite->height());
  sprite->run(act::forever(act::sequence(act::moveBy(0.5, {0, 2}), act::moveBy(0.5, {0, -2}))));
  return sprite;
}

}  // namespace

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

RichLabel::RichLabel(std::string_view text, float rowWidth, const TextStyle& style) : rowWidth_(rowWidth), style_(style) {
  setAnchor(anchor::topLeft);
  setText(text);
}

// Rows are counted in thirds of a character, each a little wider than it is drawn.
float RichLabel::room() const {
  const float third = std::ceil((style_.size + 2) / 3);
  return std::floor(rowWidth_ / third) * style_.size / 3;
}

void RichLabel::setText(std::string_view text) {
  removeAllChildren();
  const float lineHeight = Label("国", style_).height(), room = this->room();
  std::vector<std::pair<std::shared_ptr<Node>, int>> pieces;
  int row = 0;
  float x = 0, widest = 0;
  for (const RichRun& run : parseString(text)) {
    std::string piece;
    float width = 0;
    const auto put = [&] {
      if (piece.empty()) return;
      TextStyle style = style_;
      if (run.color) style.color = *run.color;
      auto label = std::make_shared<Label>(piece, style);
      const Size size{label->width(), lineHeight};
      auto node = run.image.empty() ? std::static_pointer_cast<Node>(label) : picture(run, size);
      node->setPosition(x + size.width / 2, 0);
      pieces.emplace_back(node, row);
      x += size.width;
      widest = std::max(widest, x);
      piece.clear();
      width = 0;
    };
    for (const auto character : characters(run.text)) {
      if (character.size() == 1 && uint8_t(character[0]) < ' ') continue;
      const float w = Label::characterWidth(character, style_.size, style_.font);
      if (x + width + w > room + 0.01f && x + width > 0) {
        put();
        ++row;
        x = 0;
      }
      piece += character;
      width += w;
    }
    put();
  }
  setSize({widest, pieces.empty() ? 0 : lineHeight * float(row + 1)});
  for (auto& [node, line] : pieces) {
    node->setY(height() - lineHeight * (float(line) + 0.5f));
    addChild(node);
  }
}
