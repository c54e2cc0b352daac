// Text input.
#pragma once
#include "label.h"
#include "sprite.h"

// One line of text to type, with the system's input method.
class EditBox : public Node {
 public:
  explicit EditBox(std::string_view frame = "", Size size = {});
  std::string text() const;  // without the blanks around it: keyboards put them wherever they like
  void setText(std::string_view text);
  void setPlaceholder(std::string_view text);
  void setStyle(const TextStyle& style);
  void setMasked(bool on);            // passwords
  void setMaxLength(int characters);  // for typing; 0: no limit
  // For a number: takes digits only; when editing ends, what was typed comes into the range.
  void setRange(int low, int high);
  std::optional<int> number() const;  // within the range; nothing when the box is empty
  void setSize(Size size) override;
  std::function<void()> onDone;  // editing ended: "done", or a touch elsewhere
  bool editing() const { return focused_ == this; }
  void focus();
  void blur();

  // From the window.
  void input(std::string_view utf8);      // in place of what is selected; as much as there is room for
  void composing(std::string_view utf8);  // what the input method shows but hasn't entered yet
  bool isComposing() const { return !composing_.empty(); }
  void enterComposed();  // as it is seen
  // Each time this number changes, the input method has to forget what it was composing.
  static int compositions() { return compositions_; }
  bool usesInputMethod() const { return !masked_ && !range_; }
  void backspace();
  void erase();  // the character after the cursor
  static constexpr int kWholeLine = 1 << 20;
  void moveCursor(int by, bool selecting);
  void select(int from, int to);  // the cursor stands at `to`
  std::string selected() const;   // nothing of a password
  void done() { blur(); }
  void next();  // on to the box after it in the same form
  void left() override;
  static EditBox* focused() { return focused_ && focused_->shown() ? focused_ : nullptr; }

 private:
  void show();
  void fitRange();
  void stopEditing();
  std::u32string seen() const;
  float widthOf(int characters) const;  // of the first that are seen
  int placeAt(Point screen) const;
  std::u32string text_;
  std::string placeholder_, composing_;
  int from_ = 0, to_ = 0;  // what is selected; the cursor stands at `to_`
  int touched_ = 0;        // where the finger came down
  float scrolled_ = 0;
  std::shared_ptr<NineSlice> plate_;
  std::shared_ptr<Node> inside_;  // cuts what is longer than the box
  std::shared_ptr<Label> label_;
  std::shared_ptr<ColorLayer> mark_, caret_;  // mark_: behind what is selected, or under what is being composed
  TextStyle style_;
  int maxLength_ = 0;
  std::optional<std::pair<int, int>> range_;  // of a number
  bool masked_ = false;
  Timer blink_;
  Connection elsewhere_;
  inline static EditBox* focused_ = nullptr;
  inline static int compositions_ = 0;
};
