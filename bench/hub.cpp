// What the main screen costs a frame on the processor: standing still, with its clouds, birds and clocks, and dragged.
#include <SDL.h>

#include "account.pb.h"
#include "canvas.h"
#include "data_center.h"
#include "director.h"
#include "files.h"
#include "game.h"
#include "local_storage.h"
#include "picture.h"
#include "ui_keys.h"

namespace {

using SteadyClock = std::chrono::steady_clock;

RoleBaseInfo captain() {
  RoleBaseInfo role;
  role.set_level(60);
  role.set_vip(9);
  role.set_playername("海风船长");
  role.set_headcardid(10000005);
  role.set_diamond(12480);
  role.set_coin(936000000);
  return role;
}

// Times 600 frames, ten seconds of play, each with one step and one drawing. The touch made by
// move comes before the clock starts and isn't counted, but what the screen does about it in the
// step is.
void measure(const char* what, Director& director, Canvas& canvas, const std::function<void(int frame)>& move) {
  std::vector<double> frames;
  for (int i = 0; i < 600; ++i) {
    move(i);
    const auto start = SteadyClock::now();
    director.step(1.0 / 60);
    director.draw(canvas);
    frames.push_back(std::chrono::duration<double, std::milli>(SteadyClock::now() - start).count());
  }
  std::ranges::sort(frames);
  // The first number is the median, not the average, so a few slow frames don't shift it. The
  // second is at 594 of 600, with five slower.
  fmt::print("{}: {:.2f} ms a frame, {:.2f} at most in 99 of 100\n", what, frames[frames.size() / 2],
             frames[frames.size() * 99 / 100]);
}

}  // namespace

int main() {
  returnLargeBlocks();
  const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  files().init(build / "content", std::filesystem::temp_directory_path() / "hub_bench");
  Director director({640, 960});
  LocalStorage storage;
  Game game;
  // Set before the panel is made, so that it has a player to show when it opens.
  dataCenter().setRoleBaseInfo(captain());
  // Covers only the making of the panel; its first step and drawing come later and aren't in this
  // number.
  const auto start = SteadyClock::now();
  gameUI().add(kCCB_MainPanel);
  fmt::print("opened in {:.1f} ms\n", std::chrono::duration<double, std::milli>(SteadyClock::now() - start).count());
  auto* surface = SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_RGB888);
  const auto canvas = Canvas::on(surface);
  for (int i = 0; i < 30 * 60; ++i) director.step(1.0 / 60);  // by then both clouds have come
  // Drawn once untimed, so that what the first drawing has to prepare doesn't fall on the first
  // measurement.
  director.draw(*canvas);
  measure("standing", director, *canvas, [](int) {});
  // The touch has to begin before it can move, and it stays down through the whole measurement.
  director.touches.began({300, 420});
  measure("dragged", director, *canvas, [&](int i) {
    // Swings between 0 and 600 across the screen, there and back in about 126 frames, or two
    // seconds.
    director.touches.moved({300 + 300 * std::sin(float(i) / 20), 420});
  });
  director.touches.ended({300, 420});
  SDL_FreeSurface(surface);
}
