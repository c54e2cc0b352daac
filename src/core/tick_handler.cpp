#include "tick_handler.h"

namespace {

constexpr double kRounding = 1e-9;  // thirty thirtieths of a second fall a hair short of one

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
  auto& slots = lists_->ticking;
  auto entry = std::make_shared<Ticking>(std::move(fn), std::move(condition));
  if (auto hole = std::find(slots.begin(), slots.end(), nullptr); hole != slots.end()) *hole = entry;
  else slots.push_back(entry);
  return Connection([lists = std::weak_ptr(lists_), entry] {
    if (auto l = lists.lock()) std::replace(l->ticking.begin(), l->ticking.end(), entry, {});
  });
}

void TickHandler::delayCall(double seconds, std::function<void()> fn, std::function<bool()> wanted) {
  lists_->delayed.push_back(std::make_shared<Delayed>(0.0, seconds, std::move(fn), std::move(wanted)));
}

void TickHandler::clear() { lists_ = std::make_shared<Lists>(); }

// A pass works on the lists that it began with, and ends as soon as `clear` has dropped them.
void TickHandler::tick(double step) {
  time_ += step;
  const auto lists = lists_;
  runTicking(lists, step);
  if (lists == lists_) runDelayed(lists, step);
}

void TickHandler::runTicking(const std::shared_ptr<Lists>& lists, double step) {
  auto& slots = lists->ticking;
  while (!slots.empty() && !slots.back()) slots.pop_back();
  for (size_t i = 0, last = slots.size(); i < last && lists == lists_; ++i) {
    const auto entry = slots[i];
    if (entry && holds(entry->condition) && slots[i] == entry && lists == lists_)
      guarded("tick function", entry->fn, step);
  }
}

void TickHandler::runDelayed(const std::shared_ptr<Lists>& lists, double step) {
  auto& calls = lists->delayed;
  for (size_t i = 0, last = calls.size(); i < last; ++i) {
    const auto call = calls[i];
    call->gone = !holds(call->wanted);
    if (lists != lists_) return;
    if (call->gone || (call->passed += step) < call->time - kRounding) continue;
    call->gone = true;
    guarded("delayed call", call->fn);
    if (lists != lists_) return;
  }
  std::erase_if(calls, [](auto& call) { return call->gone; });
}
