#include "layout_reader.h"

#include <charconv>

#include "director.h"
#include "files.h"

namespace {

using Document = std::shared_ptr<const pugi::xml_document>;

std::map<std::string, Document>& documents() {
  static std::map<std::string, Document> parsed;
  return parsed;
}

// nullptr when the file is missing or broken; a broken one is named.
Document document(const std::string& path) {
  auto [at, isNew] = documents().try_emplace(path);
  if (!isNew) return at->second;
  auto text = files().read(path);
  if (!text) return nullptr;
  auto doc = std::make_shared<pugi::xml_document>();
  auto result = doc->load_buffer(text->data(), text->size());
  if (!result) {
    warnOnce("{} is broken at byte {}: {}", path, result.offset, result.description());
    return nullptr;
  }
  return at->second = doc;
}

std::map<std::string, Layout::AttributeFn, std::less<>>& attributeFns() {
  static std::map<std::string, Layout::AttributeFn, std::less<>> fns;
  return fns;
}

struct Styles {
  std::map<std::string, Color, std::less<>> colours;
  std::map<std::string, TextStyle, std::less<>> texts;
  Document from;
};

const Styles& styles() {
  static Styles s;
  auto doc = document("style.xml");
  if (!doc || s.from == doc) return s;
  s = {};
  s.from = doc;
  auto root = doc->child("style");
  for (auto c : root.children("colour")) s.colours[c.attribute("name").value()] = Color::parse(c.attribute("value").value()).value_or(Color{});
  auto colour = [](const pugi::xml_attribute& a) -> std::optional<Color> {
    std::string_view name = a.value();
    if (name.empty()) return {};
    if (auto at = s.colours.find(name); at != s.colours.end()) return at->second;
    return Color::parse(name);
  };
  for (auto t : root.children("text")) {
    TextStyle style;
    style.font = t.attribute("bold").as_bool() ? "bold" : t.attribute("font").value();
    style.size = t.attribute("size").as_float(20);
    style.color = colour(t.attribute("colour")).value_or(Color{});
    style.outline = colour(t.attribute("outline"));
    style.outlineWidth = t.attribute("outline-width").as_float(1);
    style.lineSpacing = t.attribute("spacing").as_float(0);
    s.texts[t.attribute("name").value()] = style;
  }
  return s;
}

float toNumber(std::string_view text, float otherwise = 0) {
  while (!text.empty() && (text.front() == ' ' || text.front() == '+')) text.remove_prefix(1);
  float value;
  return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc{} ? value : otherwise;
}

// "12", "50%", "50%-20"
float length(std::string_view text, float whole) {
  auto percent = text.find('%');
  if (percent == std::string_view::npos) return toNumber(text);
  return toNumber(text.substr(0, percent)) / 100 * whole + toNumber(text.substr(percent + 1));
}

std::pair<std::string_view, std::string_view> halves(std::string_view text) {
  auto comma = text.find(',');
  return comma == std::string_view::npos ? std::pair{text, text} : std::pair{text.substr(0, comma), text.substr(comma + 1)};
}

std::optional<Point> anchorOf(const std::string& text) {
  static const std::map<std::string, Point> words = {
      {"centre", anchor::centre}, {"left", anchor::left}, {"right", anchor::right}, {"top", anchor::top}, {"bottom", anchor::bottom},
      {"topLeft", anchor::topLeft}, {"topRight", anchor::topRight}, {"bottomLeft", anchor::bottomLeft}, {"bottomRight", anchor::bottomRight}};
  if (text.empty()) return {};
  if (auto at = words.find(text); at != words.end()) return at->second;
  auto [x, y] = halves(text);
  return Point{toNumber(x), toNumber(y)};
}

void replaceAll(std::string& text, const std::string& what, const std::string& with) {
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) text.replace(at, what.size(), with);
}

std::string filled(std::string text, const std::vector<std::pair<std::string, std::string>>& scope) {
  if (text.find('{') == std::string::npos) return text;
  for (auto at = scope.rbegin(); at != scope.rend(); ++at) replaceAll(text, at->first, at->second);
  return text;
}

