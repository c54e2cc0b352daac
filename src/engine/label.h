// Text. The content size is right at once after every change.
#pragma once
#include "frames.h"
#include "node.h"

enum class Align { left, centre, right };
enum class VAlign { top, middle, bottom };

struct TextStyle {
  std::string font;  // any name; unknown ones read as the game's typeface. "bold" picks the bold cut
  float size = 20;
  Color color;
  std::optional<Color> outline;  // drawn around the text; changing the text's colour leaves it alone
  float outlineWidth = 1;
  float lineSpacing = 0;  // added between lines
};

class Label : public Node {
 public:
  explicit Label(std::string_view text = "", const TextStyle& style = {});
  const std::string& text() const { return text_; }
  void setText(std::string_view text);  // "\n" breaks lines, U+2028 draws nothing
  void setText(int64_t number) { setText(std::to_string(number)); }
  const TextStyle& style() const { return style_; }
  void setStyle(const TextStyle& style);
  void setFontSize(float size);
  void setOutline(std::optional<Color> color, float width = 1);
  void setColor(Color c) override;  // the text's colour; same as style().color
  void setAlign(Align h, VAlign v = VAlign::middle);
  Align align() const { return align_; }
  void setWrap(float width);  // wraps, with free height; 0: one line per "\n"
  void setBox(Size box);      // fixed box: wraps at its width, aligned inside
  // Shrinks the text until it fits: numbers of any length; other texts to half their size, then they end in "…".
  void setFit(float width) {
    fit_ = width;
    changed();
  }
  struct Line {
    std::string text;
    float width = 0;  // in em
  };
  const std::vector<Line>& lines() const { return lines_; }  // as wrapped
  void draw(Painter&) override;

  static size_t rendered();  // texts rendered since the start: unchanged ones never are again

 private:
  void changed();  // the text's place in the box, and the content size
  void render(float scale);
  std::string text_;
  TextStyle style_;
  Align align_ = Align::centre;
  VAlign valign_ = VAlign::middle;
  float wrap_ = 0, fit_ = 0;
  Size box_;
  std::vector<Line> lines_;
  Rect block_;                        // around the lines, in the content box
  float fontSize_ = 20;               // after shrinking
  std::shared_ptr<Texture> picture_;  // rendered once per change and text scale
  Rect pictureAt_;
  float pictureScale_ = 0, lastScale_ = 0;
};
