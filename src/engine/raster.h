// How the processor turns one picture into rows of pixels, and lays rows over each other.
#pragma once
#include "canvas.h"

// One picture as it falls on the canvas, row by row: fetched from the texture, then shaded.
class Scanlines {
 public:
  void start(const Brush& brush, const Stamp& stamp, const Area& clip);
  const Area& area() const { return area_; }
  const uint32_t* row(int y);  // area().width pixels

 private:
  // Reads between two neighbouring texels of a row or column.
  struct Tap {
    int at;
    int share;  // of the next one, of 256
    bool operator==(const Tap&) const = default;
  };
  // The texels of one direction that the picture may use, and how pixels fall on them.
  struct Axis {
    float from, length;
    int first, last;
    Axis(float from, float length, int texels);
    Tap tap(float texel) const;
  };
  void startUpright();
  void startTurned();
  void fetchUpright(int y);
  void fetchTurned(int y);
  void interpolate(const uint32_t* texels);
  struct Walk;
  void readTurned(int from, int to, int y);
  void readSmooth(Walk u, Walk v, int from, int to);
  void readNearest(Walk u, Walk v, int from, int to);
  void shade(int from, int to);

  const SDL_Surface* texture_ = nullptr;
  Stamp stamp_;
  Area area_;
  bool direct_ = false, grey_ = false;
  uint32_t color_ = 0;
  Axis x_{0, 1, 1}, y_{0, 1, 1};
  std::vector<uint32_t> row_, column_;
  // Upright: where each pixel of a row reads among the texels from first_ on, and what row_ was made from.
  std::vector<int> at_;
  std::vector<uint64_t> share_;  // four times, for the four colours
  int first_ = 0, count_ = 0;
  Tap made_{-1, 0};
  // Turned: distances from the left and upper edge in pixels, and how they change from pixel to pixel.
  Point across_, down_;  // distance = dot(pixel - at, across_)
  float width_ = 0, height_ = 0;
};

void drawOver(uint32_t* to, const uint32_t* from, int n);
void drawAdded(uint32_t* to, const uint32_t* from, int n);
