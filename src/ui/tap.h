// A tap on what is no button: a list row, an icon, a figure. It counts unless the finger has been more than 15 away,
// across or up, since it came down. It keeps no touch to itself: lists scroll under it. One tap, one action: of an icon
// in a row, and the row, only the icon acts.
//   onTap(iconNod, [this] { ... });      // in a screen or a piece, whose own it is: it ends with that (screen.h)
#pragma once
#include "control.h"

struct TapRule {
  float reach = kTapReach;              // HUGE_VALF: a drag counts, too
  bool atOnce = false;                  // when the finger comes down
  bool inside = false;                  // the finger must leave the node where it touched it: on the node
  std::function<void(bool held)> held;  // for a pressed look
};
void onTap(Node& node, std::function<void()> fn, const TapRule& rule = {});

// The button clicks and swells for a moment, then acts; meanwhile it takes no further tap.
void onPop(Button& button, std::function<void()> fn);
