// What a fight costs, from a file: without drawing, and each drawn frame at triple speed on the processor.
//   fight_bench tests/battle/records/long.json
#include <SDL.h>

#include <fstream>

#include "battle_handler.h"
#include "canvas.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "director.h"
#include "fight_keys.h"
#include "files.h"
#include "game_ui.h"
#include "local_storage.h"
#include "picture.h"
#include "replay.h"
#include "sheet_registry.h"
#include "sound_handler.h"
#include "tick_handler.h"

namespace {

using SteadyClock = std::chrono::steady_clock;
double since(SteadyClock::time_point start) {
  return std::chrono::duration<double, std::milli>(SteadyClock::now() - start).count();
}

// The game without what only other screens need.
struct Services {
  // Members are made in this order and destroyed in the reverse one, so the director is there
  // before all the others and outlasts them.
  Director director{Size{640, 960}};
  LocalStorage storage;
  TickHandler ticks;
  SoundHandler sound;
  SheetRegistry sheets;
  Config config;
  DataCenter model;
  Client client;
  GameUI ui;
  BattleHandler battle;

  Services() {
    for (auto* sheet : {"common", "common2", "common3", "common4", "smallLoading"})
      sheets.addPlistToCache(fmt::format("newCcbResources/{}.plist", sheet), false, SheetRegistry::keep);
    // The director shares the scene, which keeps it alive for the interface after this constructor
    // returns.
    auto scene = std::make_shared<Scene>();
    director.replaceScene(scene);
    ui.initWithContainer(*scene);
  }
};

// Plays the fight once with services of its own, so no state of theirs is carried over from the
// run before. Play advances by a thirtieth of a second a step, however long the step took.
void play(const std::string& fight, bool draws) {
  Services services;
  auto& director = services.director;
  auto* surface = SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_RGB888);
  const auto canvas = Canvas::on(surface);
  // Taken after the services are set up but before the fight is read, so reading it counts.
  const auto start = SteadyClock::now();
  Replay replay(fight);
  std::vector<double> frames;
  int loading = 0;
  while (!replay.over() && !battleHandler().isOver()) {
    const auto frame = SteadyClock::now();
    director.step(1.0 / 30);
    // Until the toolbar is there the fight is still loading. Those frames are counted apart and
    // left out of the drawn times.
    const bool begun = gameUI().get(kCCB_FightToolbar);
    if (!begun) ++loading;
    else if (auto* fight = battleHandler().playing(); fight && draws) fight->setGameSpeed(3);
    if (!draws) continue;
    director.draw(*canvas);
    if (begun) frames.push_back(since(frame));
  }
  if (!draws) {
    fmt::print("without drawing: {:.0f} ms for {:.0f} s of play\n", since(start), director.time());
  } else {
    double sum = 0;
    for (double frame : frames) sum += frame;
    std::ranges::sort(frames);
    // Sorting puts the slow frames last: of 500, the one at 495 is printed, with four slower. The
    // loading time is play time, so 45 frames make 1.5 s.
    fmt::print(
        "drawn: {:.1f} ms a frame on average, {:.1f} at most in 99 of 100, {:.0f} the longest; {:.1f} s until it "
        "began\n",
        sum / double(frames.size()), frames[frames.size() * 99 / 100], frames.back(), loading / 30.);
  }
  SDL_FreeSurface(surface);
}

}  // namespace

int main(int argc, char** argv) {
  returnLargeBlocks();
  if (argc < 2) {
    fmt::print("fight_bench FIGHT.json\n");
    return 2;
  }
  const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  files().init(build / "content", std::filesystem::temp_directory_path() / "fight_bench");
  std::ifstream in(argv[1]);
  const std::string fight{std::istreambuf_iterator<char>(in), {}};
  // The first run also pays for whatever the process sets up only once, so the second shows the
  // cost of a fight more clearly.
  for (bool draws : {false, false, true}) play(fight, draws);
}
