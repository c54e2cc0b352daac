// The bag's page: gear, things, fragments.
//   BeibaoItem::open(BeibaoItem::Tab::items);
#pragma once
#include "game_ui.h"

struct BeibaoItem {
  static constexpr auto key = kCCB_BeibaoItem;
  enum class Tab { equips = 1, items = 2, fragments = 3 };
  virtual void onChangeTag(Tab) = 0;

 protected:
  ~BeibaoItem() = default;
};
