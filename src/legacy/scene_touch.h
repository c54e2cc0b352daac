// Touches on the scene rather than on screens: one touch shared by several handlers, taps on places of the map, and the
// joystick that steers the captain.
#pragma once
#include "geometry.h"
#include "signal.h"

class Node;

namespace legacy {

inline constexpr int kTouchPriority_standardLow = 5, kTouchPriority_low = 6;  // buckets: 1 is asked first, 7 last

struct SceneToucher {
  virtual ~SceneToucher() = default;
  virtual bool onTouchBegan(Point p) = 0;  // true: it hears the rest of this touch
  virtual void onTouchMoved(Point) {}
  virtual void onTouchEnded(Point) {}
  bool isSwallowTouch = false;  // those after it never see a touch that it takes
};

class SceneTouchLayer {
 public:
  void attachTo(Node& scene);  // whose touches it gets
  void add(SceneToucher& handler, int bucket);
  void remove(SceneToucher& handler, int bucket);
  bool began(Point p);  // in design units
  void moved(Point p);
  void ended(Point p);  // cancelled, too

 private:
  struct Entry {
    SceneToucher* handler;
    bool inTouch = false;
  };
  std::vector<SceneToucher*> holding() const;
  Entry* find(SceneToucher* handler);
  std::array<std::vector<Entry>, 7> buckets_;
};

struct TapTarget {
  virtual ~TapTarget() = default;
  virtual void onTap() = 0;
  virtual void onTouchDown() = 0;
  virtual void onTouchUp() = 0;
};

// Rectangles of the map that can be tapped. A finger that leaves one has let it go, even if it comes back.
class SceneTouchHandler : public SceneToucher {
 public:
  explicit SceneTouchHandler(std::function<Point(Point)> positionFromScreen) : toMap_(std::move(positionFromScreen)) {}
  void init(SceneTouchLayer& layer);
  void addItem(const Rect& rect, TapTarget& target);
  void removeItem(TapTarget& target);
  bool onTouchBegan(Point p) override;
  void onTouchMoved(Point p) override;
  void onTouchEnded(Point p) override;

 private:
  TapTarget* at(Point p) const;
  std::function<Point(Point)> toMap_;
  std::vector<std::pair<Rect, TapTarget*>> items_;  // a free slot has no target
  TapTarget* current_ = nullptr;
};

// Who the joystick steers.
struct Steered {
  virtual ~Steered() = default;
  virtual bool exists() const { return true; }
  virtual bool canMove() const = 0;
  virtual void setMoveDirection(Point direction) = 0;
  virtual void moveToward(Point direction) = 0;
  virtual void stopMoving() = 0;
  virtual void reqPlayerMove(Point direction) = 0;  // asks the server: it can't move by itself now
};

class Input {
 public:
  explicit Input(Steered& player) : player_(player) {}
  void markOutOfControl() { ++outOfControlMark_; }
  void markInControl() { --outOfControlMark_; }
  void clearControlMark() { outOfControlMark_ = 0; }
  bool isInControl() const { return outOfControlMark_ < 1; }

  void handleDirectionInput(std::optional<double> radians);  // snaps to one of eight directions; nothing: let go
  void clear() { eighth_.reset(); }
  bool checkToResumeMoving();
  bool movePlayerToward(Point direction);
  bool stopMovingPlayer();
  std::optional<Point> dir() const;
  Signal<> inputDirection;

 private:
  Steered& player_;
  std::optional<int> eighth_;  // of a full turn
  int outOfControlMark_ = 0;
};

}  // namespace legacy
