// A hero's places for gear as his pages show them, five at a time, on the layout's parts <gear_place at="1"/>.
//   showGearPlace(ui, 5, 10, *card, gearIn(card->carduid(), slotOfPlace(10)));
#pragma once
#include "bag.h"
#include "layout.h"

inline constexpr int kGearPlaces = 5;  // side by side
// Places as the player counts them: the pet's is the fifth, the wings' the tenth.
constexpr int slotOfPlace(int place) { return place == 5 ? 10 : place == 10 ? 5 : place; }

void showGearPlace(Layout& ui, int at, int place, const OneCardItem& hero, const std::shared_ptr<EquipItem>& worn);
bool isClosed(int place, const OneCardItem& hero);  // for good: mounts, and what captains don't wear
bool isPlaceOpen(int place);                        // if not, a word says when it will be
// Opens the gear that the player's hero wears in this place, or the list of what he could put on.
void openGear(const std::shared_ptr<OneCardItem>& hero, int slot);
