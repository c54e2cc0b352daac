// The types of gear, as equipConfig numbers them.
#pragma once

enum EquipType {
  kWeapon = 1,
  kArmour = 2,
  kAccessory = 3,
  kBoots = 4,
  kWings = 5,
  kCrystal = 6,
  kFashion = 7,
  kEmblem = 8,
  kPet = 10,
  kGem = 20
};
