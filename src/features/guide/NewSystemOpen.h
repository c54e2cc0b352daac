// Says that a system has just opened, and leads there.
#pragma once
#include "keys.h"

struct NewSystemOpen {
  static constexpr auto key = kCCB_NewSystemOpen;
  virtual void setData(int system, const std::string& name) = 0;

 protected:
  ~NewSystemOpen() = default;
};
