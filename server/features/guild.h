// The player's guild, for all that its members do together.
#pragma once
#include "captains.h"
#include "gonghui.pb.h"

namespace practice {

GHQueryResultMessage& guildOf(Player& player);            // refuses who is in none
GHQueryResultMessage guildBy(Player& player, int id);     // 1 to 6, or one that the player founded; else empty
bool commands(Player& player);                            // whether he leads his guild
std::vector<const Captain*> matesOf(Player& player);      // the others in it; nobody without a guild
void stir(Player& player, int activity);                  // something happened there
std::vector<const Captain*> lendersTo(Player& player);    // whose best heroes the player can hire
int hirePrice(Player& player, int quality);               // of a hero for a day, in gold
void recall(Player& player, const std::string& cardUID);  // a lent hero comes home with what he has earned
void beginDungeon(Player& player);                        // all its monsters stand
void fightOn(Player& player);                             // what the others do in the dungeon in a day

}  // namespace practice
