// The plate of a <card> takes the colour of what lies on it:
//   showCard(ui.get<Sprite>("cardSpr"), row.num("colorID"));
#pragma once
#include "layout.h"

inline void showCard(Sprite& plate, int quality) {
  plate.setFrame(fmt::format("quality{}.png", std::clamp(quality, 1, 7)));
}
