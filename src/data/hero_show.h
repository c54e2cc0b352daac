// Which heroes the player has already looked at, kept on the device for each account and server.
#pragma once
#include "bag.h"

// The cards that are new to the player, in the list's order; also announced. The first call on a device counts all of
// them as seen.
Records<OneCardItem> checkHeroShow(const Records<OneCardItem>& cards);
void updateHeroShow(int cardID, int raceID);  // seen
