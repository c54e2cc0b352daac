// Buttons, bars of buttons.
#pragma once
#include "label.h"
#include "sprite.h"

// Claims and swallows its touch; the tap counts when the touch ends on it. In a scrolling view a drag of more than
// 15 that begins on a button scrolls and cancels the press.
class Button : public Node {
 public:
  Button() : Button("") {}
  // Pressed and disabled pictures may be missing: then the normal one is darkened, or stays as it is, so that a screen
  // may switch its buttons off for a moment unseen.
  explicit Button(std::string_view normal, std::string_view pressed = "", std::string_view disabled = "");
  static std::shared_ptr<Button> nineSlice(std::string_view frame, Size size);

  void setFrames(std::string_view normal, std::string_view pressed = "", std::string_view disabled = "");
  void setNormalFrame(std::string_view frame);
  void setPressedFrame(std::string_view frame);
  void setDisabledFrame(std::string_view frame);
  void setSize(Size size) override;  // a nine-slice button's plate follows
  Label& caption();                  // made when first asked for, in the middle
  void setCaption(std::string_view text) { caption().setText(text); }
  bool enabled() const { return enabled_; }
  void setEnabled(bool on);
  void setSelected(bool on);  // the pressed look, for tabs
  void setGrey(bool on);
  // It takes money or things, or binds the player. Such a button sleeps, a shade darker, until he can have read it: for
  // a moment when it comes in reach or gets dearer, and under a finger that goes on tapping until that has rested.
  bool costs() const { return costs_; }
  void setCosts(bool on) { costs_ = on; }
  double awake() const;  // 0 to 1: it wakes softly
  bool asleep() const { return awake() < 1; }
  void look(bool inReach, double seconds);  // each frame
  void onTap(std::function<void()> fn) { tap_ = std::move(fn); }
  void tap() { act(tap_); }                   // as if the player had tapped it: nothing while disabled
  std::function<void(bool pressed)> onPress;  // for looks that follow the finger
  // A hidden button takes no touches, not even with a priority of its own.
  bool controlEnabled() const override { return enabled_ && shown(); }
  Sprite& picture() { return *picture_; }  // drawn in the middle, under the children
  void draw(Painter&) override;
  void entered() override;
  void left() override;

 private:
  void show();
  void press(bool on);
  void act(std::function<void()> fn);
  std::shared_ptr<const Frame> normal_, pressed_, disabled_;
  std::shared_ptr<Sprite> picture_;
  std::shared_ptr<Label> caption_;
  std::function<void()> tap_, held_;  // held_: what it did when the finger came down on it
  bool enabled_ = true, selected_ = false, down_ = false, grey_ = false, slices_ = false, costs_ = false;
  double price_ = -1;  // what stood on it last; -1: it was out of reach
  double read_ = 0;    // for so many seconds it or more has stood there
};

// Holds buttons and can give them all one touch priority, also those that come later.
class Menu : public Node {
 public:
  using Node::Node;
  int priority() const { return priority_; }
  void setPriority(int priority);

 private:
  int priority_ = 0;
};
