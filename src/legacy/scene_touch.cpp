/*
 * Shares one touch among several handlers, finds which place of the map was tapped, and turns the
 * joystick's angle into steps of the captain. SceneTouchLayer asks its buckets in order when a
 * touch begins and marks who took it; moves and the end go to those marked. SceneTouchHandler is
 * one such handler and passes taps on to its targets. Input stands apart from both and remembers
 * the direction held, so that walking can resume after an interruption.
 */
#include "scene_touch.h"

#include "log.h"
#include "node.h"
#include "scale.h"
#include "touch.h"

namespace legacy {

// The callbacks keep a pointer to this layer, so it must outlive the node added here. Points are
// converted to design units before any handler sees them.
void SceneTouchLayer::attachTo(Node& scene) {
  Node& whole = scene.add<Node>(display().size);
  whole.setAnchor(anchor::bottomLeft);
  whole.onTouch({.began = [this](Point p) { return began(UIPoint2HD(p)); },
                 .moved = [this](Point p) { moved(UIPoint2HD(p)); },
                 .ended = [this](Point p) { ended(UIPoint2HD(p)); },
                 .priority = 10});
}

// Buckets count from 1 to 7; at() throws for any other number.
void SceneTouchLayer::add(SceneToucher& handler, int bucket) { buckets_.at(size_t(bucket - 1)).push_back({&handler}); }

void SceneTouchLayer::remove(SceneToucher& handler, int bucket) {
  std::erase_if(buckets_.at(size_t(bucket - 1)), [&](const Entry& entry) { return entry.handler == &handler; });
}

SceneTouchLayer::Entry* SceneTouchLayer::find(SceneToucher* handler) {
  for (auto& bucket : buckets_)
    for (auto& entry : bucket)
      if (entry.handler == handler) return &entry;
  return nullptr;
}

// Handlers may come and go while they are called, so each is looked up again.
bool SceneTouchLayer::began(Point p) {
  std::vector<SceneToucher*> all;
  for (auto& bucket : buckets_)
    for (auto& entry : bucket)
      if (!entry.inTouch) all.push_back(entry.handler);
  bool taken = false;
  for (auto* handler : all) {
    if (!find(handler) || !handler->onTouchBegan(p)) continue;
    taken = true;
    // The call may have removed the handler or added others, which can move the entries, so no
    // entry is held across it. A handler that took the touch and left still counts as having taken
    // it.
    Entry* entry = find(handler);
    if (!entry) continue;
    entry->inTouch = true;
    if (handler->isSwallowTouch) break;
  }
  return taken;
}

std::vector<SceneToucher*> SceneTouchLayer::holding() const {
  std::vector<SceneToucher*> all;
  for (auto& bucket : buckets_)
    for (auto& entry : bucket)
      if (entry.inTouch) all.push_back(entry.handler);
  return all;
}

void SceneTouchLayer::moved(Point p) {
  for (auto* handler : holding())
    if (find(handler)) handler->onTouchMoved(p);
}

void SceneTouchLayer::ended(Point p) {
  for (auto* handler : holding())
    if (Entry* entry = find(handler)) {
      // The mark is cleared first, because the handler may remove itself in the call and the entry
      // would be gone.
      entry->inTouch = false;
      handler->onTouchEnded(p);
    }
}

void SceneTouchHandler::init(SceneTouchLayer& layer) {
  isSwallowTouch = true;
  layer.add(*this, kTouchPriority_standardLow);
}

void SceneTouchHandler::addItem(const Rect& rect, TapTarget& target) {
  // Slots are emptied and reused rather than erased, so removing a target never shifts the others.
  // Where rectangles overlap, the earlier slot wins.
  const auto free = std::ranges::find(items_, nullptr, [](auto& item) { return item.second; });
  if (free == items_.end()) items_.emplace_back(rect, &target);
  else *free = {rect, &target};
}

void SceneTouchHandler::removeItem(TapTarget& target) {
  for (auto& item : items_)
    if (item.second == &target) item.second = nullptr;
  // A target removed under the finger hears neither onTouchUp nor onTap.
  if (current_ == &target) current_ = nullptr;
}

TapTarget* SceneTouchHandler::at(Point p) const {
  for (auto& [rect, target] : items_)
    if (target && rect.contains(toMap_(p))) return target;
  return nullptr;
}

bool SceneTouchHandler::onTouchBegan(Point p) {
  current_ = at(p);
  if (current_) current_->onTouchDown();
  return current_ != nullptr;
}

void SceneTouchHandler::onTouchMoved(Point p) {
  // Sliding onto another target also ends the touch; the new one is not pressed instead.
  if (!current_ || at(p) == current_) return;
  print("onTouchMoved and cancelled");
  std::exchange(current_, nullptr)->onTouchUp();
}

void SceneTouchHandler::onTouchEnded(Point) {
  auto* target = std::exchange(current_, nullptr);
  if (!target) return;
  // The target must survive its own onTouchUp, as onTap is called on it right after.
  target->onTouchUp();
  target->onTap();
}

std::optional<Point> Input::dir() const {
  if (!eighth_) return {};
  constexpr float half = float(M_SQRT1_2);
  static constexpr Point all[] = {{1, 0},  {half, half},   {0, 1},  {-half, half},
                                  {-1, 0}, {-half, -half}, {0, -1}, {half, -half}};
  return all[*eighth_];
}

void Input::handleDirectionInput(std::optional<double> radians) {
  if (!radians) {
    eighth_.reset();
    stopMovingPlayer();
  } else {
    // An angle of -π/2 gives -2, which the mask wraps to 6, the entry {0, -1} of the table in
    // dir(). Angles near π and -π both end up at 4.
    const int eighth = int(std::lround(*radians * 4 / M_PI)) & 7;
    // The joystick may report the same direction again and again; only a change sends the captain
    // off anew. The direction is stored even while control is taken away, so checkToResumeMoving()
    // can use it later.
    if (eighth_ != eighth) {
      eighth_ = eighth;
      movePlayerToward(*dir());
    }
  }
  inputDirection();
}

bool Input::checkToResumeMoving() {
  if (!eighth_) return false;
  movePlayerToward(*dir());
  return true;
}

bool Input::movePlayerToward(Point direction) {
  if (!isInControl()) return false;
  if (player_.exists()) player_.setMoveDirection(direction);
  // A captain who doesn't exist yet or can't move now is left to the server's answer.
  if (player_.exists() && player_.canMove()) player_.moveToward(direction);
  else player_.reqPlayerMove(direction);
  return true;
}

bool Input::stopMovingPlayer() {
  if (!isInControl()) return false;
  if (player_.exists()) {
    player_.setMoveDirection({});
    player_.stopMoving();
  }
  return true;
}

}  // namespace legacy
