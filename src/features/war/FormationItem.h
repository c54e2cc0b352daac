// The player's troops, and who may lead one.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct FormationItem {
  static constexpr auto key = kCCB_FormationItem;
  virtual void addFormation(const std::string& fID) = 0;  // opens the line-up of this troop; "": of a new one

 protected:
  ~FormationItem() = default;
};
