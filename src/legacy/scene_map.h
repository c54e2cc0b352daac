// The map on which a town or a fight of the moving layer stands: where can be walked, and what flashes and is marked
// there. There is one at a time.
#pragma once
#include "battle_map.h"

namespace legacy {

class SceneMap : public BattleMap {
 public:
  Node& layerUI = add<Node>();
  Rect area{0, 0, 1280, 400};
  Rect getArea() const;  // within the limits of the moment
  void setAreaMinX(float x) { minX_ = std::max(x, 0.f); }
  void setAreaMaxX(float x) { maxX_ = x; }
  Rect getPreferredArea(Point middle, Size view) const;  // that much of it, as near to this point as it goes

  void addCharacter(const std::shared_ptr<Node>& one);  // who stands lower is in front
  void dyeColor(Color colour, double fadeSeconds = 0);  // over the whole screen; 0: for a moment
  void white() { dyeColor({}); }
  void showTouchGroundEffectAt(Point at);
  void removeTouchGroundEffect();
  void playAnimation(Point at);  // something shoots up

 private:
  std::optional<float> minX_, maxX_;
  std::shared_ptr<Node> marker_;
};

class MapHandler {
 public:
  explicit MapHandler(Node& scene) : scene_(scene) {}
  ~MapHandler() { removeCurrentMap(); }
  SceneMap& resetBattleMap(int id);
  SceneMap& resetTownMap(int id);
  void removeCurrentMap();
  SceneMap* sceneMap() const { return map_.get(); }
  int battleId() const { return battle_; }  // 0: it is a town's
  int townId() const { return town_; }
  bool isBattle() const { return battle_ != 0; }

 private:
  SceneMap& reset(int battle, int town);
  Node& scene_;
  std::shared_ptr<SceneMap> map_;
  int battle_ = 0, town_ = 0;
};

}  // namespace legacy
