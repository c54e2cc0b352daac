// What a hit did to a card: a number, a picture or a word that floats up from it, and what the card shows from now on.
#pragma once
#include "cast_layer.h"

namespace hurt {

enum Kind {
  damage = 1,
  setState = 2,
  clearState = 3,
  ownHP = 4,
  critical = 7,
  dodge = 8,
  rage = 9,
  heal = 12,
  revival = 19,
  repeatedDamage = 22,
  duel = 25
};
inline int valueOf(const HurtResult& result) { return result.value.empty() ? 0 : result.value[0]; }
inline bool isDamage(int kind) { return kind == damage || kind == critical || kind == repeatedDamage; }

// `oneOfMany`: of hits that come within a moment, whose numbers stand beside each other. `done` comes when it has been
// read.
void show(CastLayer& layer, BattleCard& card, const HurtResult& result, bool oneOfMany, std::function<void()> done);

// What a card is told about a state: most of those it shows have an effect of their own.
int cardBuff(int buff);

// One result for each hit of a move, in place of the recorded ones: the damage in equal parts, and states in between.
std::vector<HurtResult> spread(const std::vector<HurtResult>& results, int hits, bool rageSkill);

}  // namespace hurt
