// Celebrates a rise of the player's level. Whoever opens it while it is open refills it:
//   gameUI().openOrGet<LevelUpPanel>().setData({.level = result->curlevel()});
#pragma once
#include "ui_keys.h"

struct LevelUp {
  int level = 0;
  std::optional<int> oldLevel = {}, oldTili = {}, tili = {};  // none: the player's own
};
struct LevelUpPanel {
  static constexpr auto key = kCCB_LevelUpPanel;
  virtual void setData(const LevelUp& rise) = 0;

 protected:
  ~LevelUpPanel() = default;
};
