/*
 * Scrolls a row or column of cells by moving one view node behind a clipping window, and tells
 * taps from drags. Cells are numbered from 1, and a current index of 0 means that there are none.
 * A touch runs through touchBegan, touchMoved and touchEnded, which share drag_. A drag ends in
 * onTouchEndedWithoutTap, where PageControl picks the cell to rest on and calls scrollToCell. The
 * view's position comes from place(), which depends on both rectangles, so each of their setters
 * places the view again.
 */
#include "paged_scroll.h"

#include "action.h"
#include "log.h"
#include "touch.h"
#include "touch_priority.h"

namespace legacy {

void ScrollViewCell::onTouch(Phase, Point) { print("ScroollViewCell---->onTouch"); }
void ScrollViewCell::onTap(Point p) { print("ScroollViewCell---->onTap,x,y={},{}", p.x, p.y); }
void ScrollViewCell::onExit() { print("ScroollViewCell---->onExit"); }

ScrollView::ScrollView(const Rect& touchRect, Direction direction) : direction_(direction) {
  window_.setAnchor(anchor::bottomLeft);
  setTouchRect(touchRect);
  setClippingRect(touchRect);
  onTouch({.began = [this](Point p) { return touchBegan(toLocal(p)); },
           .moved = [this](Point p) { touchMoved(toLocal(p)); },
           .ended = [this](Point p) { touchEnded(toLocal(p)); },
           .cancelled = [this](Point) { touchCancelled(); }});
}

void ScrollView::setTouchRect(const Rect& rect) {
  touchRect_ = rect;
  setSize({rect.right(), rect.top()});
  view_->setPosition(place(offset_));
  changed("setTouchRect", count());
}

void ScrollView::setClippingRect(const Rect& rect) {
  clippingRect_ = rect;
  window_.setPosition(rect.x, rect.y);
  window_.setSize({rect.width, rect.height});
  view_->setPosition(place(offset_));
  changed("setClippingRect", count());
}

// Side by side cells begin at the touched rectangle's left edge, the others hang from its top.
Point ScrollView::place(float offset) const {
  // The view is a child of the window, so the touched rectangle's corner has to be made relative
  // to the clipping rectangle's.
  const Point corner{touchRect_.x - clippingRect_.x, touchRect_.y - clippingRect_.y};
  return corner + (horizontal() ? Point{offset, 0} : Point{0, touchRect_.height + offset});
}

void ScrollView::insertCellAtIndex(std::shared_ptr<ScrollViewCell> cell, int index) {
  // An index out of range is not refused: 0 inserts in front, and anything past the end appends.
  index = std::clamp(index, 1, count() + 1);
  view_->addChild(cell);
  cells_.insert(cells_.begin() + (index - 1), std::move(cell));
  reorderAllCells();
  changed(index == count() ? "addCell" : "insertCellAtIndex", index);
}

void ScrollView::removeCellAtIndex(int index) {
  if (index < 1 || index > count()) return;
  cells_[size_t(index - 1)]->removeFromParent();
  cells_.erase(cells_.begin() + (index - 1));
  reorderAllCells();
  changed("removeCellAtIndex", index);
}

float ScrollView::length(int index) const {
  const Size size = cells_[size_t(index - 1)]->size();
  return horizontal() ? size.width : size.height;
}
float ScrollView::start(int index) const {
  float sum = 0;
  for (int i = 1; i < index; ++i) sum += length(i);
  return sum;
}

void ScrollView::reorderAllCells() {
  for (int i = 1; i <= count(); ++i) {
    Node& cell = *cells_[size_t(i - 1)];
    cell.setAnchor(horizontal() ? anchor::bottomLeft : anchor::topLeft);
    cell.setPosition(horizontal() ? Point{start(i), 0} : Point{0, -start(i)});
  }
  // The number is kept, not the cell. The first cell added turns 0 into 1, and with no cells left
  // both bounds are 0.
  currentIndex_ = std::clamp(currentIndex_, std::min(1, count()), count());
}

void ScrollView::scrollToCell(int index, bool animated, double time) {
  currentIndex_ = std::clamp(index, std::min(1, count()), count());
  if (!currentIndex_) return;
  setContentOffset(horizontal() ? -start(currentIndex_) : start(currentIndex_), animated, time);
  changed("scrollToCell", currentIndex_);
}

void ScrollView::setContentOffset(float offset, bool animated, double time) {
  // The offset is kept as asked; only the position of the view is limited below.
  offset_ = offset;
  const float content = start(count() + 1), window = horizontal() ? touchRect_.width : touchRect_.height;
  // With a window of 300 and three cells of 300, a horizontal offset may run from 300 - 900 - 140
  // = -740 to 140, a vertical one from -140 to 740.
  const float low = horizontal() ? window - content - bouncThreshold : -bouncThreshold;
  const float high = horizontal() ? bouncThreshold : content + bouncThreshold - window;
  const Point to = place(std::max(low, std::min(offset, high)));
  // A slide still under way would go on pulling the view away from the new position.
  view_->stopAllActions();
  if (!animated) return view_->setPosition(to);
  // A slide from 0 to -300 first goes to -330 in 70% of the time, then back to -300 in the rest.
  const Point beyond = to + (to - view_->position()) * 0.1f;  // swings back into place
  view_->run(act::sequence(act::moveTo(time * 0.7, beyond), act::moveTo(time * 0.3, to)));
}

bool ScrollView::touchBegan(Point p) {
  auto* cell = getCurrentCell();
  if (!cell || !touchRect_.contains(p)) return false;
  drag_ = Drag{p, offset_};
  cell->onTouch(ScrollViewCell::Phase::began, p);
  return true;
}

void ScrollView::touchMoved(Point p) {
  auto* cell = getCurrentCell();
  if (!drag_ || !cell) return;
  const float moved = along(p - drag_->from);
  // Once 40 units are passed the touch stays a drag, even if the finger returns. The cell hears of
  // the cancelling once, and the view then follows the whole way since the touch began.
  if (drag_->isTap && std::abs(moved) >= dragThreshold) {
    drag_->isTap = false;
    cell->onTouch(ScrollViewCell::Phase::cancelled, p);
  }
  if (drag_->isTap) cell->onTouch(ScrollViewCell::Phase::moved, p);
  else setContentOffset(drag_->offset + moved, false);
}

void ScrollView::touchEnded(Point p) {
  const auto drag = std::exchange(drag_, {});
  auto* cell = getCurrentCell();
  if (!drag || !cell) return;
  if (!drag->isTap) return onTouchEndedWithoutTap(p);
  // Either callback may remove the cell from this view; the extra share keeps it alive until both
  // are done.
  const auto held = cell->shared();
  cell->onTouch(ScrollViewCell::Phase::ended, p);
  cell->onTap(p);
}

void PageControl::onTouchEndedWithoutTap(Point) {
  // A cell is passed once its middle is reached. With cells of 300, an offset of 160 is beyond 150
  // but not 450, so cell 2 is chosen.
  const float at = horizontal() ? -offset() : offset();
  int index = 1;
  while (index < count() && start(index) + length(index) / 2 <= at) ++index;
  scrollToCell(index);
}

static_assert(kUITouchPriority_AlertPanel1 == -200);
// The first call gives -201, the next -202. Each needs one recoverTouchPriority() when its dialog
// goes, or the numbers keep sinking.
int TPController::touchPriority() {
  print("touchPriority {}", --last_);
  return last_;
}
void TPController::recoverTouchPriority() { print("touchPriority {}", ++last_); }

}  // namespace legacy
