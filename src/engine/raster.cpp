/*
 * Turns one stamp into rows of premultiplied pixels and lays such rows over others. start() clips
 * the stamp and picks a way: straight from the texture, upright with resampling, or turned. Then
 * row() makes one row at a time in the shared buffer row_, and shade() applies grey and colour to
 * what came from a texture. A row's pointer holds only until the next row() or start(), and an
 * empty area() has no rows to ask for. drawOver() and drawAdded() know nothing of stamps and work
 * on any two rows.
 */
#include "raster.h"

#include "pixels.h"

using namespace pixels;

// Texels touched even in part count: from 2.5 with length 3 gives 2 to 5. The clamps keep at least
// one texel, inside the texture.
Scanlines::Axis::Axis(float from, float length, int texels) : from(from), length(length) {
  first = std::clamp(int(from), 0, texels - 1);
  last = std::clamp(int(std::ceil(from + length)) - 1, first, texels - 1);
}

// Texel centres lie at halves, hence the 0.5: 3.75 reads texel 3 with a share of 64 for texel 4.
// At the far end it takes the last but one with a share of 256, so at + 1 stays within `last`.
// With a single texel the share is 0.
Scanlines::Tap Scanlines::Axis::tap(float texel) const {
  const float middle = std::clamp(texel - 0.5f, float(first), float(last));
  const int at = std::max(first, std::min(int(middle), last - 1));
  return {at, int((middle - float(at)) * 256)};
}

void Scanlines::start(const Brush& brush, const Stamp& stamp, const Area& clip) {
  texture_ = brush.texture ? brush.texture->pixels(brush.level) : nullptr;
  stamp_ = stamp;
  grey_ = brush.grey;
  const Color c = stamp.color;
  color_ = pixels::solid(c.r, c.g, c.b, stamp.opacity);
  direct_ = false;
  area_ = clip.intersection(stamp.area());
  if (area_.empty()) return;
  row_.resize(area_.width);
  if (texture_) {
    x_ = {stamp.from.x, stamp.from.width, texture_->w};
    y_ = {stamp.from.y, stamp.from.height, texture_->h};
  }
  if (!stamp.upright()) return startTurned();
  if (texture_) return startUpright();
  // A plain upright colour is the same in each row, so row() hands this out unchanged.
  std::fill(row_.begin(), row_.end(), color_);
}

void Scanlines::startUpright() {
  const Rect& from = stamp_.from;
  const auto whole = [](float v) { return v == std::floor(v); };
  // One texel for one pixel, at whole places and wholly inside the texture: nothing needs mixing,
  // and row() can point into the texture itself.
  direct_ = stamp_.across.x == from.width && stamp_.down.y == from.height && whole(stamp_.at.x) && whole(stamp_.at.y) &&
            whole(from.x) && whole(from.y) && from.x >= 0 && from.y >= 0 && from.right() <= float(texture_->w) &&
            from.top() <= float(texture_->h);
  if (direct_) return;
  at_.resize(area_.width);
  share_.resize(area_.width);
  // Texels per pixel. 10 texels on 20 pixels give 0.5, so the fourth pixel reads at 3.5 * 0.5 =
  // 1.75. It is negative for a mirrored picture, which is why both ends are compared below.
  const float step = from.width / stamp_.across.x;
  auto tap = [&](int i) { return x_.tap(from.x + (float(area_.x + i) + 0.5f - stamp_.at.x) * step); };
  const int a = tap(0).at, b = tap(area_.width - 1).at;
  first_ = std::min(a, b);
  // One more than the furthest tap, for its right neighbour, unless the axis has only one texel.
  count_ = std::min(std::max(a, b) + 1, x_.last) - first_ + 1;
  for (int i = 0; i < area_.width; ++i) {
    const Tap t = tap(i);
    at_[i] = t.at - first_;
    share_[i] = uint64_t(t.share) * 0x0001000100010001;
  }
  column_.resize(count_);
  // No tap has a negative place, so the first row is always made.
  made_ = {-1, 0};
}

void Scanlines::fetchUpright(int y) {
  const Rect& from = stamp_.from;
  const Tap v = y_.tap(from.y + (float(y) + 0.5f - stamp_.at.y) * from.height / stamp_.down.y);
  // In an enlarged picture several rows may read the same texels. row_ still holds the finished
  // result, and shading it again would apply the colour twice.
  if (v == made_) return;
  made_ = v;
  const uint32_t* texels = pixels::row(texture_, v.at) + first_;
  // With a share of 0 the row below isn't read; there may be none.
  if (v.share) {
    const Words share = Words{} + uint16_t(v.share);
    each(
        column_.data(), count_,
        [&](Bytes p, Bytes q) { return pack(mix(low(p), low(q), share), mix(high(p), high(q), share)); }, texels,
        pixels::row(texture_, v.at + 1) + first_);
    texels = column_.data();
  }
  interpolate(texels);
  shade(0, area_.width);
}

