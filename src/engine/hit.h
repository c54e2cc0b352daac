// Where a node is touched.
#pragma once

class Node;
struct Point;

bool covers(const Node& node, Point screen);  // within its size
// Within its size; a node without one is hit on its children, and a button on the name that hangs on it, too.
bool isHit(const Node& node, Point screen);
