// Finds what the player sees, by the names of the layouts: "listNod[2].1.actMBn" is a button in the first cell of the
// third row.
#pragma once
#include "node.h"

// The last match in drawing order, which lies on top.
Node* topmost(Node& node, const std::function<bool(Node&)>& matches);
Node* findShown(Node& from, const std::string& path);
