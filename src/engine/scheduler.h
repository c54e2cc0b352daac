// Timers. What a screen, a node, a cast or a controller starts belongs to an Owner and ends with it.
#pragma once
#include "signal.h"

// A running timer. Letting go of it changes nothing; assigning to it stops the old one.
class Timer {
 public:
  Timer() = default;
  explicit Timer(std::shared_ptr<bool> running) : running_(std::move(running)) {}
  Timer(const Timer&) = delete;
  Timer(Timer&&) noexcept = default;
  Timer& operator=(Timer&& o) noexcept {
    if (this != &o) {
      stop();
      running_ = std::move(o.running_);
    }
    return *this;
  }
  void stop() {
    if (running_) *running_ = false;
    running_.reset();
  }
  bool running() const { return running_ && *running_; }

 private:
  std::shared_ptr<bool> running_;
};

// Free timers: they outlive screens and a restart, so their functions hold values or weak references only.
class Scheduler {
 public:
  using Fn = std::function<void()>;
  // At most one call a frame; time left over is carried on up to one interval, so that countdowns don't drift.
  Timer every(double interval, Fn fn) { return start(interval, true, std::move(fn), {}); }
  // A delay of 0 fires in the next frame, never inside this call.
  Timer after(double seconds, Fn fn) { return start(seconds, false, std::move(fn), {}); }
  // Called every frame with the scaled frame time, until the connection ends.
  [[nodiscard]] Connection eachFrame(std::function<void(double)> fn) { return frame_.connect(std::move(fn)); }

  void stepFrame(double dt) {  // first in each frame that isn't paused
    ++frameNumber_;
    frame_(dt);
  }
  void stepTimers(double dt);
  // Counts the frames. An action or timer that starts during a frame begins to count time with the next one.
  uint64_t frameNumber() const { return frameNumber_; }
  size_t count() const;  // live timers
  void clear();          // for the end of the process and for tests

 private:
  friend class Owner;
  struct Entry {
    double interval, passed;
    bool repeats;
    Fn fn;
    std::shared_ptr<bool> running;
    std::weak_ptr<void> owner;
    bool owned;
    uint64_t born;  // frame number
    bool live() const { return *running && !(owned && owner.expired()); }
  };
  Timer start(double seconds, bool repeats, Fn fn, const std::shared_ptr<void>& owner);
  std::vector<std::shared_ptr<Entry>> entries_;
  Signal<double> frame_;
  uint64_t frameNumber_ = 0;
};

// Whose seconds a timer counts. A fight runs the game's up to three times as fast, and its pause stops them; those of
// the player, who reads or waits for an answer, go on as ever.
enum class Pace { game, player };
Scheduler& scheduler(Pace pace = Pace::game);  // the director's

// Owns timers and connections: they end when it ends, silently.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  virtual ~Owner() = default;

  Timer every(double interval, std::function<void()> fn, Pace pace = Pace::game);
  Timer after(double seconds, std::function<void()> fn, Pace pace = Pace::game);
  void keep(Connection connection) {
    auto& kept = now().connections_;
    std::erase_if(kept, [](auto& old) { return old.over(); });
    kept.push_back(std::move(connection));
  }

  // Runs fn, which fills this object with new content. The timers, connections and taps that fn starts end with the
  // next refill.
  template <class F> void refill(const F& fn) {
    filling_ = std::make_unique<Owner>();
    fills_ = true;
    guarded("filling", fn);
    fills_ = false;
  }

  // Wraps a callback handed to someone who may outlive this object: after the end it does nothing.
  template <class F> auto whileAlive(F fn) const {
    return [alive = std::weak_ptr<void>(alive_), fn = std::move(fn)](auto&&... args) mutable {
      if (!alive.expired()) fn(std::forward<decltype(args)>(args)...);
    };
  }
  std::weak_ptr<void> alive() const { return alive_; }
  // Ends all of it now, while the object itself still waits for its release.
  void endAll() {
    alive_ = std::make_shared<char>();
    connections_.clear();
    if (filling_) filling_->endAll();
  }

 protected:
  bool fills() const { return fills_; }  // a filling runs

 private:
  Owner& now() { return fills_ ? *filling_ : *this; }
  std::unique_ptr<Owner> filling_;
  bool fills_ = false;
  std::shared_ptr<void> alive_ = std::make_shared<char>();
  std::vector<Connection> connections_;
};
