// What the screens that give things away share.
#pragma once
#include "game_ui.h"
#include "views.h"

// For answers that refill an open screen: it stays where it is, below the present that was just taken from it.
template <class Screen> Screen& shownOrNew() {
  auto* screen = gameUI().get<Screen>();
  return screen && screen->node().visible() ? *screen : gameUI().openOrGet<Screen>();
}

// As large as the holder has room for, with their names. Gives one node for each.
std::vector<std::shared_ptr<Node>> showPresents(Node& holder, const std::vector<AwardView>& presents);

// Diamonds that were given are told to the statistics.
void reportReward(const AwardView& award, const char* reason);
