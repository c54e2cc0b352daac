// Sends a picture along each path of a move.
#pragma once
#include "cast_layer.h"
#include "moves.h"

struct FlightEvents {
  std::function<void()> sound;  // a path has come to the attack's sound
  std::function<void(const moves::Step& hit, Point at)> hit;
  std::function<void()> landed;  // after the end of the last path
};

void launch(CastLayer& layer, int effect, const moves::Shot& shot, const std::vector<moves::Path>& paths,
            FlightEvents events);
