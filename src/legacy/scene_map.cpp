/*
 * Builds the one current map and puts characters, flashes and markers on its layers. MapHandler
 * owns the map and swaps it, while SceneMap works out which part of it can be walked or shown.
 */
#include "scene_map.h"

#include "action.h"
#include "director.h"
#include "effects.h"

namespace legacy {
namespace {

constexpr int kMapDepth = 1, kFront = 1000;
constexpr double kFlash = 0.05;

// The low end of a view of this length in the range.
float lowEnd(float low, float length, float from, float to) {
  // In a range from 0 to 1280 a view of 960 that would begin at -380 begins at 0, and one that
  // would begin at 720 begins at 320.
  return low < from ? from : low + length > to ? to - length : low;
}

}  // namespace

Rect SceneMap::getArea() const {
  const float left = minX_.value_or(area.x), right = maxX_.value_or(area.right());
  return {left, area.y, right - left, area.height};
}

Rect SceneMap::getPreferredArea(Point middle, Size view) const {
  const Rect all = getArea();
  return {lowEnd(middle.x - view.width / 2, view.width, all.x, all.right()),
          lowEnd(middle.y - view.height / 2, view.height, all.y, all.top()), view.width, view.height};
}

// Someone at y 100 gets depth 900 and someone at y 300 gets 700. The depth is worked out from y at
// the time of adding.
void SceneMap::addCharacter(const std::shared_ptr<Node>& one) { layerChara.addChild(one, kFront - int(one->y())); }

void SceneMap::dyeColor(Color colour, double fadeSeconds) {
  // The layer removes itself at the end of either sequence, so flashes don't pile up.
  auto& flash = layerUI.add<ColorLayer>(display().size, colour, 128);
  flash.run(act::sequence(fadeSeconds > 0 ? act::fadeOut(fadeSeconds) : act::delay(kFlash), act::removeSelf()));
}

void SceneMap::showTouchGroundEffectAt(Point at) {
  if (!marker_) marker_ = effects::create(effects::Film::GuideArrow);
  marker_->setPosition(at);
  // Adding the marker again gives it the depth that fits its new y.
  addCharacter(marker_);
}
void SceneMap::removeTouchGroundEffect() {
  if (const auto marker = std::exchange(marker_, nullptr)) marker->removeFromParent();
}

void SceneMap::playAnimation(Point at) {
  auto spike = std::make_shared<Sprite>("puncture6.png");
  spike->setScale(0.7f);
  // It starts 100 below the point, rises by 50 and vanishes after a short stay.
  spike->setPosition(at - Point{0, 100});
  spike->run(act::sequence(act::moveBy(0.1, {0, 50}), act::delay(0.1), act::removeSelf()));
  layerChara.addChild(spike, kFront);
}

SceneMap& MapHandler::resetBattleMap(int id) { return reset(id, 0); }
SceneMap& MapHandler::resetTownMap(int id) { return reset(0, id); }
SceneMap& MapHandler::reset(int battle, int town) {
  // The old map leaves the scene before the new one is made, so references from earlier resets
  // must not be used any more. One of the two ids is 0, which is how isBattle() tells them apart.
  removeCurrentMap();
  battle_ = battle;
  town_ = town;
  map_ = std::make_shared<SceneMap>();
  scene_.addChild(map_, kMapDepth);
  return *map_;
}

void MapHandler::removeCurrentMap() {
  if (const auto map = std::exchange(map_, nullptr)) map->removeFromParent();
}

}  // namespace legacy
