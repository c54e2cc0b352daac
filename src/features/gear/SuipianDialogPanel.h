// Where a thing, a hero or his fragments can be found, with the way there.
//   gameUI().openOrGet<SuipianDialogPanel>().show(10500023);
#pragma once
#include "game_ui.h"
#include "keys.h"

struct SuipianDialogPanel {
  static constexpr auto key = kCCB_SuipianDialogPanel;
  virtual void show(int id, bool details = false) = 0;  // details: of fragments, too, the hero can be looked at

 protected:
  ~SuipianDialogPanel() = default;
};
