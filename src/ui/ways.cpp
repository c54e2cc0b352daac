#include "ways.h"

#include "data_center.h"
#include "game_ui.h"
#include "page.h"
#include "registry.h"

std::map<Key, Way>& ways() {
  static std::map<Key, Way> all;
  return all;
}

RegisterWay::RegisterWay(Key key, void (*go)(Key), int (*level)(std::string_view)) {
  enrol(ways(), key, Way{go, level});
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

void dimUntilOpen(Button& button, Key way) {
  constexpr int kSign = 1;  // the tag of a building's name
  constexpr Color kLocked{150, 150, 160};
  const int level = opensAt(way);
  if (!level) return;
  const bool open = dataCenter().level() >= level;
  if (auto* sign = button.childByTag(kSign)) sign->setColor(open ? Color{} : kLocked);
  else button.setGrey(!open);
}

void opens(Key panel) { gameUI().openOrGet(panel); }
void opensBigPage(Key page) { openPage(page, kType_Big); }
void opensSmallPage(Key page) { openPage(page, kType_Small); }