const std::set<std::string> kKinds = {"node", "sprite", "plate", "label", "button", "bar", "colour", "clip", "scroll", "list",
                                      "edit", "menu", "skeleton", "row", "column", "grid", "bottom", "centre", "top"};

}  // namespace

void Layout::onAttribute(const std::string& name, AttributeFn fn) { attributeFns()[name] = std::move(fn); }
void Layout::forgetFiles() { documents().clear(); }

const TextStyle& textStyle(std::string_view name) {
  static const TextStyle plain;
  auto& texts = styles().texts;
  if (auto at = texts.find(name); at != texts.end()) return at->second;
  if (!name.empty()) warnOnce("no text style \"{}\"", name);
  return plain;
}

Color styleColor(std::string_view name) {
  auto& colours = styles().colours;
  if (auto at = colours.find(name); at != colours.end()) return at->second;
  if (auto hex = Color::parse(name)) return *hex;
  warnOnce("no colour \"{}\"", name);
  return {};
}

LayoutReader::Attributes::Attributes(const pugi::xml_node& element, const Scope& scope) {
  for (auto a : element.attributes()) over(a, scope);
}
void LayoutReader::Attributes::over(const pugi::xml_attribute& a, const Scope& scope) { set(a.name(), filled(a.value(), scope)); }
void LayoutReader::Attributes::set(const std::string& name, std::string value) {
  replaceAll(value, "\\n", "\n");
  if (value.empty() || value == "${size}") values_.erase(name);   // a part's parameter that wasn't given
  else values_[name] = std::move(value);
}
std::string LayoutReader::Attributes::text(const char* name, const std::string& otherwise) {
  asked_.insert(name);
  auto at = values_.find(name);
  return at == values_.end() ? otherwise : at->second;
}
float LayoutReader::Attributes::number(const char* name, float otherwise) { return toNumber(text(name), otherwise); }
Size LayoutReader::Attributes::size(const char* name, Size parent, Size otherwise) {
  auto value = text(name);
  if (value.empty()) return otherwise;
  auto [w, h] = halves(value);
  return {length(w, parent.width), length(h, parent.height)};
}
std::optional<Point> LayoutReader::Attributes::point(const char* name) {
  auto value = text(name);
  if (value.empty()) return {};
  auto [x, y] = halves(value);
  return Point{toNumber(x), toNumber(y)};
}
std::map<std::string, std::string> LayoutReader::Attributes::left() const {
  auto rest = values_;
  for (auto& name : asked_) rest.erase(name);
  return rest;
}

void LayoutReader::read() {
  Size screen = display().PreferredUISize;
  out_.root_ = std::make_shared<Node>(screen);
  out_.root_->name = out_.name_;
  out_.root_->setAnchor(anchor::bottomLeft);
  auto doc = document("layouts/" + out_.name_ + ".xml");
  auto root = doc ? doc->child("layout") : pugi::xml_node();
  if (!root) {
    out_.missing_ = true;
    return out_.problem("no such layout");
  }
  Scope scope;
  Attributes a(root, scope);
  out_.root_->setSize(a.size("size", screen, screen));
  sheets(a.text("sheets"));
  for (auto& [name, value] : a.left()) out_.problem("unknown attribute " + name);
  children(root, *out_.root_, scope, nullptr);
  for (auto t : root.children("timeline")) timeline(t);
}

void LayoutReader::sheets(const std::string& names) {
  size_t from = 0;
  while (from < names.size()) {
    auto to = std::min(names.find(' ', from), names.size());
    if (auto name = names.substr(from, to - from); !name.empty()) {
      if (name.find('/') == std::string::npos) name = "newCcbResources/" + name;
      name += ".plist";
      frames().load(name);
      out_.sheets_.push_back(name);
    }
    from = to + 1;
  }
}

void LayoutReader::children(const pugi::xml_node& parentElement, Node& parent, const Scope& scope, const Use* use) {
  for (auto child : parentElement.children())
    if (child.type() == pugi::node_element) element(child, parent, scope, use);
}

