// What the screens that give things away share.
#pragma once
#include "views.h"

// Diamonds that were given are told to the statistics.
void reportReward(const AwardView& award, const char* reason);
