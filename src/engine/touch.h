// Touches. One finger at a time; coordinates are screen units.
// Asked in order: lower priority number first, then the topmost in drawing order. A node is asked when the point
// lies in its content box or, when it has no size, in the box of a visible child. Whoever claims the touch in
// `began` gets its later phases wherever the finger goes.
// A swallowing node keeps the touch from all below it, even when its handler claims nothing. One that doesn't lets
// it through: lists scroll under icons. Switching it off inside `began` lets this one touch through; it is on again
// at the touch's next phase.
// Hidden nodes and disabled controls take nothing; a handler with a priority of its own works while hidden.
// What has come under a finger that goes on tapping is no aim of it yet: hurry.h.
#pragma once
#include "geometry.h"
#include "hurry.h"
#include "signal.h"

class Node;

struct TouchHandler {
  std::function<bool(Point)> began;  // true: claims the touch. Absent: claims nothing
  std::function<void(Point)> moved;
  std::function<void(Point)> ended;
  std::function<void(Point)> cancelled;  // absent: `ended` is called
  // A node somewhere inside this one has swallowed a touch. True joins its claimers: lists scroll under their buttons.
  std::function<bool(Point, Node& by)> follows;
  std::function<void(Point by)> wheel;  // turned over the node or anything inside it; how far the content shall move
  int priority = 0;
  bool swallow = true;
  bool veil = false;  // what lies below is seen as ever, so that it isn't new when this has gone
  bool enabled = true;
};

// How far a finger may go and still tap, in design units.
inline constexpr float kTapReach = 15;

class Touches {
 public:
  void began(Point screen);
  void moved(Point screen);
  void ended(Point screen);
  void cancelled();
  // A tap there wouldn't count yet.
  bool comesTooSoon(Point screen) const { return hurry_.comesTooSoon(screen, reachable(screen)); }
  void pass(double seconds) { hurry_.pass(seconds); }  // the player's
  void wheel(Point screen, Point by);
  bool active() const { return active_; }
  Signal<Point> starting;  // each touch, before any node is asked
  Signal<Point> over;      // each touch that wasn't taken back, once the nodes have acted on it
  // The farthest that the finger has been from where it came down, across or up, in design units.
  float travelled() const { return travelled_; }
  // One touch is one tap. Handlers ask this in `began`: only the first, which is the innermost, gets true and may act.
  bool takeTap() { return !std::exchange(tapTaken_, true); }
  Node* asking() const { return asking_; }  // whose handler runs now
  // Takes the touch away from all claimers but one: a list that starts to scroll cancels the pressed button.
  void claimOnly(Node& node);
  void removeAll();                               // every handler of every node, at a restart
  size_t count() const { return nodes_.size(); }  // nodes with a handler in the running scene

 private:
  friend class Node;
  // Whoever claims a touch hears its end, even when it gets another handler meanwhile.
  struct Claim {
    std::weak_ptr<Node> node;
    std::shared_ptr<TouchHandler> handler;
  };
  using Phase = std::function<void(Point)> TouchHandler::*;
  void add(Node& node) { nodes_.insert(&node); }
  void remove(Node& node) { nodes_.erase(&node); }
  std::vector<std::shared_ptr<Node>> under(Point screen) const;  // in the order in which they are asked
  void offer(Point screen);
  void offerToLists();
  void offerAround(Node& swallower, Point screen);
  std::vector<std::shared_ptr<Node>> reachable(Point screen) const;  // by a tap
  void start(Point screen);
  void claim(Node& node);
  bool claims(const Node& node) const;
  void tell(Phase phase, Point screen);
  void call(const Claim& claim, Phase phase, Point screen);
  std::unordered_set<Node*> nodes_;
  std::vector<Claim> claimed_;
  std::vector<std::weak_ptr<Node>> letThrough_;
  Hurry hurry_;
  bool active_ = false, tapTaken_ = false, tooSoon_ = false;
  float travelled_ = 0;
  Point first_, last_;
  Node* asking_ = nullptr;
};
Touches& touches();  // the director's
