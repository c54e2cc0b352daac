// The fair: all events that run now, a board for each. It shows what room<EventsClr>() knows.
#pragma once
#include "game_ui.h"
#include "keys.h"

struct RechargeActivityItem {
  static constexpr auto key = kCCB_RechargeActivityItem;
  virtual void show() = 0;                      // other events may run now
  virtual void refresh() = 0;                   // the same ones, and something has changed
  virtual void changeIndexByID(int event) = 0;  // if it runs

 protected:
  ~RechargeActivityItem() = default;
};
