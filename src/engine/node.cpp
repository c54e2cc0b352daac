/*
 * Keeps the scene tree: who is whose child, in which order siblings are drawn, and which nodes
 * run. Children stay sorted by z and then by order of adding, and every change of place in the
 * list goes through takeOut() and insert(). Adding and removing end in setRunning(), which signs a
 * subtree on or off with the touches and the director. Transforms are only marked stale by changes
 * and worked out by place() when next asked for.
 */
#include "node.h"

#include "action.h"
#include "director.h"
#include "painter.h"

#include <numbers>

namespace {
size_t aliveNodes = 0;

constexpr auto placeOf = [](const std::shared_ptr<Node>& child) { return child->placeAmongSiblings(); };
}  // namespace

Node::Node() { ++aliveNodes; }

Node::~Node() {
  // Children that someone else still holds outlive this node and must not point to it.
  for (auto& child : children_) child->parent_ = nullptr;
  --aliveNodes;
}

size_t Node::alive() { return aliveNodes; }

void Node::place() const {
  float c = 1, s = 0;
  if (rotation_ != 0) {
    // Rotation counts clockwise while the angle here runs the other way, hence the minus.
    float radians = -rotation_ * std::numbers::pi_v<float> / 180;
    c = std::cos(radians);
    s = std::sin(radians);
  }
  Point pivot{anchor_.x * size_.width, anchor_.y * size_.height};
  Point at = byCorner_ ? position_ + pivot : position_;
  // With no shift yet, apply() below tells where scaling and turning alone take the pivot; the
  // shift then brings it to `at`. A 40 by 20 node with a centred anchor, scale 2 and position
  // (100, 50) has its pivot at (20, 10), which moves to (40, 20), so the shift is (60, 30).
  transform_ = {c * scaleX_, s * scaleX_, -s * scaleY_, c * scaleY_, 0, 0};
  Point moved = transform_.apply(pivot);
  transform_.tx = at.x - moved.x;
  transform_.ty = at.y - moved.y;
  stale_ = false;
}

bool Node::shown() const {
  for (auto* node = this; node; node = node->parent_)
    if (!node->visible_) return false;
  return running_;
}

void Node::setZ(int z) {
  if (z == z_) return;
  // z_ is part of the key that takeOut() searches by, so the node must be out of the list before
  // it changes. `self` also keeps it alive meanwhile. The node goes on running, and entered() and
  // left() aren't called.
  auto self = parent_ ? parent_->takeOut(*this) : nullptr;
  z_ = z;
  if (self) parent_->insert(std::move(self));
}

void Node::raise() {
  if (!parent_) return;
  auto self = parent_->takeOut(*this);
  // The highest number so far puts it last among its z, so it is drawn over them.
  order_ = ++parent_->lastOrder_;
  parent_->insert(std::move(self));
}

// Adds a child at its place in the drawing order.
void Node::insert(std::shared_ptr<Node> child) {
  auto at = std::ranges::upper_bound(children_, placeOf(child), {}, placeOf);
  children_.insert(at, std::move(child));
}

std::shared_ptr<Node> Node::takeOut(const Node& child) {
  // No two siblings share an order number, so the search lands on the child itself, provided its
  // key hasn't changed since insert().
  auto at = std::ranges::lower_bound(children_, child.placeAmongSiblings(), {}, placeOf);
  assert(at != children_.end() && at->get() == &child);
  auto taken = std::move(*at);
  children_.erase(at);
  return taken;
}

void Node::addChild(std::shared_ptr<Node> child) {
  assert(child && !inside(*child) && "a node can't be its own parent");
  child->removeFromParent();
  // The parent must be set before changed(), which then tells the new ancestors, and z and order
  // before insert(), which sorts by them. Running comes last, so entered() finds the node in its
  // place in the tree.
  child->parent_ = this;
  child->order_ = ++lastOrder_;
  child->changed();
  insert(child);
  child->setRunning(running_);
}

void Node::addChild(std::shared_ptr<Node> child, int z, int tag) {
  // Taken out first, as z_ may not change while the old parent's list is sorted by it.
  child->removeFromParent();
  child->z_ = z;
  child->tag = tag;
  addChild(std::move(child));
}

void Node::removeFromParent() {
  if (parent_) leave(parent_->takeOut(*this));
}

void Node::removeAllChildren() {
  auto all = std::exchange(children_, {});
  changed();
  for (auto& child : all) child->parent_ = nullptr;  // all are out before the first hears of it
  for (auto& child : all) leave(std::move(child));
}

