// A hero's ten places for gear, and what of it he wears.
#pragma once
#include "bag.h"
#include "equip_types.h"
#include "table.h"

inline constexpr int kWingsSlot = 5, kCrystalSlot = 6, kFashionSlot = 7;

inline constexpr int kBinding = 4;  // from this quality on, gear binds to who wears it
Row rowOf(const EquipItem& piece);  // of equipConfig
bool binds(const Row& gear);        // crystals always do

int slotType(int cardId, int slot);                   // which type of gear it takes; 0: none
Records<EquipItem> gearOf(std::string_view cardUID);  // what one of the player's heroes wears
std::shared_ptr<EquipItem> gearIn(std::string_view cardUID, int slot);

// Bound to a hero, worn by one, both, or neither.
enum class Wear { free = 1, worn = 2, bound = 3, boundAndWorn = 4 };
Wear wearOf(const EquipItem& piece);

// Tells the server, and shows it in the bag at once; the server's own record follows.
void putOn(const std::string& cardUID, const EquipItem& piece, int slot);
void putOff(const EquipItem& piece);
