/*
 * Runs changes on a node over time. The functions in `act` build trees of steps: tweens, instant
 * callbacks and films do the work, while sequences, parallels and loops drive other steps.
 * Actions::run starts a tree at once, and Actions::step updates it frame by frame until it gives
 * back a time of zero or more. That time passes on to the next step, so chains don't lag behind by
 * parts of frames. A callback may stop actions in the middle of an update, so these are only
 * marked then and removed after the loop, and the steps ask stopped() before they go on.
 */
#include "action.h"

#include "node.h"
#include "sprite.h"

namespace {
// Ten times 0.1 adds up to slightly less than 1 in doubles; without this slack a tween of one
// second would need an eleventh frame.
constexpr double kTiny = 1e-6;  // sums of frame times must not miss their end

float mix(float from, float to, float t) {  // exact at both ends
  return from * (1 - t) + to * t;
}
Point mix(Point from, Point to, float t) { return {mix(from.x, to.x, t), mix(from.y, to.y, t)}; }

// Something that goes from 0 to 1. `begin` looks at the node as it stands and gives the function that moves it.
class Tween : public ActionStep {
 public:
  using Apply = std::function<void(Node&, float)>;
  using Begin = std::function<Apply(Node&)>;
  Tween(double seconds, Begin begin) : seconds_(seconds), begin_(std::move(begin)) {}
  // `begin_` runs again at each start, so a repeated tween sets out from where the node is by
  // then. Applying 0 at once shows the first state before any time has passed.
  void start(Node& node) override {
    time_ = 0;
    apply_ = begin_(node);
    apply_(node, 0);
  }
  double update(Node& node, double dt) override {
    time_ += dt;
    // A length of zero or less never gets into this branch, so there is no division by zero.
    if (time_ + kTiny < seconds_) {
      apply_(node, float(time_ / seconds_));
      return -1;
    }
    apply_(node, 1);
    // A tween of 0.3 that stands at 0.29 and gets 0.02 gives back 0.01. The clamp matters at both
    // ends: the slack can make the difference slightly negative, which would read as "still
    // going", and a negative length would give back more than came in.
    return std::clamp(time_ - seconds_, 0., dt);
  }

 private:
  double seconds_, time_ = 0;
  Begin begin_;
  Apply apply_;
};

Action tween(double seconds, Tween::Begin begin) { return Action(std::make_unique<Tween>(seconds, std::move(begin))); }

class Instant : public ActionStep {
 public:
  explicit Instant(std::function<void(Node&)> fn) : fn_(std::move(fn)) {}
  double update(Node& node, double dt) override {
    guarded("action", fn_, node);
    return dt;
  }

 private:
  std::function<void(Node&)> fn_;
};

Action instant(std::function<void(Node&)> fn) { return Action(std::make_unique<Instant>(std::move(fn))); }

// Shows the frames of a film one after the other.
class Film : public ActionStep {
 public:
  Film(FrameAnimation animation, std::function<void()> afterPass)
      : animation_(std::move(animation)), afterPass_(std::move(afterPass)) {}
  void start(Node& node) override {
    time_ = 0;
    pictures_.clear();
    // Names that aren't loaded are left out, which also makes the film shorter.
    for (auto& name : animation_.frames) {
      if (auto frame = frames().find(name)) pictures_.push_back(std::move(frame));
      else warnOnce("frame \"{}\" of an animation is not loaded", name);
    }
    show(node);
  }
  double update(Node& node, double dt) override {
    double length = double(pictures_.size()) * std::max(animation_.delay, 0.);
    time_ += dt;
    show(node);
    // A long frame can end several passes, each with its callback: with a length of 0.2 and 0.5 to
    // spend, two passes end and the third stands at 0.1.
    while (time_ + kTiny >= length) {
      time_ = std::clamp(time_ - length, 0., dt);
      if (afterPass_) guarded("end of a frame animation", afterPass_);
      // The callback may have stopped this very action; nothing more may be shown then.
      if (node.actions()->stopped()) return -1;
      if (!animation_.loop || pictures_.empty()) return time_;
      show(node);
      if (length < kTiny) break;  // one pass a frame is enough
    }
    return -1;
  }

