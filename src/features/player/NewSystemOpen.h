// Says that a system has just opened, and leads there.
#pragma once
#include "keys.h"
#include "table.h"

struct NewSystemOpen {
  static constexpr auto key = kCCB_NewSystemOpen;
  virtual void setData(const Row& system) = 0;

 protected:
  ~NewSystemOpen() = default;
};
