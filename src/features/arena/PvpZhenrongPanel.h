// A captain's card: his place in the arena, his title and his line-up.
//   PvpZhenrongPanel::lookUp(playerUID);           // asks the server who he is
#pragma once
#include "game_ui.h"

namespace PvpZhenrongPanel {
void lookUp(const std::string& playerUID);
}
