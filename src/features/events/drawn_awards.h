// What was dug up or fished, and what the heroes' club had to offer.
#pragma once
#include "game_ui.h"
#include "huodong.pb.h"
#include "keys.h"

struct WabaoAndFishAwardPanel {
  static constexpr auto key = kCCB_WabaoAndFishAwardPanel;
  virtual void show(const WabaoAndFishChoukaResultMessage& drawn) = 0;

 protected:
  ~WabaoAndFishAwardPanel() = default;
};

struct HeroClubAwardPanel {
  static constexpr auto key = kCCB_HeroClubAwardPanel;
  virtual void show(const JulebuChooseResultMessage& drawn) = 0;

 protected:
  ~HeroClubAwardPanel() = default;
};
