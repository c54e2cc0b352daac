#include "scheduler.h"

namespace {
constexpr double kTiny = 1e-6;  // sums of frame times must not miss their second
}

Timer Scheduler::start(double seconds, bool repeats, Fn fn, const std::shared_ptr<void>& owner) {
  auto running = std::make_shared<bool>(true);
  entries_.push_back(std::make_shared<Entry>(
      Entry{seconds, 0, repeats, std::move(fn), running, owner, owner != nullptr, frameNumber_}));
  return Timer(running);
}

void Scheduler::stepTimers(double dt) {
  std::vector<std::shared_ptr<Entry>> over, due;  // `over` goes last: what it holds may start or stop timers
  std::erase_if(entries_, [&](auto& entry) {
    if (entry->live()) return false;
    over.push_back(entry);
    return true;
  });
  for (auto& entry : entries_) {
    if (entry->born == frameNumber_) continue;
    entry->passed += dt;
    if (entry->passed + kTiny >= entry->interval) due.push_back(entry);
  }
  // At a high time scale many come due in one frame: the earliest first.
  std::ranges::stable_sort(due, std::greater(), [](auto& entry) { return entry->passed - entry->interval; });
  for (auto& entry : due) {
    if (!entry->live()) continue;  // stopped by one before it
    double interval = std::max(entry->interval, 0.);
    entry->passed = std::min(entry->passed - interval, interval);
    if (!entry->repeats) *entry->running = false;
    guarded("timer", entry->fn);
  }
}

size_t Scheduler::count() const {
  return size_t(std::ranges::count_if(entries_, [](auto& entry) { return entry->live(); }));
}

void Scheduler::clear() {
  for (auto& entry : entries_) *entry->running = false;
  auto old = std::exchange(entries_, {});
}

Timer Owner::every(double interval, std::function<void()> fn, Pace pace) {
  return scheduler(pace).start(interval, true, std::move(fn), now().alive_);
}

Timer Owner::after(double seconds, std::function<void()> fn, Pace pace) {
  return scheduler(pace).start(seconds, false, std::move(fn), now().alive_);
}