 private:
  void show(Node& node) {
    auto* sprite = dynamic_cast<Sprite*>(&node);
    if (!sprite || pictures_.empty()) return;
    // At the end of a pass, or without a delay, the index lies past the last picture, and the
    // minimum below keeps that last one on show.
    double at = animation_.delay > 0 ? (time_ + kTiny) / animation_.delay : double(pictures_.size());
    sprite->setFrame(pictures_[std::min(size_t(at), pictures_.size() - 1)]);
  }
  FrameAnimation animation_;
  std::function<void()> afterPass_;
  std::vector<std::shared_ptr<const Frame>> pictures_;
  double time_ = 0;
};

using Steps = std::vector<std::unique_ptr<ActionStep>>;

class Sequence : public ActionStep {
 public:
  explicit Sequence(Steps steps) : steps_(std::move(steps)) {}
  void start(Node& node) override {
    at_ = 0;
    // The later steps start only when their turn comes, so each sees the node as the one before
    // left it.
    if (!steps_.empty()) steps_[0]->start(node);
  }
  double update(Node& node, double dt) override {
    // One update can run through several steps: with 0.25 to spend, a move of 0.1 leaves 0.15 for
    // what follows. An empty sequence gives everything back.
    while (at_ < steps_.size()) {
      dt = steps_[at_]->update(node, dt);
      if (dt < 0 || node.actions()->stopped()) return -1;
      if (++at_ < steps_.size()) steps_[at_]->start(node);
    }
    return dt;
  }

 private:
  Steps steps_;
  size_t at_ = 0;
};

class Parallel : public ActionStep {
 public:
  explicit Parallel(Steps steps) : steps_(std::move(steps)) {}
  void start(Node& node) override {
    over_.assign(steps_.size(), false);
    for (auto& step : steps_) step->start(node);
  }
  double update(Node& node, double dt) override {
    double rest = dt;
    bool over = true;
    for (size_t i = 0; i < steps_.size(); ++i) {
      // A step that is over must not be updated again, or a callback would fire every frame until
      // the longest step ends.
      if (over_[i]) continue;
      double left = steps_[i]->update(node, dt);
      if (node.actions()->stopped()) return -1;
      if (left < 0) over = false;
      else {
        over_[i] = true;
        // The smallest remainder belongs to the step that ended last: with 0.5 to spend, tweens of
        // 0.1 and 0.3 leave 0.4 and 0.2, so 0.2 goes on.
        rest = std::min(rest, left);
      }
    }
    return over ? rest : -1;
  }

 private:
  Steps steps_;
  std::vector<bool> over_;
};

class Forever : public ActionStep {
 public:
  explicit Forever(std::unique_ptr<ActionStep> step) : step_(std::move(step)) {}
  void start(Node& node) override { step_->start(node); }
  double update(Node& node, double dt) override {
    while (true) {
      double rest = step_->update(node, dt);
      if (rest < 0 || node.actions()->stopped()) return -1;
      // Comes before the check below, so that the step is ready for the next frame also when the
      // loop ends here.
      step_->start(node);
      if (dt - rest < kTiny) return -1;  // a pass that takes no time runs once a frame
      dt = rest;
    }
  }

 private:
  std::unique_ptr<ActionStep> step_;
};

Steps stepsOf(std::vector<Action> actions) {
  Steps steps;
  for (auto& action : actions) steps.push_back(action.take());
  return steps;
}
}  // namespace

namespace act {
Action place(Point to) {
  return instant([=](Node& node) { node.setPosition(to); });
}

Action moveTo(double seconds, Point to) {
  return tween(seconds, [=](Node& node) {
    // `from` is read when the move starts, not when the action is built.
    return [=, from = node.position()](Node& n, float t) { n.setPosition(mix(from, to, t)); };
  });
}

// Moves the node by a distance. Other actions may move it at the same time.
Action moveBy(double seconds, Point by) {
  return tween(seconds, [=](Node& node) {
    return [=, from = node.position(), last = node.position()](Node& n, float t) mutable {
      // What the position differs from `last` is what others moved meanwhile, and `from` takes it
      // over. Moving by 10 from 0, this sets 5 at half time; if another action makes that 8,
      // `from` becomes 3 and the end 13.
      from = from + (n.position() - last);
      last = from + by * t;
      n.setPosition(last);
    };
  });
}

Action bezierTo(double seconds, Point control1, Point control2, Point to) {
  return tween(seconds, [=](Node& node) {
    return [=, from = node.position()](Node& n, float t) {
      float u = 1 - t;
      n.setPosition(from * (u * u * u) + control1 * (3 * u * u * t) + control2 * (3 * u * t * t) + to * (t * t * t));
    };
  });
}

Action rotateTo(double seconds, float degrees) {
  return tween(seconds, [=](Node& node) {
    // std::remainder gives the turn between -180 and 180. From 350 to 10 it is 20, so `from`
    // becomes -10, which looks the same as 350, and the node turns 20 degrees instead of 340 back.
    float from = degrees - std::remainder(degrees - node.rotation(), 360.f);
    return [=](Node& n, float t) { n.setRotation(mix(from, degrees, t)); };
  });
}

Action rotateBy(double seconds, float degrees) {
  return tween(seconds, [=](Node& node) {
    return [=, from = node.rotation()](Node& n, float t) { n.setRotation(from + degrees * t); };
  });
}

Action scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }

