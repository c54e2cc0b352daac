// The bag's page: things, gear that nobody wears, fragments, pets.
//   goTo(kCCB_BeibaoItem);                            // then, if need be:
//   gameUI().get<BeibaoItem>()->onChangeTag(kType_SP);
#pragma once
#include "page.h"
#include "keys.h"

inline constexpr int kType_DJ = 1, kType_ZB = 2, kType_SP = 3, kType_PET = 4;  // its tabs; gear is open at first

struct BeibaoItem : Tabbed {
  static constexpr auto key = kCCB_BeibaoItem;
  virtual bool isGoldBox() const = 0;  // the player has used a golden box here, so the fair opens at the boxes

 protected:
  ~BeibaoItem() = default;
};
