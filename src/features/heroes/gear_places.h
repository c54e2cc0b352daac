// A hero's places for gear as his pages show them, five at a time, on the layout's parts <gear_place at="1"/>.
//   showGearPlace(ui, 5, heroPlace(10), *card, gearIn(card->carduid(), heroPlace(10).slot));
#pragma once
#include "bag.h"
#include "layout.h"

inline constexpr int kGearPlaces = 5;  // side by side

// One of the ten places that a page counts.
struct GearPlace {
  int slot = 0;         // as the server counts it
  int opensAt = 0;      // the player's level; 0: it is open
  bool closed = false;  // for good
};
GearPlace heroPlace(int place);     // the pet's is the fifth, the wings' the tenth; the later ones open one by one
GearPlace captainPlace(int place);  // on the captain's own page: all in the server's order, two of them closed

void showGearPlace(Layout& ui, int at, const GearPlace& place, const OneCardItem& hero,
                   const std::shared_ptr<EquipItem>& worn);
bool isPlaceOpen(int place);  // of a hero; if not, a word says when it will be
// Opens the gear that the player's hero wears in this place, or the list of what he could put on.
void openGear(const std::shared_ptr<OneCardItem>& hero, int slot);
