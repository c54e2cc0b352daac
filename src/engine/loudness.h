// Measures how loud people hear a sound, in LUFS. The build asks it about music, the sound card about effects. Samples
// are floats, 44100 pairs of left and right a second.
#pragma once
#include <span>

struct Heard {
  double loudness = -70;      // of the whole, without its quiet parts
  double loudest = -70;       // of the loudest 0.4 s
  double begin = 0, end = 0;  // in seconds, without a slow beginning or end
};
Heard listenTo(std::span<const float> samples);
