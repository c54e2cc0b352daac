// What the screens that give things away share.
#pragma once
#include "game_ui.h"
#include "views.h"

// Opens a popup with what the player has just been given; heroes among it arrive with all pomp, one after the other.
//   showGiven(awardViews(result.awards()));
// Whoever asks for a reward that may hold a hero calls rememberHeroes() first (arrival.h).
void showGiven(const std::vector<AwardView>& awards);

// Shows the presents with their names, as large as the holder has room for. Returns one node for each.
std::vector<std::shared_ptr<Node>> showPresents(Node& holder, const std::vector<AwardView>& presents);

// Tells the statistics if the award is diamonds.
void reportReward(const AwardView& award, const char* reason);
