// What attackers did, how pictures flew and where lights stood in casts that no skill uses any more.
#pragma once
#include "skill/cast_layer.h"
#include "skill/moves.h"

namespace legacy {

// Movements of an attacker's whole card. `done` comes when the attack itself may begin; a way home goes on.
using Attack = void(CastLayer& layer, BattleCard& attacker, const std::vector<BattleCard*>& targets,
                    std::function<void()> done);
Attack upAttack3Others;  // strikes up to three enemies, one after the other
Attack face;             // stops in front of the first target
Attack rock;
Attack stretch;

std::vector<moves::Path> allEnemy(const moves::Shot& shot);          // held over the other side
std::vector<moves::Path> delayed(const moves::Shot& shot);           // five hits, and one that ends it
std::vector<moves::Path> manyTimesAttack2(const moves::Shot& shot);  // hits at once and stays

// An effect at a place, played once.
std::shared_ptr<Node> playAt(CastLayer& layer, int effect, Point at, bool mirrored, std::function<void()> over = {});
// In front of a card, upside down for the enemy's side; hidden at its end.
void lightBefore(CastLayer& layer, int effect, BattleCard& card, std::function<void()> over);

}  // namespace legacy
