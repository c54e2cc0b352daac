// Views that scroll. Their content is clipped, and takes touches only inside the view.
#pragma once
#include "node.h"

enum class Reload { top, keepPlace, end };

// Common to both: drag, momentum, bounce. They run on real time: a fight's speed or pause doesn't touch them.
class Scroller : public Node {
 public:
  explicit Scroller(Size size = {});  // placed by its lower left corner
  // How far the content has moved up (vertical) or left (horizontal) from its start; 0 at the start.
  float offset() const { return offset_; }
  void setOffset(float offset);  // also past the natural end; stops a motion
  void scrollTo(float offset, double seconds);
  float maxOffset() const;
  bool dragging() const { return dragging_; }
  bool runs() const;  // fast, after a flick
  bool clips() const override { return true; }
  Node& content() { return *content_; }
  void setSize(Size size) override;
  void left() override;

 protected:
  virtual void scrolled() {}     // the offset or the size changed
  virtual void tapped(Point) {}  // in the view's own units
  // Whether it follows a finger on that node: a button, or a strip across.
  virtual bool scrollsUnder(Node& swallower) const;
  float contentLength_ = 0;  // along the scrolling direction
  bool vertical_ = true;
  std::shared_ptr<Node> content_;
  void keepPlace();

 private:
  void place(float offset);
  float pull() const;
  float viewLength() const { return vertical_ ? height() : width(); }
  float along(Point p) const { return vertical_ ? p.y : -p.x; }
  void press(Point screen, bool mayTap);
  void drag(Point screen);
  void release();
  void wheel(Point by);
  void move();  // every frame until it has settled
  void step(double dt);
  float offset_ = 0, speed_ = 0, pulled_ = 0, lastOffset_ = 0, target_ = 0;
  double glide_ = 0;  // seconds until `target_` is reached
  bool held_ = false, dragging_ = false, free_ = false, mayTap_ = false;
  Point start_, last_;
  Connection frame_;
};

// Rows built from current data whenever they are asked for. Row 0 is the top row. A row's origin is its lower left
// corner. Only rows in view exist. A reload fills those that stay in view anew, so that a finger on one keeps its tap.
class ListView : public Scroller {
 public:
  using Scroller::Scroller;
  struct Source {
    std::function<int()> count;
    std::function<float(int)> height;  // may differ from row to row
    std::function<std::shared_ptr<Node>(int)> row;
    std::function<bool(int, Node&)> refill;  // false, or absent: the row is built anew
  };
  void setSource(Source source);  // shows the top
  void reload(Reload how = Reload::top);
  Node* row(int i) const;  // the row if it is shown now
  int count() const { return int(tops_.size()) - (tops_.empty() ? 0 : 1); }
  std::function<void(int)> onRowTap;

 private:
  void scrolled() override;
  void tapped(Point) override;
  int rowAt(float fromTop) const;
  bool stays(int i, const std::shared_ptr<Node>& row);
  void show(int i, const std::shared_ptr<Node>& row);
  Source source_;
  std::vector<float> tops_;  // how far below the content's top each row begins
  std::map<int, std::shared_ptr<Node>> shown_;
  std::set<int> stale_;  // of those shown, the rows of an earlier loading
};

// Free content, whose size is set by code; opens at its start.
class ScrollView : public Scroller {
 public:
  explicit ScrollView(Size size = {}, bool vertical = true);
  void setContentSize(Size size);  // content() takes the children

 private:
  bool scrollsUnder(Node&) const override { return true; }  // nothing in it stops the scrolling
};
