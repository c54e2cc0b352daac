// Between screen units and the design units that screens are laid out in.
#pragma once
#include "director.h"

inline Point UIPoint2HD(Point p) { return p * (1 / display().UIScale); }