void LayoutReader::element(const pugi::xml_node& e, Node& parent, const Scope& scope, const Use* use) {
  std::string kind = e.name();
  if (kind == "timeline") return;
  if (kind == "slot") {
    if (use) children(use->element, parent, *use->scope, use->outer);
    return;
  }
  if (kind == "repeat") {
    Attributes a(e, scope);
    int from = int(a.number("from", 1)), count = int(a.number("count"));
    for (int i = from; i < from + std::min(count, 1000); ++i) {
      auto inner = scope;
      inner.emplace_back("{i}", std::to_string(i));
      children(e, parent, inner, use);
    }
    return;
  }
  if (!kKinds.contains(kind)) return part(e, parent, scope, use);
  Attributes a(e, scope);
  build(kind, e, a, parent, scope, use);
}

void LayoutReader::part(const pugi::xml_node& e, Node& parent, const Scope& scope, const Use* use) {
  std::string kind = e.name();
  auto doc = document("layouts/parts/" + kind + ".xml");
  auto definition = doc ? doc->child("part") : pugi::xml_node();
  if (!definition) return out_.problem("unknown element " + kind);
  if (depth_ > 20) return out_.problem("part " + kind + " holds itself");
  Scope inner;
  for (auto parameter : definition.attributes()) {
    auto given = e.attribute(parameter.name());
    inner.emplace_back("${" + std::string(parameter.name()) + "}", filled(given ? given.value() : parameter.value(), scope));
  }
  Use here{e, &scope, use};
  ++depth_;
  auto root = definition.first_child();
  while (root && root.type() != pugi::node_element) root = root.next_sibling();
  bool single = root && !root.next_sibling() && kKinds.contains(root.name());
  auto& element = single ? root : definition;
  Attributes a = single ? Attributes(root, inner) : Attributes(pugi::xml_node(), inner);
  for (auto attribute : e.attributes())
    if (!definition.attribute(attribute.name())) a.over(attribute, scope);
  if (!a.has("size")) a.set("size", filled("${size}", inner));   // the part's size is its root's, unless that says otherwise
  build(single ? root.name() : "node", element, a, parent, inner, &here);
  --depth_;
}

void LayoutReader::build(const std::string& kind, const pugi::xml_node& e, Attributes& a, Node& parent, const Scope& scope, const Use* use) {
  auto node = make(kind, a, parent.size());
  Node* holder = node.get();
  if (auto* scroll = dynamic_cast<ScrollView*>(node.get())) holder = &scroll->content();
  children(e, *holder, scope, use);
  if (kind == "row" || kind == "column" || kind == "grid") arrange(kind, a, *node);
  common(a, *node, parent);
  parent.addChild(node, node->z(), node->tag);
  for (auto& [name, value] : a.left()) {
    if (auto fn = attributeFns().find(name); fn != attributeFns().end()) fn->second(out_, *node, value);
    else out_.problem(fmt::format("<{}> has no attribute {}", kind, name));
  }
}

