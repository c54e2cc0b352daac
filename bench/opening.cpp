// How long a player looks at a frozen picture when he opens a screen for the first time, and later.
#include <SDL.h>

#include "audio.h"
#include "canvas.h"
#include "director.h"
#include "files.h"
#include "game.h"
#include "local_storage.h"
#include "picture.h"
#include "samples.h"
#include "ui_keys.h"

namespace {

// Processor time: other programs may run beside.
struct Cost {
  double main, all;  // of the main thread, and of those that help it, too; in milliseconds
};

double clockOf(clockid_t id) {
  timespec now{};
  clock_gettime(id, &now);
  // Seconds and nanoseconds both become milliseconds: 2 s and 500000000 ns give 2500.
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Must be called on the main thread, because the first clock counts only the thread that reads it.
// The second counts all threads of the process, so work handed to helpers shows only there.
Cost cost(const std::function<void()>& what) {
  const Cost before{clockOf(CLOCK_THREAD_CPUTIME_ID), clockOf(CLOCK_PROCESS_CPUTIME_ID)};
  what();
  return {clockOf(CLOCK_THREAD_CPUTIME_ID) - before.main, clockOf(CLOCK_PROCESS_CPUTIME_ID) - before.all};
}

struct Opening {
  std::string screen;
  Cost first, again;
};

// Opens the screen twice over the main panel, in a game made for it alone.
Opening measure(Key key) {
  Director director({640, 960});
  LocalStorage storage;
  Game game;
  Sample::logIn();
  gameUI().add(kCCB_MainPanel);
  auto* surface = SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_RGB888);
  const auto canvas = Canvas::on(surface);
  const auto pass = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      director.step(1. / 60);
      director.draw(*canvas);
    }
  };
  const auto open = [&] {
    return cost([&] {
      Sample::open(key);
      // One frame belongs to the opening, because work put off until the screen is stepped or
      // drawn also freezes the picture.
      pass(1);
    });
  };
  // Lets the main panel settle, so that its own opening isn't charged to the screen.
  pass(30);
  const Cost first = open();
  pass(30);
  // Takes the screen away again, and the frame after it lets that finish. The second opening then
  // costs only what isn't kept from the first.
  gameUI().clear(true);
  pass(1);
  // The second opening happens here, within the braces, so everything above has to be done by now.
  Opening opening{std::string(key), first, open()};
  SDL_FreeSurface(surface);
  return opening;
}

}  // namespace

int main(int argc, char** argv) {
  returnLargeBlocks();
  const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  files().init(build / "content", std::filesystem::temp_directory_path() / "opening_bench");
  setAudio(std::make_shared<SilentAudio>());
  std::vector<Opening> all;
  // An argument picks the screens whose key contains it; without one, all are measured.
  for (auto& [key, make] : screenClasses())
    if (argc < 2 || std::string_view(key).find(argv[1]) != std::string_view::npos) all.push_back(measure(key));
  // The longest freeze comes first, judged by the main thread at the first opening.
  std::ranges::sort(all, std::greater{}, [](auto& opening) { return opening.first.main; });
  for (auto& [screen, first, again] : all)
    fmt::print("{:32} {:4.0f} ms, with its helpers {:4.0f}, later {:3.0f}\n", screen, first.main, first.all,
               again.main);
}
