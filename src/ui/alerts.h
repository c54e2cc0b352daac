// Messages to the player.
//   say("请先选择英雄");                            a box with one button
//   confirm("确定合成碎片吗？", [this] { ... });     "取消" and "确定"
//   buy("是否花费50钻石重置？", 50, [this] { ... }); the same for what costs diamonds
//   createAutoCloseAlert("合成成功");               a line that goes by itself after a second
// Boxes are no screens: they stay when screens change, until a button closes them or the player leaves. Called inside a
// screen or a piece, these names are its own (screen.h): once that screen is gone, a button does nothing but close.
// `::confirm(...)` is for what must happen in any case, and holds values only.
#pragma once
#include "geometry.h"

class Node;

// A box on the screen.
class Alert {
 public:
  explicit Alert(const std::shared_ptr<Node>& node) : node_(node) {}
  void close() const;  // also more than once
  bool open() const;
  Node* node() const { return node_.lock().get(); }

 private:
  std::weak_ptr<Node> node_;
};

// Closes its box, or leaves it up for another try.
using AlertFn = std::function<void(const Alert&)>;
struct AlertButton {
  std::string caption;
  AlertFn fn = &Alert::close;
};

// These close first, then act.
void say(const std::string& text, std::function<void()> fn = {});
void confirm(const std::string& text, std::function<void()> fn);
void buy(const std::string& text, int diamonds, std::function<void()> fn);  // if there are enough; else it says so
inline void addNotice(const std::string& text) { say(text); }

// Any buttons, four at most, from the left; what cancels comes first. The box never closes by itself.
Alert createSimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons);
Alert createQySimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons);  // an encounter on the way

void createAutoCloseAlert(const std::string& text);

// What must be answered before anything else (the connection is lost, the account is in use elsewhere): above all
// screens and masks. Answered with yes or no, it closes itself.
namespace PopBox {
struct Options {
  bool cancel = false;  // offers a no
  const char *yes = "确定", *no = "取消";
};
Alert addPopUp(const std::string& text, const Options& options, std::function<void(bool yes)> fn);
}  // namespace PopBox
