// What a draw brought: a thing, a hero, or ten of them, one after the other; and another draw.
//   gameUI().openOrGet<DrawCardAwardPanel>().show({.items = awardViews(result.items()), .again = [] { ... }});
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "views.h"

enum class Draw { token = 1, diamond = 2, ten = 3, box = 4, prize = 5 };

struct DrawResult {
  Draw kind = Draw::prize;
  std::vector<AwardView> items;
  int remainCount = 0;  // draws to the guaranteed hero
  int boxType = 0;      // 0 gold, 1 fashion
  bool again = true;    // ten: another ten can be drawn from here
};

struct DrawCardAwardPanel {
  static constexpr auto key = kCCB_DrawCardAwardPanel;
  virtual void show(const DrawResult&) = 0;

 protected:
  ~DrawCardAwardPanel() = default;
};
