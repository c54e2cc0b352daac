// The game: every service it is made of. A restart destroys it and makes a new one, at the end of the frame.
#pragma once
#include "client.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "sheet_registry.h"
#include "sound_handler.h"
#include "tick_handler.h"

class Game : public Service<Game> {
 public:
  Game();
  ~Game();

 private:
  // In the order in which they are made.
  TickHandler tickHandler_;
  SoundHandler soundHandler_;
  SheetRegistry sheetRegistry_;
  Config config_;
  DataCenter dataCenter_;
  Client client_;
  GameUI gameUI_;
  Clrs clrs_;
};
inline Game& game() { return Game::get(); }
