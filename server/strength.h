// What a hero is worth in a fight: its level, quality, stage, talents and all that it wears, by the same tables from
// which the client tells the player.
#pragma once
#include "captains.h"
#include "equip.pb.h"
#include "player.h"
#include "tables.h"
#include "zhenrong.pb.h"

namespace practice {

struct Strength {
  int hp = 0, attack = 0, defence = 0, speed = 0, rage = 0;
  int critical = 0, steady = 0, hit = 0, dodge = 0, drain = 0;  // percent; `steady` against criticals
  int criticalHurt = 0, plainHurt = 0, skillHurt = 0;           // on top of each such blow
};

Strength strengthOf(Tables& tables, int cardID, int level, int quality, int stage = 0);  // without anything on
Strength strengthOf(Tables& tables, const Stranger& who);
Strength strengthOf(Player& player, const OneCardItem& card);
std::vector<EquipItem> wornBy(Player& player, const OneCardItem& card);
int power(const Strength& strength);              // the number that players compare
void measure(Player& player, OneCardItem& card);  // writes both into the card

// A hero with all that he has on, as others see him.
struct Dressed {
  OneCardItem card;
  std::vector<EquipItem> gear;
};
Dressed dressed(Tables& tables, const Stranger& who);
int powerOf(Player& player, int lineup = 1);  // of a line-up, 1 to 19

}  // namespace practice
