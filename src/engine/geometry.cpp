#include "geometry.h"

#include <charconv>

Rect Rect::intersection(const Rect& o) const {
  const float left = std::max(x, o.x), low = std::max(y, o.y);
  const float w = std::min(right(), o.right()) - left, h = std::min(top(), o.top()) - low;
  if (w <= 0 || h <= 0) return {left, low, 0, 0};
  return {left, low, w, h};
}

Rect Rect::united(const Rect& o) const {
  const float left = std::min(x, o.x), low = std::min(y, o.y);
  return {left, low, std::max(right(), o.right()) - left, std::max(top(), o.top()) - low};
}

std::optional<Color> Color::parse(std::string_view text) {
  if (text.starts_with("#")) text.remove_prefix(1);
  else if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
  uint32_t rgb = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rgb, 16);
  if (text.size() != 6 || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return hex(rgb);
}

Transform Transform::inverse() const {
  const float det = a * d - b * c;
  if (det == 0 || !std::isfinite(1 / det)) return {0, 0, 0, 0, 0, 0};
  const float k = 1 / det;
  return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
}
