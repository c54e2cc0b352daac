// What the player has just been given, as a row of presents; heroes among them arrive with all pomp, one after the
// other.
//   gameUI().openOrGet<SevenDayAwardPanel>().show(awardViews(result.awards()));
// Whoever asks for a reward that may hold a hero calls rememberHeroes() first.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "views.h"

struct SevenDayAwardPanel {
  static constexpr auto key = kCCB_SevenDayAwardPanel;
  virtual void show(const std::vector<AwardView>& awards) = 0;  // an open one shows these from now on

 protected:
  ~SevenDayAwardPanel() = default;
};
