// The real window: SDL events in, frames out at the director's interval; sleeps between frames.
#pragma once
#include "geometry.h"

struct WindowOptions {
  std::string title = "Seacards";
  Size size{540, 960};
  bool resizable = true;
};

class Window {
 public:
  static bool possible();                         // is there a display?
  explicit Window(const WindowOptions& options);  // throws std::runtime_error with SDL's reason
  ~Window();
  Size pixels() const;
  // Until the window closes or the platform asks for the exit. `speed`: how many times as fast as the clock.
  void run(double speed = 1);

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
