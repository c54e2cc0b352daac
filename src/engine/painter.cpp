/*
 * Walks the visible nodes and turns their pictures into stamps on the canvas. Node::visit() pushes
 * a node's state, draws it between its back and front children, and pops again; draw() and fill()
 * read the top state. Stamps gather until the brush, the clip or a mask changes, and flush() then
 * sends them in one draw. Pushes and pops of states, clips and masks must pair up.
 */
#include "painter.h"

namespace {
// Outlines and soft edges may reach this far out of a content box, in pixels.
constexpr float overhang = 16;

// Adding 127 rounds to the nearest: 128 times 128 is 16511 / 255, so 64, and 255 times 255 stays
// 255.
int times(int a, int b) { return (a * b + 127) / 255; }
bool isWhole(float v) { return std::abs(v - std::round(v)) < 0.02f; }
Color times(Color a, Color b) { return {uint8_t(times(a.r, b.r)), uint8_t(times(a.g, b.g)), uint8_t(times(a.b, b.b))}; }
}  // namespace

Painter::Painter(Canvas& canvas, const Transform& toPixels) : canvas_(canvas), states_{{toPixels}} {
  states_.reserve(32);
  clips_.push_back(canvas.area());
  canvas_.setClip(clips_.back());
}

void Painter::push(const Node& node) {
  const State& up = states_.back();
  // A node's own picture gets only what its parents pass on; its own opacity comes in with the
  // quad. With cascade, the children get both: under a parent of opacity 128, a child of 128 is
  // drawn at 64. Without it, the grandparents' share is still handed down.
  State own{up.toPixels * node.transform(), up.passed, up.passed, up.passedTint, up.passedTint};
  if (node.cascade_) {
    own.passed = times(up.passed, node.opacity());
    own.passedTint = times(up.passedTint, node.color());
  }
  states_.push_back(own);
}

bool Painter::culled(const Rect& local) const {
  const Rect box = states_.back().toPixels.box(local);
  const Area& clip = clips_.back();
  // The margin keeps pictures whose edges reach out of their box. Being a negation, the test also
  // drops a box whose coordinates are NaN.
  return clip.empty() || !(box.x <= clip.right() + overhang && box.right() >= clip.x - overhang &&
                           box.y <= clip.bottom() + overhang && box.top() >= clip.y - overhang);
}

void Painter::setClip(const Area& area) {
  // Stamps still waiting were meant for the old clip and must be drawn under it.
  flush();
  canvas_.setClip(area);
}

void Painter::pushClip(const Rect& local) {
  // The intersection means that an inner clip can only shrink the outer one. A turned node is cut
  // at the upright box around it.
  clips_.push_back(clips_.back().intersection(Area::inside(states_.back().toPixels.box(local))));
  setClip(clips_.back());
}

void Painter::popClip() {
  clips_.pop_back();
  setClip(clips_.back());
}

void Painter::beginMask(const Sprite& mask, bool inverted) {
  flush();
  // Pushed only to place the mask's stamp, so the state on top must be that of the mask's parent.
  push(mask);
  Mask m{.inverted = inverted};
  const Frame& frame = *mask.frame();
  const Quad quad{.to = {0, 0, mask.width(), mask.height()}, .from = frame.pixels};
  m.stamp = stamp(frame.texture.get(), quad, m.brush);
  pop();
  const Rect box = m.stamp.box();
  // Rounding the corner down may lose up to a pixel at the far side; the 2 more make up for it. A
  // box from 10.6 with width 20.3 ends at 30.9, the area runs from 10 to 33.
  const Area around{int(std::floor(box.x)), int(std::floor(box.y)), int(std::ceil(box.width)) + 2,
                    int(std::ceil(box.height)) + 2};
  const Area touched = clips_.back().intersection(around);
  masks_.push_back(m);
  // Inverted, what lies outside the mask's box shows as well, so the clip stays as wide as it was.
  clips_.push_back(inverted ? clips_.back() : touched);
  canvas_.beginMask(touched, inverted);
  canvas_.setClip(clips_.back());
}

void Painter::endMask() {
  // What is waiting belongs inside the mask and must be drawn before it closes.
  flush();
  const Mask m = masks_.back();
  masks_.pop_back();
  clips_.pop_back();
  canvas_.endMask(m.brush, m.stamp, m.inverted);
  canvas_.setClip(clips_.back());
}

// Chooses the smallest copy of a texture that is still as fine as the screen.
int Painter::levelFor(float pixelsPerTexel) {
  int level = 0;
  // 0.3 doubles once to 0.6 and gives level 1; 0.1 doubles to 0.8 and gives level 3. The bit above
  // 0.5 lets an exact half with a rounding error still take the half-size copy. Level 6 is the
  // last, even for a scale of 0.
  for (; pixelsPerTexel < 0.505f && level < 6; pixelsPerTexel *= 2) ++level;
  return level;
}

