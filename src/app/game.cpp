#include "game.h"

#include "message_blocker.h"
#include "director.h"

namespace {
// Plates, buttons, icons: every screen draws with them.
constexpr const char* kSharedSheets[] = {"common", "common2", "common3", "common4", "smallLoading"};
}  // namespace

Game::Game() {
  for (auto* name : kSharedSheets) sheetRegistry().addPlistToCache(fmt::format("newCcbResources/{}.plist", name), false, SheetRegistry::keep);
  auto scene = std::make_shared<Scene>();
  scene->name = "game";
  director().replaceScene(scene);
  gameUI_.initWithContainer(*scene);
}

Game::~Game() { gameUI_.clear(true); }
