// Fights, computed here and played by the client.
#pragma once
#include "fight.pb.h"
#include "player.h"
#include "tables.h"

namespace practice {

// Who belongs to no player's crew.
struct Stranger {
  int cardID = 0, slot = 1, level = 1, colour = 1, rage = 0;
};
std::vector<Stranger> enemiesOf(Row stage, int wave = 1);              // a stage's row in its table
std::vector<Stranger> strangers(Player& player, int level);            // another captain's crew
std::vector<Stranger> escorted(int cardID, int level, int guards);     // someone strong in the middle of the front row

// The player's line-up of this type (1 to 19) against them. A later wave meets the crew as the last fight left it.
FightRecordResult makeFight(Player& player, int lineup, const std::vector<Stranger>& enemies, int rounds = 30, bool goesOn = false);
FightRecordResult makeFight(Player& player, const std::vector<Stranger>& own, const std::vector<Stranger>& enemies);
bool won(const FightRecordResult& fight);

}  // namespace practice
