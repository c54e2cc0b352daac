// Touches on the scene, the joystick, and the effects that move by themselves.
#include "../features/fixture.h"
#include "effects.h"
#include "label.h"
#include "scene_map.h"
#include "scene_touch.h"
#include "sprite.h"
#include "weather.h"

using namespace legacy;
using testing::ElementsAre;

namespace {

struct Toucher : SceneToucher {
  std::vector<std::string>& notes;
  std::string name;
  Toucher(std::vector<std::string>& notes, std::string name, bool swallows) : notes(notes), name(std::move(name)) {
    isSwallowTouch = swallows;
  }
  bool onTouchBegan(Point) override {
    notes.push_back(name + " began");
    return true;
  }
  void onTouchMoved(Point) override { notes.push_back(name + " moved"); }
  void onTouchEnded(Point) override { notes.push_back(name + " ended"); }
};

TEST(SceneTouch, IsSharedUntilOneSwallowsIt) {
  std::vector<std::string> notes;
  Toucher first(notes, "first", false), second(notes, "second", true), last(notes, "last", true);
  SceneTouchLayer layer;
  layer.add(last, 5);
  layer.add(second, 3);
  layer.add(first, 1);
  EXPECT_TRUE(layer.began({}));
  layer.moved({});
  EXPECT_THAT(std::exchange(notes, {}), ElementsAre("first began", "second began", "first moved", "second moved"));
  layer.began({});  // a second finger: only who holds none is asked
  EXPECT_THAT(std::exchange(notes, {}), ElementsAre("last began"));
  layer.remove(second, 3);
  layer.ended({});
  EXPECT_THAT(notes, ElementsAre("first ended", "last ended"));
}

struct Target : TapTarget {
  std::string did;
  void onTap() override { did += "tap "; }
  void onTouchDown() override { did += "down "; }
  void onTouchUp() override { did += "up "; }
};

TEST(SceneTouch, LeavingATargetLetsItGo) {
  SceneTouchHandler taps([](Point p) { return p - Point{100, 0}; });
  Target house;
  taps.addItem({0, 0, 10, 10}, house);
  EXPECT_FALSE(taps.onTouchBegan({5, 5}));
  const Point on{105, 5}, beside{150, 5};
  taps.onTouchBegan(on);
  taps.onTouchEnded(on);
  EXPECT_EQ(std::exchange(house.did, ""), "down up tap ");
  taps.onTouchBegan(on);
  taps.onTouchMoved(beside);
  taps.onTouchMoved(on);
  taps.onTouchEnded(on);
  EXPECT_EQ(house.did, "down up ");
  taps.removeItem(house);
  EXPECT_FALSE(taps.onTouchBegan(on));
}

struct Captain : Steered {
  bool can = true;
  std::vector<std::string> did;
  bool canMove() const override { return can; }
  void setMoveDirection(Point) override {}
  void moveToward(Point d) override { did.push_back(fmt::format("{:.1f} {:.1f}", d.x, d.y)); }
  void stopMoving() override { did.push_back("stops"); }
  void reqPlayerMove(Point) override { did.push_back("asks"); }
};

TEST(Joystick, SteersInEightDirections) {
  Captain captain;
  Input input(captain);
  int told = 0;
  const auto heard = input.inputDirection.connect([&] { ++told; });
  for (double degrees : {20., -20., 30., 50., 180., -180.}) input.handleDirectionInput(degrees * M_PI / 180);
  EXPECT_THAT(std::exchange(captain.did, {}), ElementsAre("1.0 0.0", "0.7 0.7", "-1.0 0.0"));
  EXPECT_EQ(told, 6);
  captain.can = false;
  EXPECT_TRUE(input.checkToResumeMoving());
  input.handleDirectionInput({});
  EXPECT_FALSE(input.checkToResumeMoving());
  EXPECT_THAT(std::exchange(captain.did, {}), ElementsAre("asks", "stops"));
  input.markOutOfControl();
  input.markOutOfControl();
  input.markInControl();
  input.handleDirectionInput(0);
  EXPECT_FALSE(input.isInControl());
  EXPECT_TRUE(captain.did.empty());
}

struct EffectTest : RoomTest {
  Node& scene = gameUI().container();
};

TEST_F(EffectTest, TheRingGoesRoundItsIcon) {
  const auto star = scene.add<Node>().shared();
  const auto ring = createIconRing(star);
  EXPECT_EQ(star->position(), (Point{0, 76}));  // the upper left corner first, then to the right
  ring->update(0.2);
  EXPECT_NEAR(star->x(), 30, 0.1);
  ring->update(0.4);  // past the corner: it rests there
  EXPECT_EQ(star->position(), (Point{76, 76}));
  const auto ringOfStars = createIconRing();
  scene.addChild(ringOfStars->particle().shared());
  pass(0.5);
  EXPECT_GT(dynamic_cast<Particles&>(ringOfStars->particle()).count(), 0u);
  const auto moon = scene.add<Node>().shared();
  ParticleRotater circle(moon, {100, 100}, 50, 90);
  circle.update(1);
  EXPECT_NEAR(moon->y(), 150, 0.01);
}

TEST_F(EffectTest, BlinkingEndsBright) {
  SpecialEffect blinks;
  const auto sprite = scene.add<Sprite>().shared();
  blinks.addBlinkEffectTo(sprite);
  blinks.addBlinkEffectTo(sprite);
  EXPECT_EQ(blinks.count(), 1u);
  pass(0.15);
  EXPECT_EQ(sprite->opacity(), 128);
  blinks.removeBlinkEffectFrom(sprite);
  pass(0.3);
  EXPECT_EQ(sprite->opacity(), 255);
}

TEST_F(EffectTest, TheCountDownEndsAfterThreeSeconds) {
  bool over = false;
  const auto count = effects::createBattleCountingDown([&] { over = true; });
  scene.addChild(count);
  std::string seen;
  for (int i = 0; i < 3; ++i) {
    pass(0.5);
    seen += dynamic_cast<Label&>(*count).text();
    EXPECT_FALSE(over);
    pass(0.5);
  }
  pass(0.3);
  EXPECT_EQ(seen, "321");
  EXPECT_TRUE(over);
}

TEST_F(EffectTest, EveryShowAndWeatherHasItsPictures) {
  sheetRegistry().addPlistToCache("scene/effects.plist");
  for (int film = 0; film <= int(effects::Film::PresentIconEffect); ++film)
    scene.addChild(effects::create(effects::Film(film)));
  for (int town = 1; town <= 6; ++town) scene.addChild(effects::createTownName(town));
  std::vector<std::unique_ptr<WEBase>> weather;
  for (auto* name : {"weather_firefly", "weather_fog", "weather_leaves", "weather_rain01", "weather_snow01"})
    weather.push_back(WEBase::createByName(name, {.layerChara = scene}));
  pass(3);  // by then it rains
  EXPECT_THAT(logging::recent(), testing::IsEmpty());
}

TEST_F(EffectTest, TheViewStaysInTheWalkableArea) {
  MapHandler maps(scene);
  maps.resetTownMap(7);
  SceneMap& map = maps.resetBattleMap(3);
  EXPECT_EQ(scene.children().size(), 1u);  // the town's is gone
  EXPECT_TRUE(maps.isBattle());
  EXPECT_EQ(maps.townId(), 0);
  map.setAreaMinX(100);
  map.setAreaMaxX(900);
  const struct {
    Point middle;
    float x, y;
  } cases[] = {{{0, 0}, 100, 0}, {{500, 200}, 300, 100}, {{2000, 900}, 500, 200}};
  for (auto& c : cases) EXPECT_EQ(map.getPreferredArea(c.middle, {400, 200}), (Rect{c.x, c.y, 400, 200}));
}

TEST_F(EffectTest, FilmsThatArePlayedOnceGoByThemselves) {
  scene.addChild(effects::create(effects::Film::CDOver));
  scene.addChild(effects::createTownName(3));
  const size_t before = scene.children().size();
  pass(2.6);
  EXPECT_EQ(scene.children().size(), before - 2);
}

}  // namespace
