// Fights, computed here and played by the client.
#pragma once
#include "fight.pb.h"
#include "player.h"

namespace practice {

// The player's line-up of this type (1 to 19) against one enemy.
FightRecordResult makeFight(Player& player, int lineup);

}  // namespace practice
