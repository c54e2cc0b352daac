// What developers have switched on, in a corner of the screen: the frame rate, the memory used, the requests waited for.
#pragma once
#include "label.h"

std::shared_ptr<Node> developerLabel();  // nullptr when all is off
