// The burst of light behind a hero or a thing, in the colour of its quality.
#pragma once
#include "frames.h"

inline std::shared_ptr<const Frame> burstOf(int quality) {
  return frames().file(fmt::format("ground/burst{}.jpg", std::clamp(quality, 1, 7)));
}
