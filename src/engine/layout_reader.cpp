#include "layout_reader.h"

#include "director.h"

namespace {
// Far more than any screen has: a broken file must not take all memory.
constexpr int kMostElements = 20'000, kDeepest = 60;

std::map<std::string, Layout::AttributeFn, std::less<>>& attributeFns() {
  static std::map<std::string, Layout::AttributeFn, std::less<>> fns;
  return fns;
}
}  // namespace

void Layout::onAttribute(const std::string& name, AttributeFn fn) { attributeFns()[name] = std::move(fn); }

void LayoutReader::read() {
  Size screen = display().PreferredUISize;
  out_.root_ = std::make_shared<Node>(screen);
  out_.root_->name = out_.name_;
  out_.root_->setAnchor(anchor::bottomLeft);
  auto doc = xmlFile("layouts/" + out_.name_ + ".xml");
  auto root = doc ? doc->child("layout") : pugi::xml_node();
  if (!root) return out_.problem("no such layout");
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
  if (nesting_ == kDeepest) return out_.problem("nested too deep");
  ++nesting_;
  for (auto child : parentElement.children())
    if (child.type() == pugi::node_element && affordable()) element(child, parent, scope, use);
  --nesting_;
}

bool LayoutReader::affordable() {
  if (elements_ == kMostElements) return false;
  if (++elements_ == kMostElements) out_.problem("too many elements");
  return elements_ < kMostElements;
}

void LayoutReader::element(const pugi::xml_node& e, Node& parent, const Scope& scope, const Use* use) {
  std::string kind = e.name();
  if (kind == "timeline") return;
  if (auto condition = e.attribute("if"); condition && filled(condition.value(), scope).empty()) return;
  if (kind == "slot") {
    if (use) children(use->element, parent, *use->scope, use->outer);
    return;
  }
  if (kind == "repeat") {
    Attributes a(e, scope);
    int from = int(a.number("from", 1)), count = int(a.number("count"));
    for (int i = from; i < from + std::min(count, 1000) && affordable(); ++i) {
      auto inner = scope;
      inner.emplace_back("i", std::to_string(i));
      children(e, parent, inner, use);
    }
    return;
  }
  if (!isKind(kind)) return part(e, parent, scope, use);
  Attributes a(e, scope);
  build(kind, e, a, parent, scope, use);
}

void LayoutReader::part(const pugi::xml_node& e, Node& parent, const Scope& scope, const Use* use) {
  std::string kind = e.name();
  auto doc = xmlFile("layouts/parts/" + kind + ".xml");
  auto definition = doc ? doc->child("part") : pugi::xml_node();
  if (!definition) return out_.problem("unknown element " + kind);
  if (depth_ > 20) return out_.problem("part " + kind + " holds itself");
  Scope inner;
  for (auto parameter : definition.attributes()) {
    auto given = e.attribute(parameter.name());
    inner.emplace_back(parameter.name(), filled((given ? given : parameter).value(), scope));
  }
  Use here{e, &scope, use};
  ++depth_;
  auto root = definition.first_child();
  while (root && root.type() != pugi::node_element) root = root.next_sibling();
  bool single = root && !root.next_sibling() && isKind(root.name());
  for (const char* name : {"x", "y", "scale", "rotation", "opacity", "z", "tag", "anchor", "hidden", "stretch"}) {
    std::string own = single ? root.attribute(name).value() : "";
    if (definition.attribute(name) && own.find(fmt::format("${{{}", name)) == own.npos)
      out_.problem(fmt::format("part {} has a parameter {}, so its uses can't set the attribute {}", kind, name, name));
  }
  auto& element = single ? root : definition;
  Attributes a = single ? Attributes(root, inner) : Attributes(pugi::xml_node(), inner);
  for (auto attribute : e.attributes())
    if (!definition.attribute(attribute.name())) a.over(attribute, scope);
  if (!a.has("size")) a.set("size", filled("${size}", inner));  // the part's, unless its root has one of its own
  build(single ? root.name() : "node", element, a, parent, inner, &here);
  --depth_;
}

