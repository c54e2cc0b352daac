// What lay in a wave's chest.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "protect_fwd.h"

struct ProtectPrincessDialog {
  static constexpr auto key = kCCB_ProtectPrincessDialog;
  virtual void setData(const ProtectDrawAwardResultMessage& chest) = 0;

 protected:
  ~ProtectPrincessDialog() = default;
};
