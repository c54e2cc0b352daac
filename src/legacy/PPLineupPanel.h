// The siege's older line-up: heroes keep their wounds from fight to fight, and potions heal or revive them.
#pragma once
#include "keys.h"
#include "lineup_types.h"
#include "protect.pb.h"

namespace legacy {

struct PPLineupPanel {
  static constexpr auto key = kCCB_PPLineupPanel;
  struct Siege {
    std::vector<ProtectCardRecordItem> selfCardRecord;
    int curGate = 0;
    int jiaxueCount = 0, fuhuoCount = 0;  // potions that heal, and that revive
  };
  virtual void setInfo(int type, const Siege& siege) = 0;
  virtual void enterFight() = 0;

 protected:
  ~PPLineupPanel() = default;
};

}  // namespace legacy
