// The player's heroes, for a line-up that is being changed: a tap puts one on or takes him off.
//   gameUI().openOrGet<GenghuanPanel>().show(draft);
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "LineupDraft.h"

struct GenghuanPanel {
  static constexpr auto key = kCCB_GenghuanPanel;
  virtual void show(std::shared_ptr<LineupDraft> draft) = 0;

 protected:
  ~GenghuanPanel() = default;
};
