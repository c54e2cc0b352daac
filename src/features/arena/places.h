// The six places of a line-up: parts <crew_place name="item" n="1"/> to 6. Whoever faces the player stands the other way
// round: his last hero at the upper left.
#pragma once
#include "PvpPreFightPanel.h"

void showPlaces(Piece& screen, const std::string& side, const std::vector<Captain::Hero>& heroes, bool facing = false);
Node& placeOf(Piece& screen, const std::string& side, int slot, bool facing = false);
