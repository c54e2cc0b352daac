// A gem that sits in a piece of gear: what it is, and its removal for diamonds.
#pragma once
#include "game_ui.h"
#include "keys.h"

namespace legacy {

struct StoneRemovePanel {
  static constexpr auto key = kCCB_StoneRemovePanel;
  virtual void setData(int gem, const std::string& holder) = 0;  // the piece's UID; "": it sits in none

 protected:
  ~StoneRemovePanel() = default;
};

}  // namespace legacy