Action scaleTo(double seconds, float x, float y) {
  return tween(seconds, [=](Node& node) {
    return [=, from = Point{node.scaleX(), node.scaleY()}](Node& n, float t) {
      n.setScale(mix(from.x, x, t), mix(from.y, y, t));
    };
  });
}

Action fadeIn(double seconds) {
  return tween(seconds, [](Node&) { return [](Node& n, float t) { n.setOpacity(int(mix(0, 255, t))); }; });
}

Action fadeOut(double seconds) { return fadeTo(seconds, 0); }

Action fadeTo(double seconds, int opacity) {
  return tween(seconds, [=](Node& node) {
    // The cast cuts off fractions, so it matters that `mix` is exact at its ends: 254.99 would
    // leave the node at 254.
    return [=, from = node.opacity()](Node& n, float t) { n.setOpacity(int(mix(float(from), float(opacity), t))); };
  });
}

Action delay(double seconds) {
  return tween(seconds, [](Node&) { return [](Node&, float) {}; });
}

Action call(std::function<void()> fn) {
  return instant([fn = std::move(fn)](Node&) { fn(); });
}

Action show() {
  return instant([](Node& node) { node.setVisible(true); });
}

Action hide() {
  return instant([](Node& node) { node.setVisible(false); });
}

Action removeSelf() {
  return instant([](Node& node) { node.removeFromParent(); });
}

Action frames(FrameAnimation animation, std::function<void()> afterPass) {
  return Action(std::make_unique<Film>(std::move(animation), std::move(afterPass)));
}

Action sequence(std::vector<Action> steps) { return Action(std::make_unique<Sequence>(stepsOf(std::move(steps)))); }

Action parallel(std::vector<Action> steps) { return Action(std::make_unique<Parallel>(stepsOf(std::move(steps)))); }

Action forever(Action step) { return Action(std::make_unique<Forever>(step.take())); }
}  // namespace act

int Actions::run(Node& node, Action action) {
  // Remembers the frame, so that an update still to come in the same frame counts no time for this
  // action.
  auto entry = std::make_unique<Entry>(Entry{next_, action.take(), scheduler().frameNumber()});
  entry->step->start(node);
  entries_.push_back(std::move(entry));
  return next_++;
}

void Actions::stop(int handle) {
  for (auto& entry : entries_)
    if (entry->handle == handle) entry->gone = true;
  sweep();
}

void Actions::stopAll() {
  for (auto& entry : entries_) entry->gone = true;
  sweep();
}

// Leaves out those that are stopped but not yet removed.
size_t Actions::count() const { return size_t(std::ranges::count(entries_, false, &Entry::gone)); }

void Actions::step(Node& node, double dt) {
  uint64_t frame = scheduler().frameNumber();
  // Callbacks may add entries and so move the list's storage; `current_` stays valid because each
  // entry has its own allocation.
  for (size_t i = 0, n = entries_.size(); i < n; ++i) {  // those started meanwhile wait for the next frame
    current_ = entries_[i].get();
    // An action stepped earlier in this loop may have stopped this one.
    if (current_->gone) continue;
    bool over = true;  // also when it throws
    guarded("action", [&] { over = current_->step->update(node, current_->born == frame ? 0 : dt) >= 0; });
    if (over) current_->gone = true;
  }
  // Must be cleared first, or sweep() would return without removing anything.
  current_ = nullptr;
  sweep();
}

// Removes ended actions, but not while one of them is still being stepped.
void Actions::sweep() {
  if (current_) return;
  std::vector<std::unique_ptr<Entry>> over;  // goes last: what their callbacks hold may come back here
  for (auto& entry : entries_)
    if (entry->gone) over.push_back(std::move(entry));
  // The list must be free of null entries before `over` is destroyed at the end of the function,
  // as a destructor may call stop() and walk through the list.
  if (!over.empty()) std::erase(entries_, nullptr);
}
