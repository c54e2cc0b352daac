// Pictures drawn by the processor.
#include <SDL.h>

#include "canvas.h"
#include "pixels.h"

namespace {
using namespace pixels;

uint32_t* rowOf(const SDL_Surface* s, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<char*>(s->pixels) + ptrdiff_t(y) * s->pitch);
}

// One picture as it falls on the canvas, row by row: fetched from the texture, then shaded.
class Rows {
 public:
  void start(const Brush& brush, const Stamp& stamp, const Area& clip);
  const Area& area() const { return area_; }
  bool solid() const { return !texture_; }
  const uint32_t* row(int y);   // area().width pixels

 private:
  // A place between two texels of the same row or column.
  struct Tap {
    int at, next;
    uint16_t share;             // of the next one, of 256
  };
  Tap tap(float texel, float from, float length, int texels) const;
  void startUpright();
  void startTurned();
  void fetchUpright(int y);
  void fetchTurned(int y);
  void shade();

  const SDL_Surface* texture_ = nullptr;
  Stamp stamp_;
  Area area_;
  bool turned_ = false, direct_ = false, smooth_ = true, grey_ = false, shaded_ = false;
  uint32_t color_ = 0;
  std::vector<uint32_t> row_, column_;
  // Upright: where each pixel of a row reads, the texels they need, and the rows that row_ was made from.
  std::vector<Tap> taps_;
  int first_ = 0, count_ = 0;
  Tap made_{-1, -1, 0};
  // Turned: distances from the left and upper edge in pixels, and how they change from pixel to pixel.
  Point across_, down_;         // distance = dot(pixel - at, across_)
  float width_ = 0, height_ = 0;
};

void Rows::start(const Brush& brush, const Stamp& stamp, const Area& clip) {
  texture_ = brush.texture ? brush.texture->pixels(brush.level) : nullptr;
  stamp_ = stamp;
  smooth_ = brush.smooth, grey_ = brush.grey;
  const Color c = stamp.color;
  color_ = pixels::solid(c.r, c.g, c.b, stamp.opacity);
  shaded_ = grey_ || color_ != 0xffffffff;
  turned_ = !stamp.upright();
  direct_ = false;
  const Rect box = stamp.box();
  area_ = clip.intersection(turned_ ? Area::inside({box.x - 1, box.y - 1, box.width + 2, box.height + 2}) : Area::inside(box));
  if (area_.empty()) return;
  row_.resize(area_.width + 4);
  if (turned_) return startTurned();
  if (texture_) return startUpright();
  std::fill(row_.begin(), row_.end(), color_);
}

Rows::Tap Rows::tap(float texel, float from, float length, int texels) const {
  const int first = std::clamp(int(from), 0, texels - 1);
  const int last = std::clamp(int(std::ceil(from + length)) - 1, first, texels - 1);
  if (!smooth_) {
    const int at = std::clamp(int(std::floor(texel)), first, last);
    return {at, at, 0};
  }
  const float middle = std::clamp(texel - 0.5f, float(first), float(last));
  const int at = int(middle);
  return {at, std::min(at + 1, last), uint16_t((middle - float(at)) * 256)};
}

void Rows::startUpright() {
  const Rect& from = stamp_.from;
  const auto whole = [](float v) { return v == std::floor(v); };
  direct_ = stamp_.across.x == from.width && stamp_.down.y == from.height && whole(stamp_.at.x) && whole(stamp_.at.y) &&
            whole(from.x) && whole(from.y) && from.x >= 0 && from.y >= 0 && from.right() <= float(texture_->w) &&
            from.top() <= float(texture_->h);
  if (direct_) return;
  taps_.resize(area_.width);
  const float step = from.width / stamp_.across.x;
  first_ = texture_->w;
  int last = 0;
  for (int i = 0; i < area_.width; ++i) {
    taps_[i] = tap(from.x + (float(area_.x + i) + 0.5f - stamp_.at.x) * step, from.x, from.width, texture_->w);
    first_ = std::min(first_, taps_[i].at);
    last = std::max(last, taps_[i].next);
  }
  count_ = last - first_ + 1;
  for (auto& t : taps_) t.at -= first_, t.next -= first_;
  column_.resize(count_ + 4);
  made_ = {-1, -1, 0};
}

