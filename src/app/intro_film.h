// One edition's story, told in pictures before all else. A tap goes on to the next one.
#pragma once
#include "layout.h"

class IntroFilm : Owner {
 public:
  explicit IntroFilm(std::function<void()> over);

 private:
  void next();
  Layout ui_{"IntroFilm"};
  std::vector<Node*> scenes_ = ui_.outlets<Node>("scene", 1, 9, "Nod");  // each lies on those before
  size_t shown_ = 0;
  Timer patience_;
  std::function<void()> over_;
};
