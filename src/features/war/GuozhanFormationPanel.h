// Who stands in a troop, anybody's. lookAt() asks for it (TroopCell.h); the answer fills it.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct GuozhanFormationPanel {
  static constexpr auto key = kCCB_GuozhanFormationPanel;
  virtual void setType(bool own) = 0;  // own: it can be changed, recalled, or sent to the hall

 protected:
  ~GuozhanFormationPanel() = default;
};
