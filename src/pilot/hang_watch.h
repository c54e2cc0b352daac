// Ends the program when the game stands still, and says in which functions: an endless loop says nothing by itself.
#pragma once
#include <thread>

#include "signal.h"

class HangWatch {
 public:
  // `doing`: what the game is at, for the message.
  explicit HangWatch(std::function<std::string()> doing, int patience = 60);  // seconds; no machine is so busy

 private:
  std::atomic<int> frames_ = 0;
  Connection eachFrame_;
  std::jthread thread_;  // ends first
};
