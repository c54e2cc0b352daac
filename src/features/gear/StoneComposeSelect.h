// The choice of gems: four to compose a better one, or one for the socket of a piece.
#pragma once
#include "bag.h"
#include "game_ui.h"
#include "keys.h"

struct GemMaterial {
  int id = 0;  // of the gem or the rough one
  std::string uid;
};

struct StoneComposeSelect {
  static constexpr auto key = kCCB_StoneComposeSelect;
  using Done = std::function<void(const std::vector<GemMaterial>&)>;
  virtual void forComposing(Done done) = 0;
  virtual void forSocket(const std::shared_ptr<EquipItem>& piece) = 0;

 protected:
  ~StoneComposeSelect() = default;
};