void Rows::fetchUpright(int y) {
  const Rect& from = stamp_.from;
  const float step = from.height / stamp_.down.y;
  const Tap v = tap(from.y + (float(y) + 0.5f - stamp_.at.y) * step, from.y, from.height, texture_->h);
  if (v.at == made_.at && v.share == made_.share) return;
  made_ = v;
  const uint32_t *a = rowOf(texture_, v.at) + first_, *b = rowOf(texture_, v.next) + first_;
  if (v.share) {
    const Words share = Words{} + v.share;
    each(column_.data(), count_, [&](Bytes p, Bytes q) {
      return pack(mix(low(p), low(q), share), mix(high(p), high(q), share));
    }, a, b);
    a = column_.data();
  }
  for (int i = 0; i < area_.width; ++i) {
    const Tap t = taps_[i];
    row_[i] = a[t.at];
    if (t.share) row_[i] = mixTwo(a[t.at], a[t.next], t.share);
  }
  if (shaded_) shade();
}

void Rows::startTurned() {
  const Point a = stamp_.across, d = stamp_.down;
  const float size = a.x * d.y - a.y * d.x;
  width_ = std::abs(size) / d.length(), height_ = std::abs(size) / a.length();
  if (!(std::abs(size) > 1e-3f)) area_ = {};
  across_ = {d.y / size * width_, -d.x / size * width_};
  down_ = {-a.y / size * height_, a.x / size * height_};
}

void Rows::fetchTurned(int y) {
  std::fill(row_.begin(), row_.end(), 0);
  const Point start = Point{float(area_.x) + 0.5f, float(y) + 0.5f} - stamp_.at;
  const float u0 = start.x * across_.x + start.y * across_.y, v0 = start.x * down_.x + start.y * down_.y;
  // The pixels of this row that lie less than half a pixel outside.
  float from = 0, to = float(area_.width);
  auto limit = [&](float value, float step, float length) {
    if (std::abs(step) < 1e-6f) {
      if (value <= -0.5f || value >= length + 0.5f) to = from;
      return;
    }
    const float a = (-0.5f - value) / step, b = (length + 0.5f - value) / step;
    from = std::max(from, std::min(a, b)), to = std::min(to, std::max(a, b));
  };
  limit(u0, across_.x, width_);
  limit(v0, down_.x, height_);
  const Rect& f = stamp_.from;
  for (int i = int(std::ceil(from)); float(i) < to; ++i) {
    const float u = u0 + float(i) * across_.x, v = v0 + float(i) * down_.x;
    uint32_t pixel = color_;
    if (texture_) {
      const Tap x = tap(f.x + u / width_ * f.width, f.x, f.width, texture_->w);
      const Tap y = tap(f.y + v / height_ * f.height, f.y, f.height, texture_->h);
      const uint32_t *a = rowOf(texture_, y.at), *b = rowOf(texture_, y.next);
      pixel = mixTwo(mixTwo(a[x.at], a[x.next], x.share), mixTwo(b[x.at], b[x.next], x.share), y.share);
    }
    const float cover = std::min(std::min(u, width_ - u), std::min(v, height_ - v)) + 0.5f;
    row_[i] = cover >= 1 ? pixel : mixTwo(0, pixel, uint16_t(std::max(cover, 0.f) * 256));
  }
  if (shaded_ && texture_) shade();
}

void Rows::shade() {
  if (grey_) pixels::grey(row_.data(), area_.width);
  if (color_ == 0xffffffff) return;
  const Words factor = low(four(color_));
  each(row_.data(), area_.width, [&](Bytes p) { return pack(div255(low(p) * factor), div255(high(p) * factor)); }, row_.data());
}

const uint32_t* Rows::row(int y) {
  if (turned_) fetchTurned(y);
  else if (texture_ && !direct_) fetchUpright(y);
  if (!direct_) return row_.data();
  const uint32_t* from = rowOf(texture_, int(stamp_.from.y) + y - int(stamp_.at.y)) + int(stamp_.from.x) + area_.x - int(stamp_.at.x);
  if (!shaded_) return from;
  std::copy_n(from, area_.width, row_.data());
  shade();
  return row_.data();
}

