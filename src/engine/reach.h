// Where a control can be touched. A button is as large as it looks: its words, and the signs they stand on, are part of
// it, wherever they hang.
#pragma once
#include "geometry.h"

class Node;

bool covers(const Node& node, Point screen);  // its own box
bool reaches(const Node& control, Point screen);
float lengthOf(Point way);  // a finger's, across or up, in design units
