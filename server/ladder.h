// The arena's ladder, each player's own: the other captains begin on it in the order of their strength, the player at
// its end.
#pragma once
#include "arena_fwd.h"
#include "captains.h"

namespace practice {

int rankOf(Player& player, const std::string& uid);  // 1 is the best; refuses who isn't on it
const std::string& uidAt(Player& player, int rank);
int lastRank(Player& player);
void changePlaces(Player& player, int one, int other);  // two ranks

// Who someone is, for all who ask: name, level, power, rank, guild and the heroes of this line-up.
PlayerSimpleInfo introduce(Player& player, const std::string& uid, int lineup = 1);

}  // namespace practice