std::shared_ptr<Node> LayoutReader::make(const std::string& kind, Attributes& a, Size parent) {
  Size size = a.size("size", parent);
  auto style = [&](const char* otherwise) {
    TextStyle s = textStyle(a.text("style", otherwise));
    s.size = a.number("font-size", s.size);
    if (auto outline = a.text("outline"); !outline.empty()) {
      if (outline == "none") s.outline.reset();
      else s.outline = styleColor(outline);
    }
    return s;
  };
  auto picture = [&](Sprite& sprite) {
    if (auto file = a.text("file"); !file.empty()) sprite.setFrame(frames().file(file));
    if (auto frame = a.text("frame"); !frame.empty()) sprite.setFrame(frames().orPlaceholder(frame));
    auto flip = a.text("flip");
    sprite.setFlip(flip.find('x') != std::string::npos, flip.find('y') != std::string::npos);
    sprite.setGrey(a.flag("grey"));
    if (a.text("blend") == "add") sprite.setBlend(Blend::add);
  };

  if (kind == "sprite") {
    auto node = std::make_shared<Sprite>();
    picture(*node);
    if (size.width > 0 && node->width() > 0) node->setScale(size.width / node->width(), size.height / node->height());
    return node;
  }
  if (kind == "plate") {
    auto node = std::make_shared<NineSlice>("");
    picture(*node);
    if (size.width > 0) node->setSize(size);
    return node;
  }
  if (kind == "bar") {
    auto node = std::make_shared<Bar>();
    picture(*node);
    node->setPercent(a.number("percent", 100));
    return node;
  }
  if (kind == "label") {
    auto s = style("body");
    if (auto colour = a.text("colour"); !colour.empty()) s.color = styleColor(colour);
    auto node = std::make_shared<Label>(a.text("text"), s);
    auto align = a.text("align", "centre"), valign = a.text("valign", "middle");
    node->setAlign(align == "left" ? Align::left : align == "right" ? Align::right : Align::centre,
                   valign == "top" ? VAlign::top : valign == "bottom" ? VAlign::bottom : VAlign::middle);
    if (align != "centre") node->setAnchor(align == "left" ? anchor::left : anchor::right);
    if (a.has("wrap")) node->setWrap(a.number("wrap"));
    if (a.has("box")) node->setBox(a.size("box", parent));
    if (a.has("fit")) node->setFit(a.number("fit"));
    return node;
  }
  if (kind == "button") {
    auto frame = a.text("frame"), pressed = a.text("pressed"), disabled = a.text("disabled");
    auto node = size.width > 0 ? Button::nineSlice(frame, size) : std::make_shared<Button>(frame);
    if (!pressed.empty()) node->setPressedFrame(pressed);
    if (!disabled.empty()) node->setDisabledFrame(disabled);
    auto s = style("button");
    if (auto colour = a.text("colour"); !colour.empty()) s.color = styleColor(colour);
    if (auto text = a.text("text"); !text.empty()) {
      node->caption().setStyle(s);
      node->setCaption(text);
    }
    if (a.flag("selected")) node->setSelected(true);
    if (a.flag("disabled-state")) node->setEnabled(false);
    return node;
  }
  if (kind == "colour") return std::make_shared<ColorLayer>(size, styleColor(a.text("colour", "#000000")));
  if (kind == "clip") {
    auto node = std::make_shared<Clip>(a.text("mask"));
    node->setSize(size.width > 0 ? size : node->mask().size());
    node->mask().setPosition(node->width() / 2, node->height() / 2);
    auto scale = a.point("mask-scale").value_or(Point{1, 1});
    node->mask().setScale(scale.x, scale.y);
    node->setInverted(a.flag("inverted"));
    return node;
  }
  if (kind == "scroll") {
    auto node = std::make_shared<ScrollView>(size, a.text("direction") != "horizontal");
    node->setContentSize(a.size("content", size, size));
    return node;
  }
  if (kind == "list") return std::make_shared<ListView>(size);
  if (kind == "edit") {
    auto node = std::make_shared<EditBox>(a.text("frame", "edit_bg.png"), size);
    node->setStyle(style("edit"));
    node->setPlaceholder(a.text("placeholder"));
    node->setMasked(a.flag("masked"));
    node->setMaxLength(int(a.number("max")));
    return node;
  }
  if (kind == "menu") return std::make_shared<Menu>(size);
  if (kind == "skeleton") {
    auto node = std::make_shared<Skeleton>(a.text("export"));
    if (auto play = a.text("play"); !play.empty()) node->play(play);
    return node;
  }
  auto node = std::make_shared<Node>(size);
  if (kind == "bottom" || kind == "centre" || kind == "top") {
    float extra = std::max(0.f, parent.height - 960);
    node->setAnchor(anchor::bottomLeft);
    node->setSize({640, 960});
    node->setY(kind == "top" ? extra : kind == "centre" ? extra / 2 : 0);
  }
  return node;
}

