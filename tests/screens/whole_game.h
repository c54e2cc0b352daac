// The whole game in a window of any size, without a network, with the captain of the samples. The catalogue's layouts
// are found beside the game's own.
#pragma once
#include <SDL.h>

#include "audio.h"
#include "canvas.h"
#include "control.h"
#include "director.h"
#include "files.h"
#include "fixtures.h"
#include "game.h"
#include "http.h"
#include "local_storage.h"
#include "log.h"
#include "sight.h"
#include "player/NotificationPanel.h"
#include "samples.h"

class WholeGame {
  struct Device {
    std::filesystem::path own = freshFolder();
    Device() {
      struct Offline : Http {
        bool get(const std::string&, Fn, double) override { return true; }
        bool post(const std::string&, const Fields&, Fn, double) override { return true; }
      };
      std::filesystem::remove_all(own);  // another process of this number may have crashed
      std::filesystem::create_directories(own / "upd");
      constexpr auto whole = std::filesystem::copy_options::recursive;
      std::filesystem::copy(fixtures("screens/catalogue/layouts"), own / "upd/layouts", whole);
      files().init(buildFolder() / "content", own);
      setHttp(std::make_shared<Offline>());
      setAudio(std::make_shared<SilentAudio>());
      Layout::forgetFiles();
      logging::clearRecent();
    }
    ~Device() {
      setAudio(nullptr);
      setHttp(nullptr);
      std::filesystem::remove_all(own);
    }
  } device_;

 public:
  Director director;
  LocalStorage storage;
  Game game;

  explicit WholeGame(Size window) : director(window) {
    auto& behind = gameUI().container().add<Sprite>("back_coast.jpg");  // what popups dim
    behind.setZ(-1'000'000);                                            // also below the main screen
    behind.setPosition(320, display().PreferredUISize.height / 2);
    behind.setScale(display().PreferredUISize.height / 960);
    Sample::logIn();
  }
  // Scrolls by over whatever is open.
  void notice() {
    dataCenter().notifications().push_back(
        "[color=FFD75E]港口广播：[/color][color=FFFFFF]今夜风平浪静，正好出海。[/color]");
    showNotices();
  }
  void pass(double seconds) {
    for (int frame = 0; frame < int(seconds * 30); ++frame) director.step(1. / 30);
  }
  // Presses the button of this name or "caption", and waits for what comes of it.
  void press(const std::string& button, double seconds = 1.5) {
    auto* found = findShown(button);
    while (found && !dynamic_cast<Button*>(found)) found = found->parent();
    ASSERT_TRUE(found) << button;
    static_cast<Button*>(found)->tap();
    pass(seconds);
  }
  void draw() {
    director.step(1. / 30);
    director.draw(*canvas_);
  }
  static std::filesystem::path buildFolder() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  }

 private:
  std::shared_ptr<SDL_Surface> picture_{SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_RGB888),
                                        SDL_FreeSurface};
  std::unique_ptr<Canvas> canvas_ = Canvas::on(picture_.get());
};
