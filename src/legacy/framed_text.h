// Text and pictures that flow line by line into a frame, pushed piece by piece, each with a format of its own.
//   FrameRichLabel line(300);
//   line.pushItem("[世界]", Format_Notice_World_Siliao);
//   node.addChild(line.frame());
#pragma once
#include "rich_label.h"

namespace legacy {

struct UnderLine {
  float size = 0, offset = 0;  // how thick, and how far below the text
  Color color;
  bool operator==(const UnderLine&) const = default;
};
inline constexpr UnderLine UnderLine_None{}, UnderLine_Name{2, 5, {128, 128, 255}},
    UnderLine_Icon{2, -15, {255, 128, 255}};

struct Formatter {
  enum Type { c_RichText, c_RichImage } type;
  Color color;
  float size = 30;
  bool link = false;  // can be touched
  UnderLine underline;
};
inline constexpr Formatter Format_Text{Formatter::c_RichText, {255, 255, 255}, 20};
inline constexpr Formatter Format_Notice{Formatter::c_RichText, {0, 255, 0}, 20};
inline constexpr Formatter Format_Name{Formatter::c_RichText, {0, 142, 244}, 20, true, UnderLine_Name};
inline constexpr Formatter Format_Icon{Formatter::c_RichImage, {128, 128, 0}, 30, true, UnderLine_Icon};
inline constexpr Formatter Format_Notice_Sys{Formatter::c_RichText, {255, 0, 0}, 20};
inline constexpr Formatter Format_Notice_Gonggao{Formatter::c_RichText, {241, 238, 9}, 20};
inline constexpr Formatter Format_Notice_World_Siliao{Formatter::c_RichText, {241, 238, 9}, 20};
inline constexpr Formatter FORMAT_GREEN_LINK_TEXT{Formatter::c_RichText, {0, 255, 0}, 20, true, UnderLine_Name};
inline constexpr Formatter Format_UpdateNotice{Formatter::c_RichText, {254, 202, 21}, 20};
inline constexpr Formatter Format_ActivityTitle{Formatter::c_RichText, {241, 238, 9}, 23};
inline constexpr Formatter Format_ActivityNotice{Formatter::c_RichText, {255, 255, 255}, 20};

class FrameRichLabel {
 public:
  using Touched = std::function<void(int tag)>;
  explicit FrameRichLabel(float width = 9999999, float defaultLineHeight = 30);
  const std::shared_ptr<Node>& frame() const { return frame_; }
  // A text, or the path of a picture. `touched` hears of a link's touches, with its tag.
  void pushItem(const std::string& content, const Formatter& format, Touched touched = {}, int tag = -1);
  float getHeight() const { return bottoms_.back(); }  // the last line's bottom: 0 or below
  const std::vector<float>& lineHeights() const { return bottoms_; }

 private:
  using Parts = std::vector<std::shared_ptr<Node>>;  // one a line; none for nothing on that line
  Parts text(std::string_view text, const Formatter& format);
  Parts image(const std::string& path);
  void insertNewLine();
  void place(const std::shared_ptr<Node>& part, float x);

  std::shared_ptr<Node> frame_;
  float width_, defaultLineHeight_, pendingPositionX_ = 0;
  std::vector<std::shared_ptr<Node>> lines_;
  std::vector<float> bottoms_;
};

std::string_view clip(std::string_view text, size_t count);  // its first characters

// Taps on the runs of a text in several colours. The label shows this text.
void setClilckEventListener(RichLabel& label, std::string_view text, std::function<void(const RichRun&)> tapped);

}  // namespace legacy
