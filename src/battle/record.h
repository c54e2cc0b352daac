// A fight as the server recorded it, in plain structs. Slots are signed: 1 to 6 own, -1 to -6 the enemy's; 1 to 3 in
// front.
#pragma once
#include "pch.h"

struct HurtResult {
  int type = 1;              // HurtType of the message schemas
  std::vector<int> value;    // the first one is the number shown, or a state's id
  std::vector<int> reserve;  // a duel's strikes back
};

struct CardState {  // what the server says a card has after a cast
  int rage = 0, hp = 0, maxHP = 0;
  bool operator==(const CardState&) const = default;
};

struct HurtEntry {
  int attacked = 0;  // slot
  std::vector<HurtResult> results;
  CardState after;
};

struct CastRecord {
  int skillID = 0;
  int skillType = 0;  // 0: a plain attack; 1: the great skill, which takes all rage
  int attacker = 0;   // slot
  bool show = true;
  CardState after;
  std::vector<HurtEntry> hurt;
};

struct FightCard {
  int cardID = 0, pos = 0, hp = 0, hpLimit = 0, rage = 0, rageLimit = 0;
  int skillID = 0, color = 0;
  std::string resourceID;  // of its pictures: "fight_" + it + ".png"
};

struct RoundRecord {
  int round = 0;  // as the toolbar shows it
  std::vector<CastRecord> casts;
};

struct FightRecord {
  std::vector<RoundRecord> rounds;
  int winPos = 0;  // above 0: own side won
  std::vector<FightCard> own, enemy;
};
