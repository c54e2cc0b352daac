// Which soldiers to drill, and how many.
//   gameUI().openOrGet<ChoiceSoliderPanel>().show(barracks);
#pragma once
#include "game_ui.h"
#include "guozhan_fwd.h"
#include "keys.h"

inline constexpr int kSoldierQuality = 4;  // of every kind

struct ChoiceSoliderPanel {
  static constexpr auto key = kCCB_ChoiceSoliderPanel;
  virtual void show(const ProduceQueryResultMessage& barracks) = 0;

 protected:
  ~ChoiceSoliderPanel() = default;
};
