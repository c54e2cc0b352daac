#include "x_time.h"
#include "account.pb.h"
#include "clock.h"

XTime::XTime() : Listening(Client::Turn::room) {
  on<PingResultMessage>([this] {
    timer_ = every(
        1, [this] { beat(); }, Pace::player);  // also while a fight is paused
  });
}

void XTime::beat() {
  const auto now = wallClock().now();
  if (pingTime_ && now >= *pingTime_ && now < *pingTime_ + interval_) return;  // a clock set back doesn't stop it
  pingTime_ = now;
  timer_.stop();
  reqPing();
}

void XTime::updatePingInterval(int seconds) {
  printNet("updatePingInterval:{}", seconds);
  interval_ = seconds;
  reqPing();
}

void XTime::cleanPingHandler() { timer_.stop(); }

void XTime::reqPing() {
  PingMessage ping;
  ping.set_pingvalue(300);
  client().send(ping);
}
