// What a check-in brought: stamina in the guild, grain in the country's hall.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct GhGetSignInAwardDialog {
  static constexpr auto key = kCCB_GhGetSignInAwardDialog;
  enum class Kind { stamina, grain };
  virtual void show(int amount, Kind kind = Kind::stamina) = 0;

 protected:
  ~GhGetSignInAwardDialog() = default;
};
