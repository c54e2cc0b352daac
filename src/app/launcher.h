// The first screen of every run: shows the logos, asks the update service whether the content is current, updates it if
// not, and leads into the game.
#pragma once
#include <future>

#include "intro_film.h"
#include "update.h"

class Launcher : Owner {
 public:
  // `enter` is called once, inside a frame.
  explicit Launcher(std::function<void(const Launched&)> enter);

 private:
  void showScene();
  void showLogos();
  void start();
  void checkVersion();
  void onVersion(const std::string& text);
  void update(double bigVersion, std::set<std::string> damaged);
  void showProgress(int64_t received, int64_t total);
  void enterAsItIs();  // with the version that is here

  std::function<void(const Launched&)> enter_;
  std::optional<IntroFilm> film_;
  std::optional<Layout> ui_;
  std::optional<Update> update_;
  std::future<std::set<std::string>> damaged_;  // looked for while the logos show
  std::string version_ = "0.0.0";
  int failures_ = 0;
};
