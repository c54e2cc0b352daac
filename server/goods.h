// What a player gains and spends.
#pragma once
#include "player.h"
#include "tables.h"

namespace practice {

// Anything an id can name: a hero, equipment, an item, a currency or a fragment. The bags' pushes follow the answer.
void grant(Player& player, int id, int64_t count = 1, int colour = 0);
void payDiamonds(Player& player, int64_t price);            // refuses when there are too few
void setLevel(Player& player, int level);                   // a rise is announced and fills up the stamina
void startDay(Player& player);                              // stamina and purchases, once a day
void refillPurchases(Player& player);                       // as many as the VIP level allows
netmessage::zhenrong_pb::OneCardItem makeCard(Player& player, int cardID, int colour = 0, int level = 1);

// What a card is worth in a fight, by the curves of the tables.
struct Strength {
  int hp, attack;
};
Strength strengthOf(Tables& tables, int cardID, int level, int colour, int stage = 0);

}  // namespace practice
