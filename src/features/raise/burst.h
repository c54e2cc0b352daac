// The burst of light behind a hero, in his grade's colour.
#pragma once
#include "frames.h"

inline std::shared_ptr<const Frame> burstOf(int quality) {
  return frames().file(fmt::format("ground/burst{}.jpg", std::clamp(quality, 1, 7)));
}
