// Keeps the player from acting while the game waits for the server: every request waits for the answer with its
// sequence id. When none comes within 10 s of the newest request, all of them are given up.
#pragma once
#include "scheduler.h"

class MessageBlocker : public Owner {
 public:
  MessageBlocker();
  void onSendMsg(int sid);
  void onRecvMsg(int sid);   // a sequence id that nobody waits for (a push, a late answer) changes nothing
  void onTimeout();          // gives up every wait at once
  size_t waiting() const { return waiting_.size(); }

 private:
  std::vector<int> waiting_;
  double newest_ = 0;
};
