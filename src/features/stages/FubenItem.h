// The chapters, one beside the other.
#pragma once
#include "keys.h"

struct FubenItem {
  static constexpr auto key = kCCB_FubenItem;
  virtual void gotoMapById() = 0;  // the one that dataCenter().mapID names

 protected:
  ~FubenItem() = default;
};
