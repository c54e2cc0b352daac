#include "weather.h"

#include "action.h"
#include "clock.h"
#include "director.h"
#include "log.h"
#include "sheet_registry.h"
#include "sprite.h"
#include "tick_handler.h"

namespace legacy {
namespace {

constexpr int kAbove = 1001;  // every character
constexpr auto kRippleSheet = "scene/weather_rainRipple.plist";

struct Kind {
  std::string_view name, file;
  Point start;    // in screens, and above its top
  float follows;  // how many screens before the view's left edge
};
constexpr Kind kKinds[] = {{"weather_firefly", "firefly01", {0, 0}, 0.5f},
                           {"weather_fog", "fog01", {1, 0}, 1},
                           {"weather_leaves", "leaves01", {0, 1}, 0},
                           {"weather_snow01", "snow01", {0, 1}, 0.5f}};

class Drifting final : public WEBase {
 public:
  Drifting(const WeatherMap& map, const Kind& kind) : WEBase(map), follows_(kind.follows) {
    const Size screen = display().PreferredUISize;
    const float y = kind.start.x ? 0 : kind.start.y * screen.height + 50;
    fall(fmt::format("map_anim/particle_{}.plist", kind.file), {kind.start.x * screen.width, y});
  }
  void onSetCameraPositionX(float x) override { particle_->setX(x + follows_ * display().PreferredUISize.width); }

 private:
  float follows_;
};

class WERain final : public WEBase {
 public:
  explicit WERain(const WeatherMap& map) : WEBase(map) {
    sheetRegistry().addPlistToCache(kRippleSheet);
    after(2, [this] { begin(); });
  }
  ~WERain() override { sheetRegistry().release(kRippleSheet); }
  void onSetCameraPositionX(float x) override {
    mapPosX_ = x;
    if (particle_) particle_->setX(x + display().PreferredUISize.width / 2);
  }

 private:
  void begin() {
    const Size screen = display().PreferredUISize;
    fall("map_anim/particle_rain01.plist", {mapPosX_ + screen.width / 2, screen.height + 50});
    frame_ = tickHandler().addFunc([this](double dt) {
      if ((timePassed_ += dt) < 0.2) return;
      timePassed_ = 0;
      for (int i = 0; i < 10; ++i) ripple();
    });
  }
  void ripple() {
    const int x = int(mapPosX_), right = x + int(display().PreferredUISize.width);
    const int y = randomSource().between(0, int(map_.areaTop));
    auto drop = std::make_shared<Sprite>();
    drop->setPosition(float(randomSource().between(x, right)) + 17, float(y) + 16);
    FrameAnimation film{.delay = 0.1};
    for (int i = 1; i <= 6; ++i) film.frames.push_back(fmt::format("weather_rainRipple{}.png", i));
    map_.layerChara.addChild(drop, 1000 - y);
    drop->run(act::sequence(act::parallel(act::frames(film), act::delay(0.6)), act::removeSelf()));
  }

  float mapPosX_ = 0;
  double timePassed_ = 0;
  Connection frame_;
};

}  // namespace

void WEBase::fall(const std::string& file, Point from) {
  particle_ = map_.particles(file);
  particle_->setPosition(from);
  map_.layerChara.addChild(particle_, kAbove);
}

WEBase::~WEBase() {
  if (particle_) particle_->removeFromParent();
}

std::unique_ptr<WEBase> WEBase::createByName(std::string_view name, const WeatherMap& map) {
  print("地图天气:{}", name);
  if (name == "weather_rain01") return std::make_unique<WERain>(map);
  const auto kind = std::ranges::find(kKinds, name, &Kind::name);
  return kind == std::end(kKinds) ? nullptr : std::make_unique<Drifting>(map, *kind);
}

}  // namespace legacy
