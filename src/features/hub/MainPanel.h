// The main screen: a harbour that lies under all other screens, and the way into every feature. The first player load
// opens it; it then follows the player's record by itself.
#pragma once
#include "ui_keys.h"

struct MainPanel {
  static constexpr auto key = kCCB_MainPanel;
  virtual void setTouchPlayerEnabled() = 0;  // the harbour can be dragged
  virtual void moveHome() = 0;               // as it first stood, and held there while the tutorial points at it

 protected:
  ~MainPanel() = default;
};

void onShouye();  // home, from wherever the player is: closes all other screens

// A button, and the way that it opens. It is grey until that is open.
struct Door {
  const char* button;
  Key way;
  bool shortTouch = false;  // a building that a long touch of the harbour doesn't open
};
std::span<const Door> doors();
