#include "harbour.h"

#include <numbers>

#include "action.h"
#include "scale.h"
#include "tick_handler.h"

namespace {
constexpr float kScreen = 640;                  // the width of the screen
constexpr float kMenu = 120;                    // the height of the menu at its foot
constexpr float kMountain = 0.7f, kSky = 0.5f;  // how far these move with the front
constexpr double kLongTouch = 0.5;
constexpr float kCloud = 909;
constexpr double kCrossing = 50;  // seconds that a cloud takes
constexpr double kGlance = 3.6;
}  // namespace

Harbour::Harbour(Layout& layout)
    : touchLyr(layout.outlet("touchLyr")),
      centerNod(layout.outlet("centerNod")),
      mountainNod(layout.outlet("mountainNod")),
      bgcloudNod(layout.outlet("bgcloudNod")),
      cloudNod(layout.outlet("cloudNod")),
      width(layout.get<Sprite>("bgSpr").width()),
      home(centerNod.x()) {
  touchLyr.onTouch({.began = [this](Point p) { return begin(p); },
                    .moved = [this](Point p) { drag(p); },
                    .ended = [this](Point) { end(); },
                    .follows = [this](Point p, Node&) { return begin(p); },
                    .swallow = false});
  sendCloud("yun_shang.png", 238);
  after(kCrossing * 455 / (width + kCloud), [this] { sendCloud("yun_xia.png", -234); });
}

bool Harbour::begin(Point at) {
  if (UIPoint2HD(at).y < kMenu) return false;
  start_ = touchLyr.toLocal(at);
  last_ = start_.x;
  touching_ = true;
  began_ = tickHandler().getTime();
  if (touched) touched();
  return true;
}

void Harbour::drag(Point at) {
  const Point here = touchLyr.toLocal(at);
  if (std::max(std::abs(here.x - start_.x), std::abs(here.y - start_.y)) > kTapReach) {
    touches().claimOnly(touchLyr);
    glance_.stop();
  }
  moveTo(centerNod.x() + here.x - std::exchange(last_, here.x));
}

void Harbour::end() {
  longTouch = tickHandler().getTime() - began_ > kLongTouch;
  touching_ = false;
}

void Harbour::moveTo(float x) {
  const float reach = (width - kScreen) / 2, moved = std::clamp(x, home - reach, home + reach) - centerNod.x();
  centerNod.moveBy(moved, 0);
  mountainNod.moveBy(moved * kMountain, 0);
  bgcloudNod.moveBy(moved * kSky, 0);
}

void Harbour::moveHome() {
  glance_.stop();
  moveTo(home);
}

bool Harbour::isBeside(const Node& building) const {
  return building.parent() == &centerNod && std::abs(home + building.x() - kScreen / 2) > kScreen / 2;
}

void Harbour::glanceAt(const Node& building) {
  const float reach = (width - kScreen) / 2, way = std::clamp(kScreen / 2 - building.x() - home, -reach, reach);
  glance_ = scheduler().eachFrame([this, way, passed = 0.0](double seconds) mutable {
    if (touching_) return;  // a building that is tapped stands still
    passed += seconds;
    moveTo(home + way * float(1 - std::cos(2 * std::numbers::pi * std::min(passed / kGlance, 1.0))) / 2);
    if (passed >= kGlance) glance_.stop();
  });
}

void Harbour::sendCloud(const char* frame, float y) {
  auto& cloud = cloudNod.add<Sprite>(frame);
  cloud.setAnchor(anchor::left);
  const Point from{width / 2, y}, to{-width / 2 - kCloud, y};
  cloud.run(act::forever(act::sequence(act::place(from), act::moveTo(kCrossing, to))));
}
