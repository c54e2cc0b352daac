// Where the cards stand: two rows of three on either side. Slots 1 to 3 are in front, 4 to 6 behind; the enemy's are
// negative and counted from the other end.
#pragma once
#include "director.h"

namespace slots {

inline constexpr float kRowGap = 188, kTop = 115, kBottom = 150, kSide = 142, kMove = 400;  // design units

inline float moveDistance() { return kMove * display().UIScale; }  // that a walk-in covers

inline float middle() { return (display().height + (kBottom - kTop) * display().UIScale) / 2; }  // between the sides

inline Point positionOf(int slot) {
  const float s = display().UIScale, side = kSide * s, step = display().width / 2 - side;
  const int at = std::abs(slot);
  const float column = float((at - 1) % 3) * step, row = at > 3 ? 0 : kRowGap * s;
  if (slot > 0) return {side + column, kBottom * s + row};
  return {display().width - side - column, display().height - kTop * s - row};
}

// Among the cards: the acting one is drawn last, the lower row of a side over the upper one.
enum Depth { up = -2, down = -1, shadow = 0, top = 1 };
inline Depth depthOf(int slot) { return (slot > 0) == (std::abs(slot) > 3) ? down : up; }

}  // namespace slots
