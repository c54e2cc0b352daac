#include "battle_map.h"

#include "action.h"
#include "director.h"
#include "shake.h"
#include "sheet_registry.h"
#include "slots.h"

namespace {

// What moves on a ground or above it: copies of one looping effect, one above the other.
struct Ambience {
  std::string_view ground, effect;
  double frameTime;
  bool above;       // in front of the cards, not behind them
  Point at;         // of the first copy, in design units
  float step = 0;   // from one copy up to the next
  float every = 0;  // there is one copy for so much of the screen's height
  int copies = 1;
  float scale = 1;
  bool light = false;
};
const Ambience kAmbience[] = {
    {"map_fight_haidao", "cj_haidao", 0.3, true, {320, -1}, 0, 0, 1, 1, true},
    {"map_fight_matou", "cj_matou", 0.1, true, {320, 250}, 500, 250, 0, 2},
    {"map_fight_chengshi", "cj_matou", 0.1, true, {320, 250}, 500, 250, 0, 2},
    {"map_fight_xueshan", "cj_xueshan", 0.1, true, {320, 300}, 600, 300, 0, 2.5},
    {"map_fight_haodi", "cj_haidi", 0.1, false, {40, 200}, 600, 0, 4},
    {"map_fight_haodi", "cj_haidi", 0.1, false, {600, 400}, 600, 0, 4},
    {"map_fight_jinmo", "cj_jinmozhidi", 0.1, false, {320, 2200}, 0, 0, 1, 4, true},
};

constexpr float kEdge = 10;      // the ground reaches so far beyond the screen, because it shakes
constexpr float kMiddle = 1080;  // how high the border between the two sides lies on a ground that is 640 wide
constexpr int kUnderTheSky = 2;  // a mapStage: the first walk-in ends at the picture's upper edge
constexpr int kBehindCards = -4;

class Shaking : public ActionStep {
 public:
  double update(Node& node, double) override {
    if (frame_ % 2 == 0) node.setPosition(kShaken[frame_ / 2]);
    return ++frame_ < 2 * int(std::size(kShaken)) - 1 ? -1 : 0;
  }

 private:
  int frame_ = 0;
};

}  // namespace

std::string_view ambienceOf(const std::string& art) {
  const auto at = std::ranges::find(kAmbience, art, &Ambience::ground);
  return at == std::end(kAmbience) ? "" : at->effect;
}

BattleMap::BattleMap()
    : layerBottom(add<Node>()), layerChara(add<Node>()), layerCharaUp(add<Node>()), layerTop(add<Node>()) {}

void BattleMap::setResId(const std::string& art, int mapStage) {
  const float width = display().width + 2 * kEdge;
  const float atMiddle = slots::middle() + slots::moveDistance() - kMiddle * width / 640;  // after the walk-in
  const bool underTheSky = mapStage == kUnderTheSky;
  float height = 0;
  for (int i = 0; i < 2; ++i) {
    auto& piece = layerBottom.add<Sprite>(fmt::format("{}_{}.jpg", art, i));
    piece.setAnchor(anchor::bottomLeft);
    piece.setScale(width / piece.width());
    if (i == 0) height = piece.height() * piece.scale();
    const float y =
        underTheSky ? display().height + kEdge - 2 * height + slots::moveDistance() : std::min(-kEdge, atMiddle);
    piece.setPosition(-kEdge, y + float(i) * (underTheSky ? height : height - 6));
    top_ = piece.y() + height;
  }
  addAmbience(art);
}

void BattleMap::addAmbience(const std::string& art) {
  const float s = display().UIScale, high = display().PreferredUISize.height;
  for (auto& row : kAmbience) {
    if (row.ground != art) continue;
    const int copies = row.every > 0 ? int(high / row.every) : row.copies;
    for (int i = 0; i < copies; ++i) {
      const bool hangs = row.at.y < 0;
      const Point at =
          hangs ? Point{row.at.x * s, display().height} : Point{row.at.x, row.at.y + float(i) * row.step} * s;
      auto effect = UIEffect::play(std::string(row.effect), row.above ? layerCharaUp : layerBottom, at,
                                   {.loop = true,
                                    .frameTime = row.frameTime,
                                    .scale = row.scale * s,
                                    .anchor = hangs ? anchor::top : anchor::centre});
      if (auto* sprite = dynamic_cast<Sprite*>(effect->node()); sprite && row.light) sprite->setBlend(Blend::add);
    }
  }
  if (art == "map_fight_xiagu") {
    sheetRegistry().addPlistToCache("ui_effect/cj_daxiagu/cj_daxiagu.plist");
    for (float x : {0.f, 1024.f})
      driftClouds(layerCharaUp, "cj_daxiagu_01.png", {x * s, 0}, anchor::bottomLeft, 2 * s, -1024 * s, 4);
  }
  if (art == "map_fight_jixiezhicheng" || art == "map_fight_tiankong_zhicheng")
    driftClouds(layerCharaUp, "yun_xia.png", {512 * s, (high - 400) * s}, anchor::left, 1.43f * s,
                -(512 + 512 + 909) * s, 50);
}

void BattleMap::driftClouds(Node& layer, const std::string& frame, Point at, Point anchor, float scale, float by,
                            double seconds) {
  auto& clouds = layer.add<Sprite>(frame);
  clouds.setZ(kBehindCards);
  clouds.setAnchor(anchor);
  clouds.setScale(scale);
  clouds.setPosition(at);
  clouds.run(act::forever(act::sequence(act::moveBy(seconds, {by, 0}), act::place(at))));
}

// Scrolls the ground to the next wave, but never past the end of its picture.
void BattleMap::mapYMoveBy(double seconds, float distance, std::function<void()> done) {
  const float left = std::max(0.f, top_ + layerBottom.y() - display().height - kEdge);
  layerBottom.run(act::sequence(act::moveBy(seconds, {0, -std::min(distance, left)}), act::call(std::move(done))));
}

void BattleMap::mapStopMove() { layerBottom.stopAllActions(); }

void BattleMap::shake() { run(Action(std::make_unique<Shaking>())); }
