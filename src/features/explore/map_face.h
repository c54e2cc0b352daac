// The face on a fight's place on a map, in its ring: of a small monster, a larger one, or the boss.
#pragma once
#include "screen.h"
#include "table.h"

float showMapFace(Piece& place, const Row& stage, int monster, bool grey);  // how wide it is; 0: a place without one
