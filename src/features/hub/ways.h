// The buttons of the main screen, each with where it leads and from which level on.
#pragma once
#include "pch.h"

struct Way {
  const char* button;
  void (*go)();
  int (*level)() = nullptr;  // none: open to all
  bool shortTouch = false;   // a building that a long touch of the harbour doesn't open
};
std::span<const Way> ways();
