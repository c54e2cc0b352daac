// Which node each element of a layout becomes.
#include "edit_box.h"
#include "layout_reader.h"
#include "skeleton.h"

namespace {
TextStyle textOf(Attributes& a, const char* otherwise) {
  TextStyle style = textStyle(a.text("style", otherwise));
  style.size = a.number("font-size", style.size);
  if (auto colour = a.text("colour"); !colour.empty()) style.color = styleColor(colour);
  auto outline = a.text("outline");
  if (outline == "none") style.outline.reset();
  else if (!outline.empty()) style.outline = styleColor(outline);
  return style;
}

template <class Picture> std::shared_ptr<Picture> pictureOf(Attributes& a) {
  auto picture = std::make_shared<Picture>();
  if (auto file = a.text("file"); !file.empty()) picture->setFrame(frames().file(file));
  if (auto frame = a.text("frame"); !frame.empty()) picture->setFrame(frames().orPlaceholder(frame));
  auto flip = a.text("flip");
  picture->setFlip(flip.find('x') != flip.npos, flip.find('y') != flip.npos);
  picture->setGrey(a.flag("grey"));
  if (a.text("blend") == "add") picture->setBlend(Blend::add);
  return picture;
}

using Made = std::shared_ptr<Node>;

Made node(Attributes&, Size size, Size) { return std::make_shared<Node>(size); }

Made sprite(Attributes& a, Size size, Size) {
  auto node = pictureOf<Sprite>(a);
  if (size.width > 0 && node->width() > 0) node->setScale(size.width / node->width(), size.height / node->height());
  return node;
}

Made plate(Attributes& a, Size size, Size) {
  auto node = pictureOf<NineSlice>(a);
  if (size.width > 0) node->setSize(size);
  return node;
}

Made bar(Attributes& a, Size, Size) {
  auto node = pictureOf<Bar>(a);
  node->setPercent(a.number("percent", 100));
  return node;
}

Made label(Attributes& a, Size, Size parent) {
  auto node = std::make_shared<Label>(a.text("text"), textOf(a, "body"));
  auto align = a.text("align", "centre"), valign = a.text("valign", "middle");
  node->setAlign(align == "left"    ? Align::left
                 : align == "right" ? Align::right
                                    : Align::centre,
                 valign == "top"      ? VAlign::top
                 : valign == "bottom" ? VAlign::bottom
                                      : VAlign::middle);
  if (align != "centre") node->setAnchor(align == "left" ? anchor::left : anchor::right);
  if (a.has("wrap")) node->setWrap(a.number("wrap"));
  if (a.has("box")) node->setBox(a.size("box", parent));
  if (a.has("fit")) node->setFit(a.number("fit"));
  return node;
}

Made button(Attributes& a, Size size, Size) {
  auto frame = a.text("frame"), pressed = a.text("pressed"), disabled = a.text("disabled");
  auto node = size.width > 0 ? Button::nineSlice(frame, size) : std::make_shared<Button>(frame);
  if (!pressed.empty()) node->setPressedFrame(pressed);
  if (!disabled.empty()) node->setDisabledFrame(disabled);
  auto style = textOf(a, "button");
  if (auto text = a.text("text"); !text.empty()) {
    node->caption().setStyle(style);
    node->setCaption(text);
  }
  node->setSelected(a.flag("selected"));
  node->setEnabled(!a.flag("disabled-state"));
  node->setCosts(a.flag("costs"));
  return node;
}

Made colour(Attributes& a, Size size, Size) {
  return std::make_shared<ColorLayer>(size, styleColor(a.text("colour", "#000000")));
}

Made clip(Attributes& a, Size size, Size) {
  auto node = std::make_shared<Clip>(a.text("mask"));
  node->setSize(size.width > 0 ? size : node->mask().size());
  node->mask().setPosition(node->width() / 2, node->height() / 2);
  auto scale = a.point("mask-scale").value_or(Point{1, 1});
  node->mask().setScale(scale.x, scale.y);
  node->setInverted(a.flag("inverted"));
  return node;
}

Made scroll(Attributes& a, Size size, Size) {
  auto node = std::make_shared<ScrollView>(size, a.text("direction") != "horizontal");
  node->setContentSize(a.size("content", size, size));
  return node;
}

Made list(Attributes&, Size size, Size) { return std::make_shared<ListView>(size); }

Made edit(Attributes& a, Size size, Size) {
  auto node = std::make_shared<EditBox>(a.text("frame", "edit_bg.png"), size);
  node->setStyle(textOf(a, "edit"));
  node->setPlaceholder(a.text("placeholder"));
  node->setMasked(a.flag("masked"));
  if (auto range = a.size("numbers", {}); range.height > 0) node->setRange(int(range.width), int(range.height));
  if (const int most = int(a.number("max"))) node->setMaxLength(most);
  return node;
}

Made menu(Attributes&, Size size, Size) { return std::make_shared<Menu>(size); }

Made skeleton(Attributes& a, Size, Size) {
  auto node = std::make_shared<Skeleton>(a.text("export"));
  if (auto play = a.text("play"); !play.empty()) node->play(play);
  return node;
}

// Groups of 640 by 960 that hang on the bottom, the middle or the top of a taller screen.
template <int halves> Made group(Attributes&, Size, Size parent) {
  auto node = std::make_shared<Node>(Size{640, 960});
  node->setAnchor(anchor::bottomLeft);
  node->setY(std::max(0.f, parent.height - 960) * halves / 2);
  return node;
}

using Maker = Made (*)(Attributes& a, Size size, Size parent);
const std::map<std::string, Maker> kMakers = {
    {"node", node},       {"row", node},          {"column", node},   {"grid", node},     {"bottom", group<0>},
    {"centre", group<1>}, {"top", group<2>},      {"colour", colour}, {"sprite", sprite}, {"plate", plate},
    {"bar", bar},         {"skeleton", skeleton}, {"label", label},   {"button", button}, {"edit", edit},
    {"menu", menu},       {"clip", clip},         {"scroll", scroll}, {"list", list},
};
}  // namespace

bool LayoutReader::isKind(const std::string& element) { return kMakers.contains(element); }

std::shared_ptr<Node> LayoutReader::make(const std::string& kind, Attributes& a, Size parent) {
  return kMakers.at(kind)(a, a.size("size", parent), parent);
}
