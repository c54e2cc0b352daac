#pragma once
#include "PeopleInfoPanel.h"

// A hero as the table has him, for those who don't own him.
std::shared_ptr<OneCardItem> stubCard(int cardId, int color = 0, int stage = 0);
// Shows a hero: the player's own one if he has him, else as the table has him.
void showHero(int cardId, int color = 0, int stage = 0, bool hideTalent = false);
