#include "director.h"

#include "action.h"
#include "picture.h"

namespace {
constexpr double kLongestFrame = 0.25;
}

Scheduler& scheduler(Pace pace) { return pace == Pace::game ? director().scheduler : director().playersTime; }

Touches& touches() { return director().touches; }

Scene::Scene() : Node(display().size) { setPlacedByCorner(true); }

void Scene::entered() {
  if (onEnter) guarded("entering a scene", onEnter);
}

Director::Director(Size frame) : display_(Display::fit(frame)), window_(frame) {}

Director::~Director() {
  atEnd_.clear();
  if (scene_) Node::leave(std::move(scene_));
  scheduler.clear();
  playersTime.clear();
  release();
}

void Director::step(double seconds) {
  seconds = std::min(seconds, kLongestFrame);
  frameSeconds_ = seconds;
  touches.pass(seconds);
  poll_();
  playersTime.stepFrame(seconds);
  playersTime.stepTimers(seconds);
  double dt = seconds * timeScale_;
  if (!paused_) {
    time_ += dt;
    scheduler.stepFrame(dt);
  }
  if (!paused_) scheduler.stepTimers(dt);
  if (!paused_) stepActions(dt);
  endFrame();
}

void Director::add(Node& node) {
  auto& slot = node.actions_->slot_;
  if (slot != SIZE_MAX) return;
  slot = acting_.size();
  acting_.push_back(&node);
}

void Director::remove(Node& node) {
  auto& slot = node.actions_->slot_;
  if (slot != SIZE_MAX) acting_[std::exchange(slot, SIZE_MAX)] = nullptr;
}

void Director::stepActions(double dt) {
  for (size_t i = 0, n = acting_.size(); i < n; ++i)
    if (Node* node = acting_[i]) node->actions_->step(*node, dt);
  size_t kept = 0;
  for (Node* node : acting_) {
    if (!node) continue;
    bool acts = node->runningActions() > 0;
    node->actions_->slot_ = acts ? kept : SIZE_MAX;
    if (acts) acting_[kept++] = node;
  }
  acting_.resize(kept);
}

void Director::endFrame() {
  for (auto& fn : std::exchange(atEnd_, {})) guarded("end of frame", fn);
  release();
  freeSome();
}

// Frees what was removed during the frame. That may remove more, which is freed, too.
void Director::release() {
  while (!graveyard_.empty()) auto over = std::exchange(graveyard_, {});
}

void Director::clear() {
  scheduler.clear();  // what the old game has put off would run in the new one
  playersTime.clear();
  replaceScene(std::make_shared<Scene>());
  touches.removeAll();
  release();
  frames.removeUnused();
  resume();
  timeScale_ = 1;
}

void Director::replaceScene(std::shared_ptr<Scene> scene) {
  auto old = std::exchange(scene_, std::move(scene));
  if (old) Node::leave(std::move(old));
  if (scene_) scene_->setRunning(true);
}

// Changes the scene behind a cover that fades in and out. Neither scene takes touches meanwhile.
void Director::fadeTo(std::shared_ptr<Scene> next, double seconds, Color through) {
  if (auto earlier = fade_.lock()) earlier->removeFromParent();
  auto cover = [&](Scene& scene, int opacity) -> Node& {
    auto layer = std::make_shared<ColorLayer>(scene.size(), through, opacity);
    layer->onTouch({.priority = INT_MIN});
    scene.addChild(layer, INT_MAX);
    return *layer;
  };
  cover(*next, 255).run(act::sequence(act::fadeOut(seconds / 2), act::removeSelf()));
  if (!scene_) return replaceScene(std::move(next));
  Node& growing = cover(*scene_, 0);
  fade_ = growing.weak_from_this();
  growing.run(act::sequence(act::fadeTo(seconds / 2, 255), act::call([this, next] { replaceScene(next); })));
}

Director::Counts Director::counts() const {
  size_t actions = 0;
  for (Node* node : acting_) actions += node ? node->runningActions() : 0;
  return {Node::alive(), scheduler.count() + playersTime.count(), touches.count(), Texture::alive(), actions};
}
