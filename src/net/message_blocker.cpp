#include "message_blocker.h"

#include <fmt/format.h>

#include "client.h"
#include "tick_handler.h"

namespace {
constexpr double kTimeout = 10, kCheckPeriod = 1.5;
}

MessageBlocker::MessageBlocker() {
  every(kCheckPeriod, [this] {
    if (!waiting_.empty() && tickHandler().getTime() - newest_ > kTimeout) onTimeout();
  });
}

void MessageBlocker::onSendMsg(int sid) {
  if (client().screens.isInBattle()) return;   // a fight is never covered by the mask
  waiting_.push_back(sid);
  newest_ = tickHandler().getTime();
  client().screens.showWaiting(true);
}

void MessageBlocker::onRecvMsg(int sid) {
  if (std::erase(waiting_, sid) && waiting_.empty()) client().screens.showWaiting(false);
}

void MessageBlocker::onTimeout() {
  printNet("MessageBlocker timeout msgs:{}", fmt::join(waiting_, ","));
  if (!client().screens.isInBattle()) client().screens.resumeFightButton();
  if (!std::exchange(waiting_, {}).empty()) client().screens.showWaiting(false);
}
