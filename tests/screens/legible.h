// Text that a player couldn't read whole: cut off by the screen or a scroller's side, wider than the plate or button it
// stands on, or under other text. One line for each.
#pragma once
#include "node.h"

std::vector<std::string> illegible(Node& root, Rect screen);
