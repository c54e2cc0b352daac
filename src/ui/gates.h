// From which level on something is open to the player.
#pragma once
#include "pch.h"

bool levelOpens(int level);                // whether he has reached it; if not, a box says so
int systemLevel(std::string_view screen);  // of the system that the screen belongs to
