// A tap on what is no button: a list row, an icon, a figure. It counts unless the finger has been more than 15 away,
// across or up, since it came down. It keeps no touch to itself: lists scroll under it. One tap, one action: of an icon
// in a row, and the row, only the icon acts.
//   onTap(iconNod, [this] { ... });      // in a screen or a piece, whose own it is: it ends with that (screen.h)
#pragma once
#include "control.h"

// With a reach of HUGE_VALF a drag counts, too.
void onTap(Node& node, std::function<void()> fn, float reach = kTapReach);

// The button clicks and swells for a moment, then acts; meanwhile it takes no further tap.
void onPop(Button& button, std::function<void()> fn);
