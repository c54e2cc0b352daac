// A finger on a board of six places: the figure under it follows, and it is told from where to where it went.
//   PlaceTouch touch{[this](int place) -> Node& { return slotAt(place); },
//                    [this](int place) { return figureAt(place); }};
//   void touchBegan(Point p) override { touch.began(p); }
#pragma once
#include "node.h"

class PlaceTouch {
 public:
  struct Way {
    int from = 0, to = 0;  // 1 to 6; 0: none. The same: a tap, or it was dropped where it stood
  };
  using Slot = std::function<Node&(int place)>;
  using Figure = std::function<Node*(int place)>;  // nullptr: nothing there that moves
  PlaceTouch(Slot slot, Figure figure) : slot_(std::move(slot)), figure_(std::move(figure)) {}

  void began(Point p);
  void moved(Point p);
  Way ended(Point p);  // the figure is still where the finger left it

 private:
  int under(Point p) const;
  Slot slot_;
  Figure figure_;
  int from_ = 0;
  Point start_;
};
