// Points, sizes, rectangles, colours and transforms. Origin bottom left, y up.
#pragma once
#include "pch.h"

struct Point {
  float x = 0, y = 0;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(Point a, float k) { return {a.x * k, a.y * k}; }
  bool operator==(const Point&) const = default;
  float length() const { return std::hypot(x, y); }
};

struct Size {
  float width = 0, height = 0;
  bool operator==(const Size&) const = default;
  friend Size operator*(Size s, float k) { return {s.width * k, s.height * k}; }
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;
  float right() const { return x + width; }
  float top() const { return y + height; }
  bool contains(Point p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
  Rect intersection(const Rect& o) const;  // empty (width or height 0) when they don't meet
  Rect united(const Rect& o) const;        // the smallest around both
};

struct Color {
  uint8_t r = 255, g = 255, b = 255;
  bool operator==(const Color&) const = default;
  static constexpr Color hex(uint32_t rgb) { return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)}; }
  static std::optional<Color> parse(std::string_view text);  // "#ffd978", "0xffd978" or "ffd978"
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Transform {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  Transform operator*(const Transform& i) const {  // first i, then this
    return {a * i.a + c * i.b, b * i.a + d * i.b,        a * i.c + c * i.d,
            b * i.c + d * i.d, a * i.tx + c * i.ty + tx, b * i.tx + d * i.ty + ty};
  }
  Transform inverse() const;       // all zero where there is none
  Rect box(const Rect& r) const {  // the upright box around the transformed rectangle
    const Point p = apply({r.x, r.y});
    const float wx = a * r.width, wy = b * r.width, hx = c * r.height, hy = d * r.height;
    return {p.x + std::min(wx, 0.f) + std::min(hx, 0.f), p.y + std::min(wy, 0.f) + std::min(hy, 0.f),
            std::abs(wx) + std::abs(hx), std::abs(wy) + std::abs(hy)};
  }
};
