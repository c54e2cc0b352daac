#include "ways.h"

#include "game_ui.h"
#include "page.h"

std::map<Key, Way>& ways() {
  static std::map<Key, Way> all;
  return all;
}

void goTo(Key way) {
  const auto at = ways().find(way);
  if (at == ways().end()) return opens(way);
  const auto& [go, level] = at->second;
  if (!level || levelOpens(level(way))) go(way);
}

int opensAt(Key way) {
  const auto at = ways().find(way);
  return at == ways().end() || !at->second.level ? 0 : at->second.level(way);
}

void opens(Key panel) { gameUI().openOrGet(panel); }
void opensBigPage(Key page) { openPage(page, kType_Big); }
void opensSmallPage(Key page) { openPage(page, kType_Small); }
