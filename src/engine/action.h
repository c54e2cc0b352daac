// What a node does over time. All linear. Build with the functions below and hand to Node::run:
//   node.run(act::sequence(act::moveTo(0.3, {100, 40}), act::call([this] { arrived(); })));
// An action of zero or negative length completes in the same update; time left over goes to the next step.
#pragma once
#include "animation.h"
#include "geometry.h"

class Node;

// One step of an action. `start` comes at once when the node is told to run it, and again for each repeat; `update`
// gets the frame time and gives back what it did not use, or a negative number while it goes on.
class ActionStep {
 public:
  virtual ~ActionStep() = default;
  virtual void start(Node&) {}
  virtual double update(Node&, double dt) = 0;
};

class Action {
 public:
  explicit Action(std::unique_ptr<ActionStep> step) : step_(std::move(step)) {}
  std::unique_ptr<ActionStep> take() { return std::move(step_); }

 private:
  std::unique_ptr<ActionStep> step_;
};

namespace act {
Action place(Point to);
Action moveTo(double seconds, Point to);
Action moveBy(double seconds, Point by);
Action bezierTo(double seconds, Point control1, Point control2, Point to);  // control points are absolute
Action rotateTo(double seconds, float degrees);                             // the shorter way round
Action rotateBy(double seconds, float degrees);                             // as many turns as asked
Action scaleTo(double seconds, float scale);
Action scaleTo(double seconds, float x, float y);
Action fadeIn(double seconds);  // from 0
Action fadeOut(double seconds);
Action fadeTo(double seconds, int opacity);
Action delay(double seconds);
Action call(std::function<void()> fn);
Action show();
Action hide();
Action removeSelf();
Action frames(FrameAnimation animation, std::function<void()> afterPass = {});  // on a Sprite
Action sequence(std::vector<Action> steps);
Action parallel(std::vector<Action> steps);  // over with the longest
Action forever(Action step);

template <class... A> std::vector<Action> list(A&&... a) {
  std::vector<Action> all;
  all.reserve(sizeof...(a));
  (all.push_back(std::move(a)), ...);
  return all;
}
template <class... A> Action sequence(Action first, A&&... rest) {
  return sequence(list(std::move(first), std::move(rest)...));
}
template <class... A> Action parallel(Action first, A&&... rest) {
  return parallel(list(std::move(first), std::move(rest)...));
}
}  // namespace act

// The running actions of one node.
class Actions {
 public:
  int run(Node& node, Action action);
  void stop(int handle);
  void stopAll();
  size_t count() const;
  void step(Node& node, double dt);
  // Whether the action being stepped was stopped by a callback of its own: the steps after that callback must not run.
  bool stopped() const { return current_ && current_->gone; }

 private:
  friend class Director;
  struct Entry {
    int handle;
    std::unique_ptr<ActionStep> step;
    uint64_t born;  // frame number
    bool gone = false;
  };
  void sweep();
  std::vector<std::unique_ptr<Entry>> entries_;
  Entry* current_ = nullptr;
  int next_ = 1;
  size_t slot_ = SIZE_MAX;  // in the director's list
};
