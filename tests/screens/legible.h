// Text that a player couldn't read: cut off by the screen or a scroller's side, wider than the plate or button it
// stands on, under other text or the scrolling notices, or hardly darker or lighter than its ground; and buttons that
// are cut off. One line for each.
#pragma once
#include "node.h"

std::vector<std::string> illegible(Node& root, Rect screen);