void Scanlines::interpolate(const uint32_t* texels) {
  // Only one texel across: there is no right neighbour to read.
  if (count_ == 1) {
    for (int i = 0; i < area_.width; ++i) row_[i] = texels[at_[i]];
    return;
  }
  // Two pixels at once. Each loads its texel and the right neighbour; the shuffles then put both
  // left ones in one vector and both right ones in the other.
  auto next = [&](int i) {
    const Bytes all = join(two(texels + at_[i]), two(texels + at_[i + 1]));
    const Words a = low(all), b = high(all), share = (Words)join(share_[i], share_[i + 1]);
    return mix(__builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11),
               __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15), share);
  };
  int i = 0;
  for (; i + 4 <= area_.width; i += 4) store(&row_[i], pack(next(i), next(i + 2)));
  // The last three or fewer, rounded just as mix() does.
  for (; i < area_.width; ++i) row_[i] = mixTwo(texels[at_[i]], texels[at_[i] + 1], uint32_t(share_[i] & 0xffff));
}

void Scanlines::startTurned() {
  const Point a = stamp_.across, d = stamp_.down;
  const float size = a.x * d.y - a.y * d.x;
  // Too thin to draw, and the divisions below would blow up. Written this way round, it also
  // catches a NaN.
  if (!(std::abs(size) > 1e-3f)) {
    area_ = {};
    return;
  }
  // The area divided by one side is the distance between the two edges along that side. For across
  // (6, 8) and down (-4, 3) the area is 50, so width_ is 50 / 5 = 10 and across_ is (0.6, 0.8): a
  // step of one pixel that way adds 1 to the distance.
  width_ = std::abs(size) / d.length();
  height_ = std::abs(size) / a.length();
  across_ = {d.y / size * width_, -d.x / size * width_};
  down_ = {-a.y / size * height_, a.x / size * height_};
}

void Scanlines::fetchTurned(int y) {
  // Only the part inside gets written below; the rest must be clear.
  std::fill(row_.begin(), row_.end(), 0);
  const float dy = float(y) + 0.5f - stamp_.at.y;
  const auto dx = [this](int i) { return float(area_.x + i) + 0.5f - stamp_.at.x; };
  const float u0 = dx(0) * across_.x + dy * across_.y, v0 = dx(0) * down_.x + dy * down_.y;
  // The pixels of this row that lie inside, or less than `margin` outside.
  auto inside = [&](float margin) {
    float from = 0, to = float(area_.width);
    auto limit = [&](float value, float step, float length) {
      // The row runs along this edge: it lies inside for its whole length or not at all.
      if (std::abs(step) < 1e-6f) {
        if (value < -margin || value > length + margin) to = from;
        return;
      }
      const float a = (-margin - value) / step, b = (length + margin - value) / step;
      from = std::max(from, std::min(a, b));
      to = std::min(to, std::max(a, b));
    };
    limit(u0, across_.x, width_);
    limit(v0, down_.x, height_);
    const int first = int(std::ceil(from));
    return std::pair(first, std::max(first, int(std::ceil(to))));
  };
  // Joined pictures keep hard edges. Two soft ones that each cover half a pixel would together
  // cover only three quarters, and a seam would show.
  const auto [from, to] = inside(stamp_.joined ? 0.01f : 0.5f);
  const auto [clearFrom, clearTo] = stamp_.joined ? std::pair(from, to) : inside(-0.5f);
  if (texture_) {
    readTurned(from, to, y);
    shade(from, to);
  } else {
    std::fill(row_.begin() + from, row_.begin() + to, color_);
  }
  for (int i = from; i < to; ++i) {
    // From clearFrom to clearTo the cover is full, so only the edges are worked out.
    if (i == clearFrom) i = clearTo;
    if (i >= to) break;
    const float u = dx(i) * across_.x + dy * across_.y, v = dx(i) * down_.x + dy * down_.y;
    // A centre 0.25 inside the nearest edge gives 0.75, or 192 of 256; half a pixel outside gives
    // 0.
    const float cover = std::min(std::min(u, width_ - u), std::min(v, height_ - v)) + 0.5f;
    row_[i] = mixTwo(0, row_[i], uint32_t(std::clamp(cover, 0.f, 1.f) * 256));
  }
}

// Steps from texel to texel along one direction, as a row of a turned picture needs them. It counts in whole numbers
// with 32 binary places, which are exact: a part of a row gets the same pixels as the whole row.
struct Scanlines::Walk {
  int64_t at, step, low, high;
  Walk(const Axis& axis, Point slope, float length, const Stamp& stamp, int x, int y, bool smooth) {
    constexpr double one = 4294967296.0;
    const double scale = axis.length / length, half = smooth ? 0.5 : 0;
    const double zero = axis.from - half + ((0.5 - stamp.at.x) * slope.x + (y + 0.5 - stamp.at.y) * slope.y) * scale;
    step = int64_t(slope.x * scale * one);
    // Counted from the canvas's column 0, not from the clip's edge, so the clip can't shift the
    // texels.
    at = int64_t(zero * one) + step * x;
    low = int64_t(axis.first) << 32;
    // Smooth reading also takes the next texel, so it must stop one earlier.
    high = (int64_t(axis.last + !smooth) << 32) - 1;
  }
  // Only the answer is clamped; the place itself runs on, so pixels outside the edge repeat the
  // outermost texel.
  int64_t next() { return std::clamp(std::exchange(at, at + step), low, high); }
};

