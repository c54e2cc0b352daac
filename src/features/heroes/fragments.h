// A hero's fragments have his number, with another beginning.
#pragma once
#include "bag.h"

int heroOfFragment(int fragmentId);  // 10500023 -> 10000023
bool ownsHero(int cardId);           // in any of his shapes
int composeNeed(int cardId);         // fragments that make him

inline constexpr int kStagesFrom = 4, kHighestStage = 6;  // heroes have stages from this quality on, purple

// How many fragments the player holds of a hero, and, where his next stage takes some, how many it takes.
struct HeroFragments {
  int id = 0, count = 0, need = 0;
};
HeroFragments fragmentsOf(const OneCardItem& card);
