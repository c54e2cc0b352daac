// How what a cast throws gets to its targets. Each kind of move is a pure function from the cards' places to paths, so
// that the time of every hit is known without a picture. Lengths are design units, on a screen 640 wide.
#pragma once
#include "clock.h"
#include "geometry.h"

namespace moves {

// Two kinds that casts must know by name.
inline constexpr int kPlane = 3;   // a plane drops bombs: pictures of its own
inline constexpr int kCross = 17;  // one picture over a row, then one over a column
inline constexpr int kEffectPlane = 50010004;
inline constexpr int kEffectBomb = 50010005;

struct Target {
  Point at;
  int slot = 0;           // signed, as in the record
  bool attacker = false;  // the attacker is among its own targets
};

// What a move is made from.
struct Shot {
  enum Over { field, lastHit, itself };  // where a picture stands that covers the other side's field
  Size frame{640, 960};
  int slot = 1;  // the attacker's
  Over over = field;
  Point from;
  std::vector<Target> targets;
  double time = 0;   // how long the thrown effect is held; below 0: no time
  double pass = 0;   // one pass of its pictures
  float height = 0;  // of the first one; 0: unknown
  Point offset;
  std::array<Point, 6> across{};  // the places opposite the attacker, from slot 1

  bool own() const { return slot > 0; }
  bool friendly(const Target& t) const { return (t.slot > 0) == own(); }
};

struct Step {
  enum Kind { wait, place, fly, curve, turn, scale, sound, hit } kind = wait;
  double seconds = 0;
  Point to, control1, control2;
  float value = 0;              // degrees clockwise, or the scale
  std::vector<size_t> targets;  // of a hit: positions in the list; none: it hits nobody
  bool over = false;            // from this hit on the cast needn't wait for the move
  bool blast = false;           // the hit shows where the picture is, whoever stands there
};

// The way of one picture. It is seen from its first place to its last step.
struct Path {
  std::vector<Step> steps;
  int effect = 0;  // a picture of its own in place of the thrown one
  bool unseen = false, mirrored = false, loops = false;
  float turnBy = 0;  // beside its way: this far in `turnSeconds`
  double turnSeconds = 0;
  bool spins = false;  // again and again

  Path& wait(double seconds) { return add({.kind = Step::wait, .seconds = seconds}); }
  Path& place(Point at) { return add({.kind = Step::place, .to = at}); }
  Path& fly(double seconds, Point to) { return add({.kind = Step::fly, .seconds = seconds, .to = to}); }
  Path& curve(double seconds, Point c1, Point c2, Point to) {
    return add({.kind = Step::curve, .seconds = seconds, .to = to, .control1 = c1, .control2 = c2});
  }
  Path& turn(float degrees) { return add({.kind = Step::turn, .value = degrees}); }
  Path& scale(float scale) { return add({.kind = Step::scale, .value = scale}); }
  Path& sound() { return add({.kind = Step::sound}); }
  Path& hit(std::vector<size_t> targets, bool over = true) {
    return add({.kind = Step::hit, .targets = std::move(targets), .over = over});
  }
  Path& hit(size_t target) { return hit(std::vector{target}); }
  Path& blast(std::vector<size_t> targets) {
    return add({.kind = Step::hit, .targets = std::move(targets), .over = true, .blast = true});
  }
  Path& spin(double seconds) {
    turnBy = 360;
    turnSeconds = seconds;
    spins = true;
    return *this;
  }

 private:
  Path& add(Step step) {
    steps.push_back(std::move(step));
    return *this;
  }
};

bool known(int kind);
int hits(int kind);  // that each enemy is promised: its damage is split over them
std::vector<Path> plan(int kind, const Shot& shot, Random& random);

// The turn that points a picture, drawn pointing up, from one place to another.
float heading(Point from, Point to, bool own);

}  // namespace moves
