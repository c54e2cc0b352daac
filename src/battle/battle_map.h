// The ground of a fight: a picture that scrolls from wave to wave, the cards, and all that flies above them.
#pragma once
#include "effect.h"

std::string_view ambienceOf(const std::string& art);  // the effect that moves over a ground, or nothing

class BattleMap : public Node {
 public:
  BattleMap();
  Node &layerBottom, &layerChara, &layerCharaUp, &layerTop;  // from below; only the first one scrolls

  void setResId(const std::string& art, int mapStage);  // its sheet is loaded already
  void mapYMoveBy(double seconds, float distance, std::function<void()> done);
  void mapStopMove();  // `done` is never called then
  void shake();

 private:
  void addAmbience(const std::string& art);
  void driftClouds(Node& layer, const std::string& frame, Point at, Point anchor, float scale, float by,
                   double seconds);
  float top_ = 0;  // of the picture, as it stands at first
};
