// A burst of light for a piece just made; then the piece itself is shown.
//   gameUI().openOrGet<ChibangEffectPanel>(kUIDepth_high).show(equipId, uid);
#pragma once
#include "game_ui.h"
#include "keys.h"

struct ChibangEffectPanel {
  static constexpr auto key = kCCB_ChibangEffectPanel;
  // `uid`: for wings that of the hero who wears them, otherwise the piece's own.
  virtual void show(int equipId, const std::string& uid) = 0;

 protected:
  ~ChibangEffectPanel() = default;
};
