// The parts of the fair that are no lists: a place to dig or to fish, and boxes to open.
#pragma once
#include "events.h"
#include "screen.h"

class HuntPanel {
 public:
  explicit HuntPanel(Piece& page);
  void show(const FairEvent& event);

 private:
  Piece& page_;
  int id_ = 0;
};

class BoxPanel {
 public:
  explicit BoxPanel(Piece& page);
  void show(const FairEvent& event);

 private:
  void takePresent();
  Piece& page_;
  int type_ = 0, opened_ = 0, target_ = 0;
};
