#include "intro_film.h"

#include "director.h"

constexpr double kReading = 4.5;  // seconds for a line

IntroFilm::IntroFilm(std::function<void()> over) : over_(std::move(over)) {
  auto scene = std::make_shared<Scene>();
  scene->name = "film";
  Node& container = scene->add<Node>();
  container.setScale(display().UIScale);
  container.addChild(ui_.root());
  ui_.root()->onTouch({.began = [this](Point) {
    next();
    return true;
  }});
  director().replaceScene(scene);
  ui_.run("nextTL");
  next();
}

void IntroFilm::next() {
  if (shown_ == scenes_.size()) {
    patience_.stop();
    return std::exchange(over_, [] {})();
  }
  scenes_[shown_++]->setVisible(true);
  ui_.run(fmt::format("scene{}TL", shown_));
  patience_ = after(kReading, [this] { next(); });
}
