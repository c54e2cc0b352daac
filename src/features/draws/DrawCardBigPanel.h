// Draws for diamonds: one, which is free now and then, or ten.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct DrawCardBigPanel {
  static constexpr auto key = kCCB_DrawCardBigPanel;
  virtual void show(bool isFree) = 0;

 protected:
  ~DrawCardBigPanel() = default;
};
