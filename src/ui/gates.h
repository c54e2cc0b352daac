// From which level on something is open to the player.
#pragma once
#include "pch.h"

struct Gate {
  int level = 0;
  std::string name = {};  // as the player reads it; "": this system
};
// Whether the player has reached the level; if not, a box says which one the place of this name takes.
bool levelOpens(int level, const std::string& name);
inline bool isOpen(const Gate& gate) { return levelOpens(gate.level, gate.name); }
Gate systemGate(std::string_view screen);  // of the system that the screen belongs to
