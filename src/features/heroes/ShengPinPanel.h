// The next grade or stage of a hero: what it takes, and what he will be then.
#pragma once
#include "bag.h"
#include "keys.h"

struct ShengPinPanel {
  static constexpr auto key = kCCB_ShengPinPanel;
  virtual void show(const std::shared_ptr<OneCardItem>& card) = 0;

 protected:
  ~ShengPinPanel() = default;
};
