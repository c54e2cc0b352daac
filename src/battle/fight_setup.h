// What a fight is fought on and with: read once, from what it was begun with and the tables.
#pragma once
#include "fight_mode.h"
#include "record.h"

struct FightSetup {
  explicit FightSetup(const FightArgs& fight);

  const FightMode& mode;
  std::string mission;
  std::string ground, music;  // the map's sheet, and a piece of "ui_sound/"
  int mapStage = 0;
  int waves = 1;
  int bigSlot = 0;  // of the enemy that is drawn larger
  Row stage;        // its row, for stages
  Row talk;         // before the last wave, until the stage was won once

  int colourOf(const FightCard& card) const;  // of its frame
  bool isBig(const FightCard& card) const { return card.pos < 0 && -card.pos == bigSlot; }
};
