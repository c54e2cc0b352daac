// The tutorial's spotlight: the player can touch one control alone, which the hole follows wherever it moves.
#pragma once
#include "fight_keys.h"

class Node;

struct Spotlight {
  std::string name;                // of the step, for the log
  std::function<Node*()> control;  // asked again and again: lists are filled, pages turn
  float diameter = 150;            // 0: as wide as the control
  int talk = 0;                    // its first line is said, and the screen is dimmed; none: but a little
  const char* box = "center";      // where it is said: bottom, center or top
  bool fromBelow = false;          // the arrow stands there
  std::function<void()> tapped;    // the control was, and has acted
  std::function<void()> failed;    // it can't be used, or leads nowhere
};

struct NewbieGuidePanel {
  static constexpr auto key = kCCB_NewbieGuidePanel;
  virtual void show(Spotlight) = 0;

 protected:
  ~NewbieGuidePanel() = default;
};
