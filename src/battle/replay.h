// A fight from a file, played without a server: ./play --replay FILE
#pragma once
#include "pch.h"

class Replay {
 public:
  // `trace`: a file that gets a line for each event; "" for none.
  Replay(const std::string& fight, const std::string& trace);  // throws what is wrong with the file
  bool over() const;                                           // it has been left
  void runToEnd();                                             // without a window, as fast as can be

 private:
  std::shared_ptr<std::ostream> trace_;
};
