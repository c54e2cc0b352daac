// A short text in several colours: "[color=8e0922]title[/color][color=46230d]text[/color]".
//   node.add<RichLabel>(text, 500, textStyle("body"));
// What players write goes in through plainText(): it can't open or close a tag of ours, nor can any text name a file.
#pragma once
#include "label.h"

struct RichRun {
  std::string text;
  std::optional<Color> color;  // none: the style's
  std::string image;           // a loaded picture in place of the text, as wide as the text
  bool operator==(const RichRun&) const = default;
};
// Text outside of every run isn't shown; a text without tags is one run.
std::vector<RichRun> parseString(std::string_view text);
Color tagColor(std::string_view hex);  // white unless it has six digits

// Hangs from its upper left corner. Of 700 points, 29 characters of size 20 fill a row: 580.
class RichLabel : public Node {
 public:
  explicit RichLabel(std::string_view text = "", float rowWidth = 280, const TextStyle& style = {});
  void setText(std::string_view text);
  void fitInto(Size room);  // shrinks it until it fits

 private:
  float put(const RichRun& run, const std::string& text, Point place);  // how wide it is
  float rowWidth_;
  float widest_ = 0;  // of its rows
  TextStyle style_;
};

std::string plainText(std::string_view text);
