/*
 * Leads from launcher to game and, on a restart, back to a new launcher, swapping them at a
 * frame's end because the caller may run inside what is destroyed.
 */
#include "program.h"

#include "build.h"
#include "director.h"

constexpr double kFade = 0.6;  // through white; Android changes at once

void Program::begin() {
  ending_ = false;
  director().setFrameInterval(1.0 / 60);
  launcher_ = std::make_unique<Launcher>([this](const Launched& launched) {
    director().atFrameEnd([this, launched] {
      launcher_.reset();
      game_ = std::make_unique<Game>(build().platform == "android" ? 0 : kFade);
      game_->startup(launched);
    });
  });
}

void Program::restart() {
  // A second call before begin() clears the flag does nothing.
  if (std::exchange(ending_, true)) return;
  director().atFrameEnd([this] {
    launcher_.reset();
    game_.reset();
    director().clear();
    begin();
  });
}
