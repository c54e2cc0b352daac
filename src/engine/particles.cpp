/*
 * Reads a particle effect from an XML file and plays it while the node is in the running scene.
 * Entering starts an action whose step calls update() each time it is advanced; that ages, moves,
 * removes and adds particles, and draw() paints those left. Their positions count from the birth
 * point, which is also the node's anchor.
 */
#include "particles.h"

#include "action.h"
#include "clock.h"
#include "layout.h"
#include "layout_values.h"
#include "log.h"
#include "painter.h"

namespace {

struct Step final : ActionStep {
  double update(Node& node, double dt) override {
    // The cast is unchecked: this step may run only on a Particles node, as entered() sees to.
    static_cast<Particles&>(node).update(dt);
    return -1;
  }
};

float around(float reach) { return reach * float(randomSource().fraction() * 2 - 1); }

}  // namespace

Particles::Particles(const std::string& file) {
  const auto document = xmlFile(file);
  if (!document) {
    warnOnce("particles {}: not found", file);
    return;
  }
  Attributes a(document->child("particles"), {});
  frame_ = frames().orPlaceholder(a.text("frame"));
  picture_ = a.size("size", {}, frame_->size);
  setColor(styleColor(a.text("colour", "#ffffff")));
  setOpacity(int(a.number("opacity", 255)));
  if (a.text("blend") == "add") blend_ = Blend::add;
  rate_ = std::clamp(a.number("rate", 10), 0.f, 1000.f);
  // The lower limit also keeps draw() from dividing by 0.
  life_ = std::clamp(a.number("life", 1), 0.1f, 60.f);
  area_ = a.size("area", {});
  speed_ = a.point("speed").value_or(Point{});
  scatter_ = a.number("scatter");

  const Point way = speed_ * float(life_);
  const float wide = scatter_ * float(life_);
  // The box must hold every place a particle can reach, since the painter skips a node whose box
  // is off the screen. An area of 100 by 20, a picture of 10 by 10, speed (0, 50), scatter 5 and
  // life 2 give the edge (65, 25) and the size 130 by 150, with births around (65, 25).
  const Point edge{(area_.width + picture_.width) / 2 + wide, (area_.height + picture_.height) / 2 + wide};
  origin_ = {edge.x + std::max(0.f, -way.x), edge.y + std::max(0.f, -way.y)};
  setSize({2 * edge.x + std::abs(way.x), 2 * edge.y + std::abs(way.y)});
  setAnchor({origin_.x / width(), origin_.y / height()});
}

void Particles::entered() {
  // Without this the first update would take the whole way to the present position for a move.
  last_ = position();
  running_ = run(Action(std::make_unique<Step>()));
}

void Particles::update(double dt) {
  const Point moved = position() - std::exchange(last_, position());
  for (auto& one : all_) {
    one.age += dt;
    // Taking off the node's own move leaves flying particles where they are in the parent, so a
    // moving source draws a trail.
    one.at = one.at + one.speed * float(dt) - moved;
  }
  std::erase_if(all_, [this](auto& one) { return one.age >= life_; });
  // The fraction is carried over: at rate 10 and steps of 0.016 s, 0.16 is added each time, and
  // the seventh step makes one particle and keeps 0.12. After a long pause, at most one lifetime's
  // worth is added.
  for (due_ += rate_ * std::min(dt, life_); due_ >= 1; --due_)
    all_.push_back(
        {{around(area_.width / 2), around(area_.height / 2)}, speed_ + Point{around(scatter_), around(scatter_)}, 0});
}

// Draws the particles. Each appears quickly and fades in the last quarter of its life.
void Particles::draw(Painter& painter) {
  for (auto& one : all_) {
    // Starts at 0.1, is full from 0.09 of its life, and at 0.9 is down to 0.4. update() has
    // removed those of full age, so it stays above 0.
    const double age = one.age / life_, shown = std::min({1., age * 10 + 0.1, (1 - age) * 4});
    const Point corner = origin_ + one.at - Point{picture_.width / 2, picture_.height / 2};
    painter.draw(frame_->texture, {{corner.x, corner.y, picture_.width, picture_.height},
                                   frame_->pixels,
                                   color(),
                                   int(opacity() * shown),
                                   blend_});
  }
}
