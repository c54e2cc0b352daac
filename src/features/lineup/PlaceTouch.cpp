#include "PlaceTouch.h"

int PlaceTouch::under(Point p) const {
  for (int place = 1; place <= 6; ++place)
    if (slot_(place).screenBox().contains(p)) return place;
  return 0;
}

void PlaceTouch::began(Point p) {
  from_ = under(p);
  start_ = p;
  if (from_) slot_(from_).setZ(1);
}

void PlaceTouch::moved(Point p) {
  Node* figure = from_ ? figure_(from_) : nullptr;
  if (!figure) return;
  Node& slot = slot_(from_);
  const Point by = slot.toLocal(p) - slot.toLocal(start_);
  figure->setPosition(slot.width() / 2 + by.x, slot.height() / 2 + by.y);
}

PlaceTouch::Way PlaceTouch::ended(Point p) {
  const int from = std::exchange(from_, 0);
  if (from) slot_(from).setZ(0);
  return {from, under(p)};
}
