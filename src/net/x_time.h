// The heartbeat. One ping at a time: each answer starts the wait for the next one. Without an answer it rests: the client
// looks after a link that has fallen silent.
#pragma once
#include "client.h"

class XTime : public Service<XTime>, public Listening {
 public:
  static constexpr int DEFAULT_PING_INTERVAL = 30;
  XTime();
  void updatePingInterval(int seconds);  // and sends a ping at once: after the login and after each fight
  void cleanPingHandler();               // before a planned disconnect
  void reqPing();

 private:
  void beat();
  int interval_ = DEFAULT_PING_INTERVAL;
  std::optional<int64_t> pingTime_;  // the wall clock at the last ping that the timer sent
  Timer timer_;
};
inline XTime& xTime() { return XTime::get(); }
