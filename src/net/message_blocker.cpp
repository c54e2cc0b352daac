#include "message_blocker.h"

#include <fmt/format.h>

#include "client.h"
#include "tick_handler.h"

namespace {
constexpr double kTimeout = 10, kCheckPeriod = 1.5;
}

MessageBlocker::MessageBlocker() {
  every(kCheckPeriod, [this] {
    if (!waits_.empty() && tickHandler().getTime() - newest_ > kTimeout) onTimeout();
  });
}

void MessageBlocker::onSendMsg(int sid) {
  const bool masked = !client().screens.isInBattle();  // a fight is never covered
  waits_.push_back({sid, masked});
  newest_ = tickHandler().getTime();
  if (masked) client().screens.showWaiting(true);
}

void MessageBlocker::onRecvMsg(int sid) {
  const bool masked = waiting();
  if (!std::erase_if(waits_, [sid](auto& wait) { return wait.sid == sid; })) return;
  if (masked && !waiting()) client().screens.showWaiting(false);
  tellWaiters();
}

void MessageBlocker::onTimeout() {
  std::vector<int> sids;
  std::ranges::transform(waits_, std::back_inserter(sids), &Wait::sid);
  printNet("MessageBlocker timeout msgs:{}", fmt::join(sids, ","));
  if (!client().screens.isInBattle()) client().screens.resumeFightButton();
  const bool masked = waiting();
  waits_.clear();
  if (masked) client().screens.showWaiting(false);
  tellWaiters();
}

void MessageBlocker::whenAnswered(std::function<void()> fn) {
  if (waits_.empty()) return fn();
  waiters_.push_back({waits_.back().sid, std::move(fn)});
}

void MessageBlocker::tellWaiters() {
  const int oldest = waits_.empty() ? INT_MAX : waits_.front().sid;
  const auto done = std::ranges::stable_partition(waiters_, [oldest](auto& waiter) { return waiter.newest >= oldest; });
  std::vector<Waiter> told(std::make_move_iterator(done.begin()), std::make_move_iterator(done.end()));
  waiters_.erase(done.begin(), done.end());
  for (auto& waiter : told) guarded("after an answer", waiter.fn);
}
