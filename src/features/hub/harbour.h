// The harbour itself: three layers that move against each other while the player drags them, and clouds above the sea.
#pragma once
#include "screen.h"

class Harbour : public Owner {
 public:
  explicit Harbour(Layout& layout);
  void setTouchEnabled(bool on) { touchLyr.setTouchEnabled(on); }
  void moveHome();
  bool isBeside(const Node& building) const;  // outside of what the player sees first
  void glanceAt(const Node& building);        // slides there and back, unless he takes it into his own hand
  std::function<void()> touched;              // each touch on it, also on a building
  bool longTouch = false;                     // was the last one

 private:
  bool begin(Point at);
  void drag(Point at);
  void end();
  void moveTo(float x);
  void sendCloud(const char* frame, float y);

  Node& touchLyr;
  Node& centerNod;  // the front with the buildings
  Node& mountainNod;
  Node& bgcloudNod;
  Node& cloudNod;
  float width, home;
  float last_ = 0;  // where the finger was
  Point start_;
  double began_ = 0;
  bool touching_ = false;
  Connection glance_;
};
