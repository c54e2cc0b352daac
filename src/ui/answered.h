// The page that an answer of the server opens, or refills where it lies: below the present that was just taken from it.
// Null when the player has closed it since he asked, or is in a fight: a late answer doesn't bring it back, nor does one
// to an open page that has asked anew.
//   on<SevenDayQueryResultMessage>([](auto& days) {
//     if (auto* page = answered<SevenDayItem>()) page->show(days);
//   });
#pragma once
#include "game_ui.h"

inline Screen* answered(Key page) {
  auto* screen = gameUI().get(page);
  if (gameUI().hasLeft(page) || client().screens.isInBattle() || (!screen && client().refreshes())) return nullptr;
  return screen && screen->node().visible() ? screen : &gameUI().openOrGet(page);
}
template <class Page> Page* answered() { return dynamic_cast<Page*>(answered(Page::key)); }
