#pragma once
#include "screen.h"
#include "zhenrong_fwd.h"

// One of the player's heroes, close up.
struct ExampleHeroPanel {
  static constexpr Key key = "ExampleHeroPanel";
  virtual void show(const OneCardItem& hero) = 0;

 protected:
  ~ExampleHeroPanel() = default;
};
