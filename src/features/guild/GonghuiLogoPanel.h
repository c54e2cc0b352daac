// All emblems that a guild can have: the pictures of gear, and those of talents.
//   gameUI().openOrGet<GonghuiLogoPanel>().show([](int logo) { ... });
#pragma once
#include "game_ui.h"
#include "keys.h"

struct GonghuiLogoPanel {
  static constexpr auto key = kCCB_GonghuiLogoPanel;
  virtual void show(std::function<void(int logo)> chosen) = 0;

 protected:
  ~GonghuiLogoPanel() = default;
};
