// One run after another: the launcher, then the game that it leads to. A restart ends the run and begins the next.
#pragma once
#include "game.h"
#include "launcher.h"

class Program : public Service<Program> {
 public:
  Program() { begin(); }
  void restart();  // at the end of this frame, whoever asks

 private:
  void begin();
  std::unique_ptr<Launcher> launcher_;
  std::unique_ptr<Game> game_;
  bool ending_ = false;
};
inline Program& program() { return Program::get(); }
