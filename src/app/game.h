// The game: every service it is made of, its one scene, and what holds it together: the start, lost connections, the
// background. A restart destroys it and makes a new one, at the end of the frame.
#pragma once
#include "alerts.h"
#include "battle_handler.h"
#include "client.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "sheet_registry.h"
#include "sound_handler.h"
#include "tick_handler.h"
#include "update.h"

class Game : public Service<Game>, Owner {
 public:
  explicit Game(double fade = 0);  // seconds through white from the scene before
  ~Game() override;

  void startup(const Launched& launched);  // opens the start screen
  void reconnect();  // asks whether the services can be reached, then logs in where the player was

 private:
  void enterAgain();
  void toStart();
  void forgetQuestion();
  void cannotConnect(const std::string& text);
  void askReconnect(const std::string& text);
  void enterBackground();
  void enterForeground();

  // In the order in which they are made.
  TickHandler tickHandler_;
  SoundHandler soundHandler_;
  SheetRegistry sheetRegistry_;
  Config config_;
  DataCenter dataCenter_;
  Client client_;
  GameUI gameUI_;
  BattleHandler battleHandler_;
  Clrs clrs_;

  std::optional<Alert> question_;  // about the link
  bool probing_ = false;
};
inline Game& game() { return Game::get(); }