void drawOver(uint32_t* to, const uint32_t* from, int n) {
  constexpr uint64_t alphas = 0xff000000ff000000;
  int i = 0;
  for (; i + 4 <= n; i += 4) {
    uint64_t p[2];
    std::memcpy(p, from + i, sizeof p);
    if (!(p[0] | p[1])) continue;
    const Bytes top = load(from + i);
    if ((p[0] & p[1] & alphas) == alphas) {
      store(to + i, top);
      continue;
    }
    const Bytes below = load(to + i);
    store(to + i, pack(over(low(top), low(below)), over(high(top), high(below))));
  }
  each(to + i, n - i, [](Bytes top, Bytes below) {
    return pack(over(low(top), low(below)), over(high(top), high(below)));
  }, from + i, to + i);
}

void drawAdded(uint32_t* to, const uint32_t* from, int n) {
  auto sum = [](Words a, Words b) {
    const Words s = a + b;
    return s > 255 ? Words{} + 255 : s;
  };
  each(to, n, [&](Bytes a, Bytes b) { return pack(sum(low(a), low(b)), sum(high(a), high(b))); }, from, to);
}

class SoftCanvas : public Canvas {
 public:
  explicit SoftCanvas(SDL_Surface* surface) : surface_(surface), clip_(area()) {}
  Area area() const override { return {0, 0, surface_->w, surface_->h}; }
  void clear() override {
    for (int y = 0; y < surface_->h; ++y) std::fill_n(rowOf(surface_, y), surface_->w, 0xff000000);
  }
  void setClip(const Area& clip) override { clip_ = clip.intersection(area()); }

  void draw(const Brush& brush, std::span<const Stamp> stamps) override {
    for (const Stamp& stamp : stamps) {
      rows_.start(brush, stamp, clip_);
      const Area& a = rows_.area();
      for (int y = a.y; y < a.bottom() && !a.empty(); ++y)
        (brush.blend == Blend::add ? drawAdded : drawOver)(rowOf(surface_, y) + a.x, rows_.row(y), a.width);
    }
  }

  // Keeps what lies under the mask, to mix it with what is drawn over it.
  void beginMask(const Area& box) override {
    Saved saved{box.intersection(area()), {}};
    const Area& b = saved.box;
    if (!b.empty())
      for (int y = b.y; y < b.bottom(); ++y) saved.pixels.insert(saved.pixels.end(), rowOf(surface_, y) + b.x, rowOf(surface_, y) + b.right());
    saved_.push_back(std::move(saved));
  }

  void endMask(const Brush& brush, const Stamp& mask, bool inverted) override {
    const Saved saved = std::move(saved_.back());
    saved_.pop_back();
    const Area& box = saved.box;
    if (box.empty()) return;
    rows_.start(brush, mask, box);
    const Area a = rows_.area();
    std::vector<uint32_t> cover(box.width);
    for (int y = box.y; y < box.bottom(); ++y) {
      std::fill(cover.begin(), cover.end(), 0);
      if (!a.empty() && y >= a.y && y < a.bottom()) std::copy_n(rows_.row(y), a.width, cover.begin() + (a.x - box.x));
      const uint32_t* old = saved.pixels.data() + size_t(y - box.y) * box.width;
      uint32_t* now = rowOf(surface_, y) + box.x;
      auto blend = [&](Words mask, Words old, Words now) {
        const Words share = inverted ? 255 - alpha(mask) : alpha(mask);
        return div255(now * share + old * (255 - share));
      };
      each(now, box.width, [&](Bytes m, Bytes o, Bytes n) {
        return pack(blend(low(m), low(o), low(n)), blend(high(m), high(o), high(n)));
      }, cover.data(), old, now);
    }
  }

 private:
  struct Saved {
    Area box;
    std::vector<uint32_t> pixels;
  };
  SDL_Surface* surface_;
  Area clip_;
  Rows rows_;
  std::vector<Saved> saved_;
};
}  // namespace

std::unique_ptr<Canvas> Canvas::on(SDL_Surface* surface) { return std::make_unique<SoftCanvas>(surface); }
