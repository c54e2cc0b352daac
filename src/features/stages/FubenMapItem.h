// A chapter's map: the islands, its stages on the way between them, and the ship where the player is.
#pragma once
#include "StagesClr.h"
#include "model_fwd.h"
#include "screen.h"

struct FubenStage;

struct FubenMapItem : Piece {
  static constexpr auto layout = "FubenMapItem";
  using Piece::Piece;
  void show(const std::shared_ptr<FBMapInfo>& map);

 private:
  std::vector<std::shared_ptr<FubenStage>> stages_;
  std::string picture_;
  Sprite& mapSpr = outlet("mapSpr");
  Sprite& shipSpr = outlet("shipSpr");
  Node& stagesNod = outlet("stagesNod");
};
