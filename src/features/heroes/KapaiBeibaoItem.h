#include "keys.h"
// The page of the player's heroes.
#pragma once

struct KapaiBeibaoItem {
  static constexpr auto key = kCCB_KapaiBeibaoItem;
  virtual void refreshRedData() = 0;                        // shows the list from its top
  virtual int placeOf(std::string_view cardUID) const = 0;  // in the list, from 1; 0: he isn't there

 protected:
  ~KapaiBeibaoItem() = default;
};

void clearRed(const std::string& cardUID);  // nothing waits for the hero any more
