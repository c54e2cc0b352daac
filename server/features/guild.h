// The player's legion, for all that its members do together.
#pragma once
#include "captains.h"
#include "gonghui.pb.h"

namespace practice {

GHQueryResultMessage& legionOf(Player& player);           // refuses who is in none
GHQueryResultMessage legion(Player& player, int id);      // any: 1 to 6, or one that the player founded; else empty
bool commands(Player& player);                            // whether he leads his legion
std::vector<const Captain*> matesOf(Player& player);      // the others in it; nobody without a legion
void stir(Player& player, int activity);                  // something happened there
void recall(Player& player, const std::string& cardUID);  // a lent hero comes home with what he has earned
void beginDungeon(Player& player);                        // all its monsters stand
void fightOn(Player& player);                             // what the others do in the dungeon in a day

}  // namespace practice
