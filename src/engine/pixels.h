// Arithmetic on pixels, several at a time. A pixel is 32 bits, ARGB, its colours multiplied by its alpha: so pictures
// mix, shrink and blur without fringes.
#pragma once
#include <SDL_surface.h>

#include "pch.h"

namespace pixels {
inline uint32_t* row(const SDL_Surface* s, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<char*>(s->pixels) + ptrdiff_t(y) * s->pitch);
}

using Bytes = uint8_t __attribute__((vector_size(16)));   // four pixels
using Words = uint16_t __attribute__((vector_size(16)));  // two pixels, with room to multiply

inline Bytes load(const uint32_t* p) {
  Bytes b;
  std::memcpy(&b, p, sizeof b);
  return b;
}
inline void store(uint32_t* p, Bytes b) { std::memcpy(p, &b, sizeof b); }
// Put together in registers: to write two halves into memory and read them as one takes ten times longer.
inline Bytes join(uint64_t first, uint64_t second) {
  using Halves = uint64_t __attribute__((vector_size(16)));
  return (Bytes)Halves{first, second};
}
inline uint64_t two(const uint32_t* p) {
  uint64_t pixels;
  std::memcpy(&pixels, p, sizeof pixels);
  return pixels;
}
inline Words low(Bytes b) {
  return (Words)__builtin_shufflevector(b, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23);
}
inline Words high(Bytes b) {
  return (Words)__builtin_shufflevector(b, Bytes{}, 8, 24, 9, 25, 10, 26, 11, 27, 12, 28, 13, 29, 14, 30, 15, 31);
}
inline Bytes pack(Words a, Words b) {
  return __builtin_shufflevector((Bytes)a, (Bytes)b, 0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30);
}
inline Words alpha(Words w) { return __builtin_shufflevector(w, w, 3, 3, 3, 3, 7, 7, 7, 7); }
inline Words div255(Words w) {
  const Words t = w + 128;
  return (t + (t >> 8)) >> 8;
}
inline Words over(Words top, Words below) { return top + div255(below * (255 - alpha(top))); }
inline Words mix(Words a, Words b, Words share) { return ((a << 8) + (b - a) * share) >> 8; }  // share of b, of 256

// Calls op(pixels...) for four pixels at a time and writes what it gives to `out`; the inputs are read in step.
template <class Op, class... In> void each(uint32_t* out, int n, Op op, const In*... in) {
  int i = 0;
  for (; i + 4 <= n; i += 4) store(out + i, op(load(in + i)...));
  if (i == n) return;
  auto rest = [&](const uint32_t* p) {
    uint32_t four[4] = {};
    std::copy_n(p + i, n - i, four);
    return load(four);
  };
  uint32_t four[4];
  store(four, op(rest(in)...));
  std::copy_n(four, n - i, out + i);
}

inline uint32_t solid(uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
  auto times = [a](uint32_t v) { return (v * a + 127) / 255; };
  return uint32_t(a) << 24 | times(r) << 16 | times(g) << 8 | times(b);
}
inline Bytes four(uint32_t pixel) {
  const uint32_t all[4] = {pixel, pixel, pixel, pixel};
  return load(all);
}

inline void grey(uint32_t* row, int n) {
  const Words share = {29, 150, 77, 0, 29, 150, 77, 0}, onlyAlpha = {0, 0, 0, 0xffff, 0, 0, 0, 0xffff};
  auto one = [&](Words w) {
    const Words s = w * share, t = s + __builtin_shufflevector(s, s, 1, 0, 3, 2, 5, 4, 7, 6);
    const Words light = (t + __builtin_shufflevector(t, t, 2, 3, 0, 1, 6, 7, 4, 5)) >> 8;
    return (light & ~onlyAlpha) | (w & onlyAlpha);
  };
  each(
      row, n, [&](Bytes b) { return pack(one(low(b)), one(high(b))); }, row);
}

inline uint32_t mixTwo(uint32_t a, uint32_t b, uint32_t share) {  // share of b, of 256
  constexpr uint32_t half = 0x00ff00ff;
  const uint32_t even = (a & half) * (256 - share) + (b & half) * share;
  const uint32_t odd = (a >> 8 & half) * (256 - share) + (b >> 8 & half) * share;
  return (even >> 8 & half) | (odd & ~half);
}

inline uint32_t over(uint32_t top, uint32_t below) {
  const Bytes both = pack(over(low(four(top)), low(four(below))), Words{});
  uint32_t pixel[4];
  store(pixel, both);
  return pixel[0];
}

// From plain to multiplied colours.
inline void premultiply(uint32_t* row, int n) {
  const Words keepAlpha = {0, 0, 0, 255, 0, 0, 0, 255};
  auto one = [&](Words w) { return div255(w * (alpha(w) | keepAlpha)); };
  each(
      row, n, [&](Bytes b) { return pack(one(low(b)), one(high(b))); }, row);
}
}  // namespace pixels
