#include "countdown.h"

#include "director.h"

void Countdown::start(int64_t seconds, CountdownOptions options) {
  options_ = std::move(options);
  if (pause_ > 1) pause_ = 1;  // the answer has come; the server's clock may be a little behind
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
  if (pause_ > 0) return;
  pause_ = kUnanswered;
  const auto ask = options_.ask;
  ask();
}
