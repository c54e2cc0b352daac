// One city of the war. The siege report that lies on it reads who fights here.
#pragma once
#include "keys.h"

struct CityItem {
  static constexpr auto key = kCCB_CityItem;
  virtual int cityID() const = 0;
  virtual std::pair<int, int> sides() const = 0;  // the attacking and the defending country

 protected:
  ~CityItem() = default;
};
