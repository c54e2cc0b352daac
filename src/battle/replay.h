// A fight from a file, played without a server: ./play --replay FILE
#pragma once
#include "pch.h"

// Writes down what happens in fights from now on, a line for each event, until the game begins anew. False: it can't.
bool traceFights(const std::string& file);

class Replay {
 public:
  explicit Replay(const std::string& fight);  // throws what is wrong with the file
  bool over() const;                          // it has been left
  void runToEnd();                            // without a window, as fast as can be
};
