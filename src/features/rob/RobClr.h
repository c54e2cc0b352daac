// Plunder: the server's answers lead to its page, also after a raid or a watched report.
#pragma once
#include "clr.h"
#include "model_fwd.h"
#include "rob_fwd.h"

class RobClr : public Clr {
 public:
  RobClr();
  // The boxes that were stolen since the last call, by their place on the pier, from 0.
  std::map<int, int> takeStolen() { return std::exchange(stolen_, {}); }
  // The last raid, if it was won and hasn't been taken yet.
  std::shared_ptr<RobFightResultMessage> takeWon() { return std::exchange(won_, nullptr); }

 private:
  void compare(const RobQueryResultMessage& now);
  std::vector<std::pair<std::string, int>> mended_;  // under repair: UID and box
  std::map<int, int> stolen_;
  std::shared_ptr<RobFightResultMessage> won_;
};
