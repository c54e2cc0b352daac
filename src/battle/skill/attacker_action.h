// What an attacker does with its whole card: rushes to its enemy, strikes there and goes home, or vanishes.
#pragma once
#include "cast_layer.h"

// `hold`: how long the thrown effect lasts, -1 without one. `done` comes when the attack itself may begin; the way home
// goes on, also beyond the cast.
void attackerAction(CastLayer& layer, int kind, double hold, BattleCard& attacker,
                    const std::vector<BattleCard*>& targets, std::function<void()> done);

// Back to its place at once, and seen with all it shows: for casts that are broken off.
void sendHome(Battlefield& field, BattleCard& card);