void Scanlines::readTurned(int from, int to, int y) {
  // Mixing needs two texels in both directions.
  const bool smooth = x_.last > x_.first && y_.last > y_.first;
  const Walk u(x_, across_, width_, stamp_, area_.x + from, y, smooth);
  const Walk v(y_, down_, height_, stamp_, area_.x + from, y, smooth);
  if (smooth) readSmooth(u, v, from, to);
  else readNearest(u, v, from, to);
}

void Scanlines::readNearest(Walk u, Walk v, int from, int to) {
  for (int i = from; i < to; ++i) row_[i] = pixels::row(texture_, int(v.next() >> 32))[u.next() >> 32];
}

// Mixes four neighbouring texels for each pixel, and makes two pixels at a time.
void Scanlines::readSmooth(Walk u, Walk v, int from, int to) {
  auto mixed = [&] {  // the two texels beside each other, each mixed with the one below
    const int64_t x = u.next(), y = v.next();
    const Bytes all = join(two(pixels::row(texture_, int(y >> 32)) + (x >> 32)),
                           two(pixels::row(texture_, int(y >> 32) + 1) + (x >> 32)));
    return std::pair(mix(low(all), high(all), Words{} + uint16_t(y >> 24 & 255)), uint64_t(x >> 24 & 255));
  };
  int i = from;
  for (; i + 2 <= to; i += 2) {
    const auto [a, shareA] = mixed();
    const auto [b, shareB] = mixed();
    const Words share = (Words)join(shareA * 0x0001000100010001, shareB * 0x0001000100010001);
    const Words both = mix(__builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11),
                           __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15), share);
    const Bytes packed = pack(both, both);
    // Both halves of `packed` are alike; eight bytes are the two pixels.
    std::memcpy(&row_[i], &packed, 8);
  }
  if (i == to) return;
  const auto [a, share] = mixed();
  const Words one = mix(a, __builtin_shufflevector(a, a, 4, 5, 6, 7, 4, 5, 6, 7), Words{} + uint16_t(share));
  const Bytes packed = pack(one, one);
  std::memcpy(&row_[i], &packed, 4);
}

// Grey comes first, so that the colour still tints it. The colour is already multiplied by the
// opacity, so one multiplication fades the pixel too.
void Scanlines::shade(int from, int to) {
  uint32_t* pixels = row_.data() + from;
  if (grey_) pixels::grey(pixels, to - from);
  if (color_ == 0xffffffff) return;
  const Words factor = low(four(color_));
  each(
      pixels, to - from, [&](Bytes p) { return pack(div255(low(p) * factor), div255(high(p) * factor)); }, pixels);
}

const uint32_t* Scanlines::row(int y) {
  if (!stamp_.upright()) fetchTurned(y);
  else if (texture_ && !direct_) fetchUpright(y);
  if (!direct_) return row_.data();
  // With from.y 16 and at.y 100, row 103 of the canvas is row 19 of the texture.
  const uint32_t* from = pixels::row(texture_, int(stamp_.from.y) + y - int(stamp_.at.y)) + int(stamp_.from.x) +
                         area_.x - int(stamp_.at.x);
  if (!grey_ && color_ == 0xffffffff) return from;
  // shade() writes in place and must not touch the texture.
  std::copy_n(from, area_.width, row_.data());
  shade(0, area_.width);
  return row_.data();
}

void drawOver(uint32_t* to, const uint32_t* from, int n) {
  constexpr uint64_t alphas = 0xff000000ff000000;
  int i = 0;
  for (; i + 4 <= n; i += 4) {
    uint64_t p[2];
    std::memcpy(p, from + i, sizeof p);
    // Four clear pixels change nothing, and four opaque ones, below, hide what is there: neither
    // needs mixing.
    if (!(p[0] | p[1])) continue;
    const Bytes top = load(from + i);
    if ((p[0] & p[1] & alphas) == alphas) {
      store(to + i, top);
      continue;
    }
    const Bytes below = load(to + i);
    store(to + i, pack(over(low(top), low(below)), over(high(top), high(below))));
  }
  each(
      to + i, n - i,
      [](Bytes top, Bytes below) { return pack(over(low(top), low(below)), over(high(top), high(below))); }, from + i,
      to + i);
}

void drawAdded(uint32_t* to, const uint32_t* from, int n) {
  // Summed in 16 bits, so 200 + 100 stops at 255 instead of wrapping to 44. Alpha is added
  // likewise.
  auto sum = [](Words a, Words b) {
    const Words s = a + b;
    return s > 255 ? Words{} + 255 : s;
  };
  each(
      to, n, [&](Bytes a, Bytes b) { return pack(sum(low(a), low(b)), sum(high(a), high(b))); }, from, to);
}
