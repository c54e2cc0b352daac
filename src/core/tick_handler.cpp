#include "tick_handler.h"

namespace {

bool holds(const std::function<bool()>& test) {
  if (!test) return true;
  bool result = false;
  guarded("tick condition", [&] { result = test(); });
  return result;
}

}  // namespace

TickHandler::TickHandler() {
  frame_ = scheduler().eachFrame([this](double step) { tick(step); });
}

Connection TickHandler::addFunc(std::function<void(double)> fn, std::function<bool()> condition) {
  auto& slots = *slots_;
  auto entry = std::make_shared<Ticking>(std::move(fn), std::move(condition));
  if (auto hole = std::find(slots.begin(), slots.end(), nullptr); hole != slots.end()) *hole = entry;
  else slots.push_back(entry);
  return Connection([slots = std::weak_ptr(slots_), entry] {
    if (auto s = slots.lock()) std::replace(s->begin(), s->end(), entry, {});
  });
}

void TickHandler::clear() { slots_ = std::make_shared<Slots>(); }

// Calls the functions that were there when the frame began. If one of them calls clear(), the others aren't called.
void TickHandler::tick(double step) {
  time_ += step;
  const auto now = slots_;
  auto& slots = *now;
  while (!slots.empty() && !slots.back()) slots.pop_back();
  for (size_t i = 0, last = slots.size(); i < last && now == slots_; ++i) {
    const auto entry = slots[i];
    if (entry && holds(entry->condition) && slots[i] == entry && now == slots_)
      guarded("tick function", entry->fn, step);
  }
}
