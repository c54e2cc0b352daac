// What the screens that give things away share.
#pragma once
#include "game_ui.h"
#include "views.h"

// As large as the holder has room for, with their names. Gives one node for each.
std::vector<std::shared_ptr<Node>> showPresents(Node& holder, const std::vector<AwardView>& presents);

// Diamonds that were given are told to the statistics.
void reportReward(const AwardView& award, const char* reason);
