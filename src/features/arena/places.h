// The six places of a line-up: parts <crew_place name="item" n="1"/> to 6, or nodes "item1Nod" to 6 without the names,
// as in the part <six_places name="item"/>.
// Whoever faces the player stands the other way round: his last hero at the upper left.
#pragma once
#include "PvpPreFightPanel.h"

struct PlacesLook {
  bool facing = false;
  bool noRage = false;
  bool plates = false;  // where nobody stands, too
};
void showPlaces(Piece& screen, const std::string& side, const std::vector<Opponent::Hero>& heroes,
                const PlacesLook& look = {});
Node& placeOf(Piece& screen, const std::string& side, int slot, bool facing = false);
