// How a row of the effect table looks: states on cards, the light around an attacker, what flies and what it leaves.
#pragma once
#include "animation.h"
#include "node.h"

struct EffectLook {
  enum Kind { nothing, skeletal, film };
  Kind kind = nothing;                // particles and missing rows show nothing and are over at once
  std::string name;                   // the folder and the stem of its files
  FrameAnimation plain;               // as a light or a state
  std::vector<FrameAnimation> films;  // thrown: the pictures that fly together take turns with them
  double pass = 0;                    // how long it takes to play once
  double time = -1;                   // how long a thrown one is held; -1: there is no such row
  Size picture;                       // of the first frame; none for a skeletal one
  Point offset;
  float scale = 1;
  bool loops = false;

  bool behindCard = false;                                          // as a light or a state
  bool fromBottom = false, turnsForEnemy = false, clipped = false;  // thrown

  static constexpr int firstState = 20010001, lastState = 20010010;  // the rows of the states that cards can be in

  static EffectLook of(int id);  // its sheets must be loaded for it to show
  static std::vector<std::string> sheets(int id);

  std::shared_ptr<Node> make() const;  // hidden until played
  // Plays it on such a node, once or again and again; `over` comes after each pass. `n` counts those that fly together,
  // from 1; 0: it isn't thrown.
  void play(Node& node, size_t n, bool again, std::function<void()> over = {}) const;
};
