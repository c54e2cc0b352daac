// Offers to buy back a stage's entries for today. `bought`: how often the player has done so already.
#pragma once
#include "table.h"

void offerEntries(const Row& stage, int price, int bought);
