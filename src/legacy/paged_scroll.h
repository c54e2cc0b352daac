// Cells end to end behind a window, dragged by a finger; a paging view comes to rest on one of them.
#pragma once
#include "node.h"
#include "signal.h"

namespace legacy {

class ScrollViewCell : public Node {
 public:
  using Node::Node;
  enum class Phase { began, moved, ended, cancelled };
  virtual void onTouch(Phase phase, Point p);
  virtual void onTap(Point p);
  virtual void onExit();
  void left() override { onExit(); }
};

class ScrollView : public Node {
 public:
  enum Direction { DIRECTION_VERTICAL = 1, DIRECTION_HORIZONTAL = 2 };
  static constexpr float dragThreshold = 40, bouncThreshold = 140;
  static constexpr double defaultAnimateTime = 0.4;
  ScrollView(const Rect& touchRect, Direction direction);

  void addCell(std::shared_ptr<ScrollViewCell> cell) { insertCellAtIndex(std::move(cell), int(cells_.size()) + 1); }
  void insertCellAtIndex(std::shared_ptr<ScrollViewCell> cell, int index);  // from 1
  void removeCellAtIndex(int index);
  ScrollViewCell* getCurrentCell() const { return currentIndex_ ? cells_[size_t(currentIndex_ - 1)].get() : nullptr; }
  int getCurrentIndex() const { return currentIndex_; }  // 0: there is no cell
  void setCurrentIndex(int index) { scrollToCell(index, false); }
  Node& getView() const { return *view_; }
  const Rect& getTouchRect() const { return touchRect_; }
  void setTouchRect(const Rect& rect);
  const Rect& getClippingRect() const { return clippingRect_; }  // what can be seen; at first where touches begin
  void setClippingRect(const Rect& rect);

  void scrollToCell(int index, bool animated = true, double time = defaultAnimateTime);
  void setContentOffset(float offset, bool animated = true, double time = defaultAnimateTime);
  float offset() const { return offset_; }  // along the direction; to the left and up as the view moves
  Signal<std::string_view, int> changed;    // what happened, and to which cell or with how many

  // A touch, in this node's units.
  bool touchBegan(Point p);
  void touchMoved(Point p);
  void touchEnded(Point p);
  void touchCancelled() { drag_.reset(); }

 protected:
  virtual void onTouchEndedWithoutTap(Point p) = 0;
  float start(int index) const;  // the summed sizes of the cells before it
  float length(int index) const;
  int count() const { return int(cells_.size()); }
  bool horizontal() const { return direction_ == DIRECTION_HORIZONTAL; }

 private:
  struct Drag {
    Point from;
    float offset;
    bool isTap = true;
  };
  struct Window : Node {
    bool clips() const override { return true; }
  };
  float along(Point p) const { return horizontal() ? p.x : p.y; }
  Point place(float offset) const;  // of the view
  void reorderAllCells();
  Direction direction_;
  Rect touchRect_, clippingRect_;
  std::vector<std::shared_ptr<ScrollViewCell>> cells_;
  Window& window_ = add<Window>();
  std::shared_ptr<Node> view_ = window_.add<Node>().shared();
  std::optional<Drag> drag_;
  float offset_ = 0;
  int currentIndex_ = 0;
};

class PageControl : public ScrollView {
 public:
  using ScrollView::ScrollView;

 protected:
  void onTouchEndedWithoutTap(Point p) override;
};

// Ever stronger touch priorities for dialogs that lie on each other.
class TPController {
 public:
  int touchPriority();
  void recoverTouchPriority();

 private:
  int last_ = -200;
};

}  // namespace legacy