void Node::leave(std::shared_ptr<Node> node) {
  // Must come before the parent is cleared: it climbs through parent_ to tell the old ancestors
  // that their reach is stale.
  node->changed();
  node->parent_ = nullptr;
  node->setRunning(false);
  // A count of 1 means that `node` here is the only holder. When addChild() moves a child, its
  // caller holds it too, so the timers go on.
  node->silence(node.use_count() == 1);
  if (Director::exists()) director().keepUntilFrameEnd(std::move(node));
}

// Ends the actions of a removed subtree, and the timers of nodes that nobody holds: these live until the end of the
// frame but must not call back.
void Node::silence(bool unheld) {
  stopAllActions();
  // `unheld` stays true only while every node on the way down has no other holder: whatever hangs
  // below a held node lives on with it, timers included.
  if (unheld && owner_) owner_->endAll();
  for (size_t i = 0; i < children_.size(); ++i) {
    Node& child = *children_[i];
    child.silence(unheld && children_[i].use_count() == 1);
  }
}

void Node::setRunning(bool on) {
  if (on == running_) return;
  running_ = on;
  if (touch_) on ? touches().add(*this) : touches().remove(*this);
  if (actions_) on ? director().add(*this) : director().remove(*this);
  on ? entered() : left();
  if (children_.empty()) return;
  auto children = children_;  // entering may add and remove some
  // Skips children that a callback has taken away. Those added by entered() are already running
  // and return at once. It passes running_ and not `on`, as a callback may have changed this node
  // too.
  for (auto& child : children)
    if (child->parent_ == this) child->setRunning(running_);
}

Node* Node::childByTag(int tag) const {
  auto at = std::ranges::find(children_, tag, [](auto& child) { return child->tag; });
  return at == children_.end() ? nullptr : at->get();
}

void Node::removeChildByTag(int tag) {
  if (auto* child = childByTag(tag)) child->removeFromParent();
}

Node* Node::find(std::string_view wanted) {
  if (name == wanted) return this;
  for (auto& child : children_)
    if (auto* found = child->find(wanted)) return found;
  return nullptr;
}

bool Node::inside(const Node& ancestor) const {
  auto* node = this;
  while (node && node != &ancestor) node = node->parent_;
  return node;
}

Transform Node::toScreenTransform() const {
  Transform t = transform();
  // Goes up from the inside out, so each parent's transform is applied after those below it.
  for (auto* node = parent_; node; node = node->parent_) t = node->transform() * t;
  return t;
}

Point Node::toScreen(Point local) const { return toScreenTransform().apply(local); }

Point Node::toLocal(Point screen) const { return toScreenTransform().inverse().apply(screen); }

Rect Node::screenBox() const { return toScreenTransform().box({0, 0, size_.width, size_.height}); }

int Node::run(Action action) {
  if (!actions_) actions_ = std::make_unique<Actions>();
  int handle = actions_->run(*this, std::move(action));
  // A node outside the running scene keeps its actions waiting; setRunning() signs them on when it
  // enters.
  if (running_) director().add(*this);
  return handle;
}

void Node::stopAction(int handle) {
  if (actions_) actions_->stop(handle);
}

void Node::stopAllActions() {
  if (actions_) actions_->stopAll();
}

size_t Node::runningActions() const { return actions_ ? actions_->count() : 0; }

void Node::onTouch(TouchHandler handler) {
  // The new handler brings its own `enabled` and `swallow`, so earlier settings are lost.
  touch_ = std::make_shared<TouchHandler>(std::move(handler));
  if (running_) touches().add(*this);
}

// A node that is switched on without a handler only keeps touches from what lies below it.
void Node::setTouchEnabled(bool on) {
  if (on && !touch_) onTouch({});
  if (touch_) touch_->enabled = on;
}

bool Node::touchEnabled() const { return touch_ && touch_->enabled; }

void Node::setSwallow(bool on) {
  // Does nothing without a handler, so call it after onTouch() or setTouchEnabled(true).
  if (touch_) touch_->swallow = on;
}

bool Node::swallows() const { return touch_ && touch_->swallow; }

Owner& Node::owner() {
  if (!owner_) owner_ = std::make_unique<Owner>();
  return *owner_;
}

ColorLayer::ColorLayer(Size size, Color color, int opacity) : Node(size) {
  setPlacedByCorner(true);
  setColor(color);
  setOpacity(opacity);
}

void ColorLayer::draw(Painter& painter) { painter.fill({0, 0, width(), height()}, color(), opacity()); }
