// The page of the player's heroes.
#pragma once
#include "ui_keys.h"

struct KapaiBeibaoItem {
  static constexpr auto key = kCCB_KapaiBeibaoItem;
  virtual int placeOfFirst() const = 0;  // of the hero with whom the player began, in the list, from 1

 protected:
  ~KapaiBeibaoItem() = default;
};
