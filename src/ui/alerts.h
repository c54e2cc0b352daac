// Messages to the player.
//   say("请先选择英雄");                            a box with one button
//   confirm("确定合成碎片吗？", [this] { ... });     "取消" and "确定"
//   buy("是否花费50钻石重置？", 50, [this] { ... }); the same for what costs diamonds
//   createAutoCloseAlert("合成成功");               a line that goes by itself after a second
// What may change while the box is open (a price, the day's count) is asked by a function; see Question.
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

// The words of a question. A function is asked again after each news from the server, and the box closes as soon as it
// has other words, or none: nobody agrees to what isn't so any more.
//   confirm([this] { return fmt::format("是否花费{}钻石参与竞猜?", price()); }, [this] { bet(); });
struct Question {
  template <std::convertible_to<std::string> Text> Question(const Text& words) : text(words) {}
  template <std::invocable Ask> Question(Ask ask) : text(ask()), again(std::move(ask)) {}
  std::string text;
  std::function<std::string()> again;
};

// These close first, then act.
void say(const std::string& text, std::function<void()> fn = {});
void confirm(const Question& question, std::function<void()> fn);
void buy(const Question& question, int diamonds, std::function<void()> fn);  // if there are enough; else it says so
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
