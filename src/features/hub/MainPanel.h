// The main screen: a harbour that lies under all other screens, and the way into every feature. The first player load
// opens it; it then follows the player's record by itself.
#pragma once
#include "page.h"
#include "ui_keys.h"

struct MainPanel {
  static constexpr auto key = kCCB_MainPanel;
  virtual void setTouchPlayerEnabled() = 0;      // the harbour can be dragged
  virtual void moveHome() = 0;                   // as it first stood, and held there while the tutorial points at it

 protected:
  ~MainPanel() = default;
};

// Where its buttons lead. Other screens jump the same way; heroes, draws, bag, tasks and the war stand in page.h.
// What is locked says from which level on it opens, what isn't built yet says so, and neither asks the server.
void onShouye();  // closes all other screens
void onFuben();   // the stages, at most once a second
void showExplore();
void onTower();
void onPvp();
void onProtectPrincess();
void showRobItem();
void onJuntuan();
void showGuildDungeon();  // who has no guild is led to where he finds one
void showEscorts();
void onShop();
void onHeishi();
void onChat();
void onMail();
void onSignIn();
void showClub();
void showTown();
void showAwakening();
void showGems();
void onKefu();  // customer service
void buyjinbi();
void buytili();
