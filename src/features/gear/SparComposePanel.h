// What can be made of many copies of one purple piece, or of one crystal: a crystal, or a better one.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct SparComposePanel {
  static constexpr auto key = kCCB_SparComposePanel;
  virtual void show(int material) = 0;  // a piece's id

 protected:
  ~SparComposePanel() = default;
};
