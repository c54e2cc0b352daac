// What plunder tells in small boxes.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "views.h"

// What a box held, or what a raid brought besides one.
struct RobAwardDialog {
  static constexpr auto key = kCCB_RobAwardDialog;
  virtual void show(const AwardView&) = 0;

 protected:
  ~RobAwardDialog() = default;
};

// Presents the robot that guards the boxes.
struct RobRobotDialog {
  static constexpr auto key = kCCB_RobRobotDialog;
  virtual void show(const CardView&) = 0;

 protected:
  ~RobRobotDialog() = default;
};
