// The player's heroes, for a line-up that is being changed: a tap puts one on or takes him off.
//   gameUI().openOrGet<GenghuanPanel>().show(kCardPos_FB_GJ);
#pragma once
#include "game_ui.h"
#include "keys.h"

struct GenghuanPanel {
  static constexpr auto key = kCCB_GenghuanPanel;
  virtual void show(int lineup) = 0;

 protected:
  ~GenghuanPanel() = default;
};
