// The moment before a great skill: the field darkens, its caster comes forward, and the skill's name appears.
#pragma once
#include "cast_layer.h"

void playIntro(CastLayer& layer, BattleCard& card, const std::string& skillName, std::function<void()> done);
