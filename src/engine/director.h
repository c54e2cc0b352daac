// The frame loop, the running scene and the screen. Window, clock and sound card are outside of it, so the same
// program runs without a display and faster than real time.
#pragma once
#include "frames.h"
#include "node.h"
#include "scheduler.h"
#include "service.h"
#include "skeleton.h"

// The screen as the game sees it, fixed once per process from the first frame's size.
struct Display {
  Size size;
  float width = 0, height = 0;
  float UIScale = 1;     // screen units in a design unit
  Size PreferredUISize;  // the screen in design units: 640 wide, 960 or more high
  float UIScaleToFullScreen() const { return std::max(1.f, PreferredUISize.height / 960); }
  static Display fit(Size frame);  // a frame of 2:3 to 9:16 keeps its pixels, others get 640 x 960
};

class Scene : public Node {
 public:
  Scene();
  std::function<void()> onEnter;
  std::function<void()> onBack;  // the device's back key
  void entered() override;
};

class Director : public Service<Director> {
 public:
  explicit Director(Size frame);
  ~Director();

  const Display& display() const { return display_; }
  void setFrameInterval(double seconds) { interval_ = seconds; }
  double frameInterval() const { return interval_; }

  // One frame without a window: events, per-frame callbacks, timers, actions, end-of-frame work. `seconds` is real
  // time; everything but events runs on it times the time scale. After an absence one frame is no longer than a quarter
  // of a second: what runs goes on where it was.
  void step(double seconds);
  void draw(Canvas& canvas);
  void readWith(const Texture& first);  // begins to read all other pictures that the frame in progress needs
  bool savePicture(const std::string& path, Size pixels = {});  // a PNG of the screen; {}: the frame's own size

  void setTimeScale(double scale) { timeScale_ = scale; }
  double timeScale() const { return timeScale_; }
  void pause() { paused_ = true; }  // actions, timers, per-frame callbacks stop; drawing and touches go on
  void resume() { paused_ = false; }
  bool paused() const { return paused_; }
  double time() const { return time_; }                  // scaled time since the start
  double frameSeconds() const { return frameSeconds_; }  // real time of this frame: lists scroll while paused

  Scene* scene() const { return scene_.get(); }
  void replaceScene(std::shared_ptr<Scene> scene);  // at once
  void fadeTo(std::shared_ptr<Scene> scene, double seconds, Color through = {});
  // Runs after all callbacks of this frame: releases, restarts.
  void atFrameEnd(std::function<void()> fn) { atEnd_.push_back(std::move(fn)); }
  void keepUntilFrameEnd(std::shared_ptr<void> thing) { graveyard_.push_back(std::move(thing)); }
  // Back to how it all began, for a restart; at the end of a frame only. Leaves an empty scene, no touch handler and no
  // picture that nothing shows. Free timers, connections and the screen's measures survive.
  void clear();
  // Native, network and HTTP events are taken in here, before everything else in a frame.
  [[nodiscard]] Connection pollEachFrame(std::function<void()> fn) { return poll_.connect(std::move(fn)); }

  void setWindow(Size pixels);               // a later change of the window only scales the picture
  Point windowToScreen(Point pixels) const;  // a position in the window (y down) to screen units
  Transform screenToPixels(Size pixels) const;

  Scheduler scheduler;
  Scheduler playersTime;  // Pace::player
  Touches touches;
  Frames frames;
  Skeletons skeletons;

  struct Counts {
    size_t nodes, timers, handlers, textures, actions;
    bool operator==(const Counts&) const = default;
  };
  Counts counts() const;

 private:
  friend class Node;
  void add(Node& node);  // nodes with running actions
  void remove(Node& node);
  void stepActions(double dt);
  void endFrame();
  void visit(Canvas& canvas);
  void release();
  Display display_;
  Size window_;
  double interval_ = 1.0 / 60, timeScale_ = 1, time_ = 0, frameSeconds_ = 0;
  bool paused_ = false;
  std::shared_ptr<Scene> scene_;
  Canvas* drawing_ = nullptr;  // of the frame in progress, until its pictures are read
  std::vector<Node*> acting_;  // with gaps, closed after each frame's actions
  std::weak_ptr<Node> fade_;   // what covers the old scene until the next one comes
  std::vector<std::function<void()>> atEnd_;
  std::vector<std::shared_ptr<void>> graveyard_;
  Signal<> poll_;
};
inline Director& director() { return Director::get(); }
inline const Display& display() { return director().display(); }
