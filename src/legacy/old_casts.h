// Casts that no skill uses any more: a silent one, one that strikes and heals, a chain of healing beams, and a strike
// out of the shadow.
#pragma once
#include "skill/cast.h"

namespace legacy {

extern const CastFamily kNormal, kAttAndHeal, kShadow;

std::unique_ptr<SkillPlayer> skillNormal(Battlefield& field, CastArgs args);
std::unique_ptr<SkillPlayer> skillAttAndHeal(Battlefield& field, CastArgs args);
std::unique_ptr<SkillPlayer> skillHeal(Battlefield& field, CastArgs args);
std::unique_ptr<SkillPlayer> skillShadow(Battlefield& field, CastArgs args);

// The cards that a beam goes through, by their place among the targets; the attacker, who comes first, isn't named.
std::vector<size_t> healChain(const CastArgs& args);
// The target that marks each of the three columns, if any does.
std::array<BattleCard*, 3> struckColumns(const CastArgs& args);

}  // namespace legacy
