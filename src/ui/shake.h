// How a screen shakes: a new place every second frame, and back.
#pragma once
#include "geometry.h"

inline constexpr Point kShaken[] = {{-5, -8}, {4, 2}, {-3, -4}, {0, 0}};
