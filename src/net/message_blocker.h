// Keeps the player from acting while the game waits for the server: every request waits for the answer with its
// sequence id, covered by the mask unless a fight is on. When none comes within 10 s of the newest request, all of them
// are given up.
#pragma once
#include "scheduler.h"

class MessageBlocker : public Owner {
 public:
  MessageBlocker();
  void onSendMsg(int sid);
  void onRecvMsg(int sid);  // a sequence id that nobody waits for (a push, a late answer) changes nothing
  void onTimeout();         // gives up every wait at once
  bool waiting() const { return std::ranges::any_of(waits_, &Wait::masked); }
  bool waitsFor(int sid) const { return std::ranges::count(waits_, sid, &Wait::sid) > 0; }
  void whenAnswered(std::function<void()> fn);  // for all that waits now; at once, if nothing does

 private:
  struct Wait {
    int sid;
    bool masked;
  };
  struct Waiter {
    int newest;  // the last request that it waits for
    std::function<void()> fn;
  };
  void tellWaiters();
  std::vector<Wait> waits_;  // in the order of their numbers
  std::vector<Waiter> waiters_;
  double newest_ = 0;
};