void LayoutReader::build(const std::string& kind, const pugi::xml_node& e, Attributes& a, Node& parent,
                         const Scope& scope, const Use* use) {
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

void LayoutReader::common(Attributes& a, Node& node, Node& parent) {
  node.name = a.text("name");
  if (!node.name.empty()) out_.outlets_[node.name] = &node;
  if (auto point = a.anchor()) node.setAnchor(*point);
  if (a.has("x")) node.setX(node.x() + a.length("x", parent.width()));
  if (a.has("y")) node.setY(node.y() + a.length("y", parent.height()));
  if (a.has("ceiling")) {  // as high as that leaves it, unless it would leave the screen below
    const float half = node.height() / 2, highest = parent.height() - a.number("ceiling") - half;
    if (highest >= half) node.setY(std::min(node.y(), highest));
  }
  if (auto scale = a.point("scale")) node.setScale(node.scaleX() * scale->x, node.scaleY() * scale->y);
  if (a.has("rotation")) node.setRotation(a.number("rotation"));
  if (a.has("opacity")) node.setOpacity(int(a.number("opacity")));
  auto colour = a.text("colour");  // a button's is its caption's
  if (!colour.empty() && !dynamic_cast<Button*>(&node)) node.setColor(styleColor(colour));
  if (a.has("z")) node.setZ(int(a.number("z")));
  if (a.has("tag")) node.tag = int(a.number("tag"));
  if (a.flag("hidden")) node.setVisible(false);
  if (a.flag("cascade")) node.setCascade(true);
  auto stretch = a.text("stretch");
  if (stretch == "full") stretchSprite(node);
  else if (stretch == "list") stretchList(node);
  else if (!stretch.empty()) out_.problem("stretch=" + stretch);
}

namespace {

struct Line {
  std::vector<Node*> nodes;
  Size size;
};

Size scaled(const Node& n) { return {n.width() * n.scaleX(), n.height() * n.scaleY()}; }
Size boxOf(const Node& n, Size cell) { return cell.width > 0 ? cell : scaled(n); }

std::vector<Line> inLines(const Node& box, int columns, Size cell, float gap) {
  std::vector<Line> lines;
  for (auto& child : box.children()) {
    if (lines.empty() || int(lines.back().nodes.size()) == columns) lines.emplace_back();
    auto& line = lines.back();
    const Size s = boxOf(*child, cell);
    line.size.width += s.width + (line.nodes.empty() ? 0 : gap);
    line.size.height = std::max(line.size.height, s.height);
    line.nodes.push_back(child.get());
  }
  return lines;
}

Size sizeOf(const std::vector<Line>& lines, float gap) {
  Size whole;
  for (auto& line : lines) {
    whole.width = std::max(whole.width, line.size.width);
    whole.height += line.size.height + (&line == &lines.front() ? 0 : gap);
  }
  return whole;
}

}  // namespace

// Places the children of a row, column or grid one after another; their own x and y shift them from there.
void LayoutReader::arrange(const std::string& kind, Attributes& a, Node& box) {
  const float gap = a.number("gap");
  const auto align = a.text("align", "centre");
  const Size cell = a.size("cell", box.size());
  const int columns = kind == "row" ? 10000 : kind == "column" ? 1 : std::max(1, int(a.number("columns", 1)));
  const auto lines = inLines(box, columns, cell, gap);
  const Size whole = sizeOf(lines, gap);
  box.setSize(whole);
  const float across = align == "left" || align == "bottom" ? 0 : align == "right" || align == "top" ? 1 : 0.5f;
  float y = whole.height;
  for (auto& line : lines) {
    // A column aligns its children left or right, a row bottom or top; a grid's last line starts at the left.
    float x = kind == "column" ? (whole.width - line.size.width) * across : 0;
    for (Node* n : line.nodes) {
      const Size s = boxOf(*n, cell), own = scaled(*n);
      const float up = (line.size.height - s.height) * (kind == "row" ? across : 0.5f);
      const Point middle{x + s.width / 2, y - line.size.height + up + s.height / 2};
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
