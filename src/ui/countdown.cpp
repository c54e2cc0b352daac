#include "countdown.h"

#include "director.h"

bool AskingAgain::may() {
  constexpr int kMost = 10, kUnanswered = 15;
  if (pause_ > 0 || asked_ == kMost) return false;
  pause_ = kUnanswered * ++asked_;
  return true;
}

void AskingAgain::answered() {
  constexpr int kEager = 3;
  const int64_t next = 1 << std::max(asked_ - kEager, 0);
  if (pause_ > next) pause_ = next;
}

void Countdown::start(int64_t seconds, CountdownOptions options) {
  options_ = std::move(options);
  if (seconds > 0) again_ = {};
  else again_.answered();
  left_ = std::max<int64_t>(seconds, 0);
  label_.setText(options_.text(shown_ = left_));
  frame_ = director().pollEachFrame([this] { tick(); });
}

// Shows the time that is left. At 0 it calls `over` or `ask`, which may start the countdown anew.
void Countdown::tick() {
  if (!label_.running()) return;  // its screen has closed, or its row has scrolled away
  if (left_ != shown_) label_.setText(options_.text(shown_ = left_));
  if (shown_ > 0) return;
  if (const auto over = std::exchange(options_.over, nullptr)) return over();
  if (!options_.ask) return stop();
  if (!again_.may()) return;
  const auto ask = options_.ask;
  ask();
}
