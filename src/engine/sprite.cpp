/*
 * Draws frames of textures as scene nodes and clips other nodes by the shape of a frame. A sprite
 * given a name looks the frame up in frames(), keeps it, and takes over its size unless sized_ is
 * set. The draw methods only read that state and hand the painter target rectangles in own units
 * with source rectangles in texels. Clip puts a clip made from its mask sprite around the visit of
 * its children.
 */
#include "sprite.h"

#include "painter.h"
#include "pixels.h"

Sprite::Sprite(std::string_view frame) {
  if (!frame.empty()) setFrame(frame);
}

std::shared_ptr<Sprite> Sprite::fromFile(const std::string& path) {
  auto sprite = std::make_shared<Sprite>();
  sprite->setFrame(frames().file(path));
  return sprite;
}

bool Sprite::setFrame(std::string_view name) {
  auto frame = frames().find(name);
  if (!frame) {
    warnOnce("frame \"{}\" isn't loaded", name);
    return false;
  }
  setFrame(std::move(frame));
  return true;
}

void Sprite::setFrame(std::shared_ptr<const Frame> frame) {
  if (!frame || frame == frame_) return;
  frame_ = std::move(frame);
  // Node::setSize is named outright: a virtual call would reach NineSlice::setSize, which sets
  // sized_, and later frames could no longer change the size.
  if (!sized_) Node::setSize(frame_->size);
}

void Sprite::draw(Painter& painter) {
  if (!frame_) return;
  painter.draw(frame_->texture,
               {{0, 0, width(), height()}, frame_->pixels, color(), opacity(), blend_, flipX_, flipY_, grey_});
}

NineSlice::NineSlice(std::string_view frame, Size size) : Sprite(frame) {
  if (size != Size{}) setSize(size);
}

void NineSlice::setSize(Size size) {
  sized_ = true;
  Sprite::setSize(size);
}

void NineSlice::draw(Painter& painter) {
  if (!frame_ || width() <= 0 || height() <= 0) return;
  const Frame& f = *frame_;
  const float unit = f.size.width / f.pixels.width;  // own units per texel
  // Where the edges lie, in own units and in the texture. Where there is no room for both edges they share it.
  auto lines = [unit](float length, float low, float high, float texels) -> std::array<std::array<float, 4>, 2> {
    // Two edges of 10 texels at unit 1 need 20. With a length of 15, fit is 0.75, both edges meet
    // at 7.5 and the middle is empty. The 1e-6 avoids dividing by zero when there are no edges.
    const float fit = std::min(1.f, length / std::max((low + high) * unit, 1e-6f));
    return {{{0, low * unit * fit, length - high * unit * fit, length}, {0, low, texels - high, texels}}};
  };
  auto [x, u] = lines(width(), f.left, f.right, f.pixels.width);
  auto [y, v] = lines(height(), f.bottom, f.top, f.pixels.height);
  // On whole pixels the slices meet without a seam, and a corner looks the same wherever the plate stands.
  if (painter.upright()) {
    // The ends round with the origin, the edge widths without it. With scale 1.5 and origin 10.2,
    // {0, 5, 15, 20} lands on pixels 10, 18, 32 and 40, then returns to own units.
    auto snap = [](std::array<float, 4>& line, float scale, float origin) {
      const float low = std::round(origin + line[0] * scale), high = std::round(origin + line[3] * scale);
      const float first = std::round(line[1] * scale), last = std::round((line[3] - line[2]) * scale);
      line = {low - origin, low + first - origin, high - last - origin, high - origin};
      for (float& l : line) l /= scale;
    };
    const Point zero = painter.toPixels({0, 0}), one = painter.toPixels({1, 1});
    if (one.x != zero.x && one.y != zero.y) {
      snap(x, one.x - zero.x, zero.x);
      snap(y, one.y - zero.y, zero.y);
    }
  }
  const int level = Painter::levelFor(painter.pixelScale() * unit);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Rect to{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
      // Rows count from the bottom up, but the bottom row has the largest y in the texture, hence
      // top() minus v.
      const Rect from{f.pixels.x + u[column], f.pixels.top() - v[row + 1], u[column + 1] - u[column],
                      v[row + 1] - v[row]};
      if (to.width <= 0 || to.height <= 0) continue;
      painter.draw(f.texture, {to, from, color(), opacity(), blend_, false, false, grey_, level, true});
    }
}

void Bar::draw(Painter& painter) {
  if (!frame_ || percent_ <= 0) return;
  const float part = percent_ / 100;
  // Source and target shrink by the same part, so the picture is cut, not squeezed: at 25 percent,
  // a bar 200 wide draws the left quarter of its texels over 50 units.
  Rect from = frame_->pixels;
  from.width *= part;
  painter.draw(frame_->texture,
               {{0, 0, width() * part, height()}, from, color(), opacity(), blend_, flipX_, flipY_, grey_});
}

namespace {
// Is every pixel of the frame opaque? Then it cuts like a rectangle.
bool plain(const Frame& frame) {
  const auto* s = frame.texture->pixels();
  const Rect r = frame.pixels.intersection({0, 0, float(s->w), float(s->h)});
  for (int y = int(r.y); y < int(r.top()); ++y) {
    const uint32_t* row = pixels::row(s, y);
    for (int x = int(r.x); x < int(r.right()); ++x)
      if (row[x] >> 24 != 255) return false;
  }
  return true;
}
}  // namespace

Clip::Clip(std::string_view maskFrame) : mask_(std::make_shared<Sprite>(maskFrame)) {
  setSize(mask_->size());
  mask_->setPosition(width() / 2, height() / 2);
}

void Clip::visit(Painter& painter) {
  const auto& frame = mask_->frame();
  if (!visible()) return;
  if (!frame) return Node::visit(painter);
  // The pixels are scanned again only when the frame changes. Holding it in checked_ keeps it
  // alive, so a new frame can't appear at the same address and pass for it.
  if (frame != checked_) {
    checked_ = frame;
    plain_ = plain(*frame);
  }
  painter.push(*this);
  // Decided once per visit, so that the closing call matches the opening one even if a child
  // changes the mask meanwhile.
  const bool rectangle = plain_ && !inverted_ && painter.upright() && mask_->rotation() == 0;
  if (rectangle) painter.pushClip(mask_->transform().box({0, 0, mask_->width(), mask_->height()}));
  else painter.beginMask(*mask_, inverted_);
  for (auto& child : children()) child->visit(painter);
  if (rectangle) painter.popClip();
  else painter.endMask();
  painter.pop();
}
