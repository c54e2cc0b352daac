// The older line-up board, for a stage or an opponent of the arena.
#pragma once
#include "keys.h"
#include "lineup_types.h"

namespace legacy {

struct ChangeShapePanel {
  static constexpr auto key = kCCB_ChangeShapePanel;
  struct Info {
    int fbID = 0;           // the stage
    std::string playerUID;  // or the opponent
  };
  virtual void setInfo(const Info& info, int type) = 0;

 protected:
  ~ChangeShapePanel() = default;
};

}  // namespace legacy
