#include "countdown.h"

#include "client.h"
#include "director.h"

namespace {
constexpr int kPause = 5;  // seconds until it asks again: the server's clock may be a little behind
}

void Countdown::start(int64_t seconds, CountdownOptions options) {
  options_ = std::move(options);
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
  if (pause_ > 0) {
    if (client().waiting()) pause_ = kPause;
    return;
  }
  pause_ = kPause;
  const auto ask = options_.ask;
  ask();
}