void LayoutReader::common(Attributes& a, Node& node, Node& parent) {
  node.name = a.text("name");
  if (!node.name.empty()) out_.outlets_[node.name] = &node;
  if (auto point = anchorOf(a.text("anchor"))) node.setAnchor(*point);
  if (a.has("x")) node.setX(node.x() + length(a.text("x"), parent.width()));
  if (a.has("y")) node.setY(node.y() + length(a.text("y"), parent.height()));
  if (auto scale = a.point("scale")) node.setScale(node.scaleX() * scale->x, node.scaleY() * scale->y);
  if (a.has("rotation")) node.setRotation(a.number("rotation"));
  if (a.has("opacity")) node.setOpacity(int(a.number("opacity")));
  if (auto colour = a.text("colour"); !colour.empty() && !dynamic_cast<Button*>(&node)) node.setColor(styleColor(colour));
  if (a.has("z")) node.setZ(int(a.number("z")));
  if (a.has("tag")) node.tag = int(a.number("tag"));
  if (a.flag("hidden")) node.setVisible(false);
  if (a.flag("cascade")) node.setCascade(true);
  auto stretch = a.text("stretch");
  if (stretch == "full") stretchSprite(node);
  else if (stretch == "list") stretchList(node);
  else if (!stretch.empty()) out_.problem("stretch=" + stretch);
}

// Places children one after another by the boxes they fill; their own x and y shift them.
void LayoutReader::arrange(const std::string& kind, Attributes& a, Node& box) {
  float gap = a.number("gap");
  auto align = a.text("align", "centre");
  Size cell = a.size("cell", box.size());
  int columns = kind == "row" ? 10000 : kind == "column" ? 1 : std::max(1, int(a.number("columns", 1)));
  auto boxOf = [&](const Node& n) { return cell.width > 0 ? cell : Size{n.width() * n.scaleX(), n.height() * n.scaleY()}; };
  auto children = box.children();

  struct Line {
    std::vector<Node*> nodes;
    Size size;
  };
  std::vector<Line> lines;
  for (auto& child : children) {
    if (lines.empty() || int(lines.back().nodes.size()) == columns) lines.emplace_back();
    auto& line = lines.back();
    Size s = boxOf(*child);
    line.size.width += s.width + (line.nodes.empty() ? 0 : gap);
    line.size.height = std::max(line.size.height, s.height);
    line.nodes.push_back(child.get());
  }
  Size whole;
  for (auto& line : lines) {
    whole.width = std::max(whole.width, line.size.width);
    whole.height += line.size.height + (&line == &lines.front() ? 0 : gap);
  }
  box.setSize(whole);
  float across = align == "left" || align == "bottom" ? 0 : align == "right" || align == "top" ? 1 : 0.5f;
  float y = whole.height;
  for (auto& line : lines) {
    // A column aligns its children left or right, a row bottom or top; a grid's last line starts at the left.
    float x = kind == "column" ? (whole.width - line.size.width) * across : 0;
    for (Node* n : line.nodes) {
      Size s = boxOf(*n), own{n->width() * n->scaleX(), n->height() * n->scaleY()};
      float up = (line.size.height - s.height) * (kind == "row" ? across : 0.5f);
      Point middle{x + s.width / 2, y - line.size.height + up + s.height / 2};
      n->moveBy(middle.x + (n->anchor().x - 0.5f) * own.width, middle.y + (n->anchor().y - 0.5f) * own.height);
      x += s.width + gap;
    }
    y -= line.size.height + gap;
  }
}

void LayoutReader::timeline(const pugi::xml_node& e) {
  Timeline timeline;
  timeline.loop = e.attribute("loop").as_bool();
  for (auto t : e.children("track")) {
    std::string name = t.attribute("node").value();
    Node* node = out_.find(name);
    if (!node) {
      out_.problem("timeline moves no node " + name);
      continue;
    }
    std::vector<Timeline::Key> keys;
    for (auto k : t.children("key")) {
      Attributes a(k, {});
      Timeline::Key key;
      key.time = a.number("t");
      key.position = a.point("position");
      key.scale = a.point("scale");
      if (a.has("rotation")) key.rotation = a.number("rotation");
      if (a.has("opacity")) key.opacity = int(a.number("opacity"));
      if (a.has("visible")) key.visible = a.flag("visible");
      key.frame = a.text("frame");
      timeline.length = std::max(timeline.length, key.time);
      keys.push_back(std::move(key));
    }
    timeline.tracks.emplace_back(node->shared(), std::move(keys));
  }
  out_.timelines_[e.attribute("name").value()] = std::move(timeline);
}
