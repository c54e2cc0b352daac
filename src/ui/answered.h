// Finds the page that an answer of the server is for, and opens it if need be. Returns null when a late answer must not
// bring the page back: the player has closed it since he asked, or he is in a fight.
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