Stamp Painter::stamp(Texture* texture, const Quad& q, Brush& brush) const {
  const Transform& t = states_.back().toPixels;
  // The stamp starts at the top left corner and `down` is negated, because own units count y
  // upwards and textures downwards.
  Stamp s{t.apply({q.to.x, q.to.top()}),
          {t.a * q.to.width, t.b * q.to.width},
          {-t.c * q.to.height, -t.d * q.to.height},
          q.from};
  const float across = s.across.y == 0 ? std::abs(s.across.x) : s.across.length();
  const float down = s.down.x == 0 ? std::abs(s.down.y) : s.down.length();
  // The side that is shrunk more decides the level.
  const int level = q.level >= 0 ? q.level : levelFor(std::min(across / q.from.width, down / q.from.height));
  if (level) {
    const float k = 1.f / float(1 << level);
    s.from = {q.from.x * k, q.from.y * k, q.from.width * k, q.from.height * k};
  }
  // A picture of the screen's own fineness stays sharp only on whole pixels.
  if (s.upright() && std::abs(across - s.from.width) < 0.02f && std::abs(down - s.from.height) < 0.02f &&
      isWhole(across) && isWhole(down)) {
    // The size is whole already, so moving the corner is enough: 10.4 becomes 10.
    s.at = {std::floor(s.at.x + 0.5f), std::floor(s.at.y + 0.5f)};
    s.from.x = std::floor(s.from.x + 0.5f);
    s.from.y = std::floor(s.from.y + 0.5f);
  }
  if (q.flipX) {
    // Flipping starts from the opposite edge and runs back, covering the same place.
    s.at = s.at + s.across;
    s.across = s.across * -1;
  }
  if (q.flipY) {
    s.at = s.at + s.down;
    s.down = s.down * -1;
  }
  brush = {texture, level, q.blend, q.grey};
  return s;
}

void Painter::add(const Brush& brush, const Stamp& stamp) {
  if (brush != brush_) {
    // Flushes before the brush is replaced, as flush() draws with brush_. Stamps are never
    // reordered, so what is added later lies on top.
    flush();
    brush_ = brush;
  }
  canvas_.stamps.push_back(stamp);
}

void Painter::draw(const std::shared_ptr<Texture>& texture, const Quad& quad) {
  const State& state = states_.back();
  const int opacity = times(quad.opacity, state.opacity);
  // Empty sources must stop here, as stamp() divides by their width and height.
  if (!texture || opacity <= 0 || quad.from.width <= 0 || quad.from.height <= 0) return;
  Brush brush;
  Stamp s = stamp(texture.get(), quad, brush);
  s.color = state.tint == Color{} ? quad.color : times(quad.color, state.tint);
  s.opacity = uint8_t(opacity);
  s.joined = quad.joined;
  add(brush, s);
}

void Painter::fill(const Rect& to, Color color, int opacity) {
  const State& state = states_.back();
  const Transform& t = state.toPixels;
  opacity = times(opacity, state.opacity);
  if (opacity <= 0) return;
  // Fills share the empty brush, so several in a row become one draw.
  add({}, {t.apply({to.x, to.top()}),
           {t.a * to.width, t.b * to.width},
           {-t.c * to.height, -t.d * to.height},
           {},
           times(color, state.tint),
           uint8_t(opacity)});
}

float Painter::pixelScale() const {
  const Transform& t = states_.back().toPixels;
  // The root of the area's growth: scales of 2 and 8 give 4.
  return std::sqrt(std::abs(t.a * t.d - t.b * t.c));
}

void Painter::flush() {
  if (canvas_.stamps.empty()) return;
  canvas_.draw(brush_, canvas_.stamps);
  canvas_.stamps.clear();
  ++draws_;
}

const Rect& Node::reach() const {
  if (reachKnown_) return reach_;
  // Hidden children count too, because setVisible() doesn't mark the reach stale. A clipping node
  // needs only its own box, whatever changes below it.
  reach_ = {0, 0, size_.width, size_.height};
  if (!clips())
    for (auto& child : children_) reach_ = reach_.united(child->transform().box(child->reach()));
  reachKnown_ = true;
  return reach_;
}

void Node::visit(Painter& painter) {
  if (!visible_) return;
  painter.push(*this);
  // A node off the screen may have children on it, so its own box decides only about its own
  // picture.
  const bool seen = !painter.culled({0, 0, size_.width, size_.height});
  if (children_.empty()) {
    if (seen) draw(painter);
  } else if (seen || !painter.culled(reach())) {
    const bool cut = clips();
    if (cut) painter.pushClip({0, 0, size_.width, size_.height});
    size_t i = 0;
    // Children are sorted by z, so the negative ones come first and the second loop goes on from
    // where this one stops.
    for (; i < children_.size() && children_[i]->z_ < 0; ++i) children_[i]->visit(painter);
    if (seen) draw(painter);
    for (; i < children_.size(); ++i) children_[i]->visit(painter);
    if (cut) painter.popClip();
  }
  painter.pop();
}
