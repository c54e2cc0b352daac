// Where pictures become pixels: a surface in memory, drawn by our own code, or a graphics card through SDL. (SDL's own
// software renderer has no smooth shrinking, no smooth turning and no masks.)
#pragma once
#include "frames.h"

enum class Blend { normal, add };

struct Area {  // pixels, y down
  int x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Area&) const = default;
  int right() const { return x + width; }
  int bottom() const { return y + height; }
  bool empty() const { return width <= 0 || height <= 0; }
  Area intersection(const Area& o) const {
    const int left = std::max(x, o.x), top = std::max(y, o.y);
    return {left, top, std::min(right(), o.right()) - left, std::min(bottom(), o.bottom()) - top};
  }
  // The pixels whose middle lies inside: rectangles that touch leave no gap and share no pixel.
  static Area inside(const Rect& r) {
    const int left = edge(r.x), top = edge(r.y);
    return {left, top, edge(r.right()) - left, edge(r.top()) - top};
  }
  static int edge(float v) {
    const float middle = std::clamp(v, -1e6f, 1e6f) - 0.5f;
    const int whole = int(middle);
    return whole + (float(whole) < middle);
  }
};

// What all pictures of one draw have in common. Without a texture: plain colour.
struct Brush {
  Texture* texture = nullptr;
  int level = 0;
  Blend blend = Blend::normal;
  bool grey = false;
  bool operator==(const Brush&) const = default;
};

// One picture on the canvas: its upper left corner and its upper and left edges, in pixels.
struct Stamp {
  Point at, across, down;
  Rect from;  // in the texture's level
  Color color;
  uint8_t opacity = 255;
  bool joined = false;  // others continue it at its edges: they stay hard when it is turned
  bool operator==(const Stamp&) const = default;
  bool upright() const { return across.y == 0 && down.x == 0; }
  Rect box() const { return Transform{across.x, across.y, down.x, down.y, at.x, at.y}.box({0, 0, 1, 1}); }
  Area area() const {  // all pixels that it may touch: turned edges are soft
    const Rect r = box();
    return Area::inside(upright() ? r : Rect{r.x - 1, r.y - 1, r.width + 2, r.height + 2});
  }
};

class Canvas {
 public:
  static std::unique_ptr<Canvas> on(SDL_Surface* surface);    // 32 bits, ARGB or XRGB
  static std::unique_ptr<Canvas> on(SDL_Renderer* renderer);  // a graphics card
  virtual ~Canvas() = default;
  virtual Area area() const = 0;
  virtual void start() = 0;  // a frame, on black
  virtual void setClip(const Area& clip) = 0;
  virtual void draw(const Brush& brush, std::span<const Stamp> stamps) = 0;
  // What is drawn in between stays where the mask is opaque (or isn't, when inverted). `box` lies around the mask.
  virtual void beginMask(const Area& box, bool inverted) = 0;
  virtual void endMask(const Brush& brush, const Stamp& mask, bool inverted) = 0;
  virtual void finish() = 0;
  virtual const std::vector<Area>& changed() const = 0;  // since the frame before; nothing: it needn't be shown
  std::vector<Stamp> stamps;  // the painter collects them here: the memory stays from frame to frame
};
