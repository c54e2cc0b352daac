/*
 * Calls listeners by name when an event of that name is dispatched. Each entry is shared and has a
 * gone flag: removal sets the flag as well as taking the entry out, so a dispatch that runs over
 * its own copy skips listeners removed midway. Events calls its listeners in the order they were
 * added, TargetEvents by rising priority until one returns false. Both release the removed
 * functions only after the container has been changed.
 */
#include "events.h"

#include "platform.h"

namespace legacy {

int Events::add(const std::string& name, Fn fn, const std::string& tag) {
  // Handles count up from 1 and are not reused after a removal, so an old handle can't take off a
  // later listener.
  list_->push_back(std::make_shared<Entry>(Entry{next_, name, tag, std::move(fn)}));
  return next_++;
}

void Events::removeIf(const std::function<bool(const Entry&)>& which) {
  std::vector<std::shared_ptr<Entry>> removed;  // what their functions hold goes last: it may call back here
  std::erase_if(*list_, [&](auto& entry) {
    if (!which(*entry)) return false;
    entry->gone = true;
    removed.push_back(entry);
    return true;
  });
}

void Events::remove(int handle) {
  removeIf([=](auto& entry) { return entry.handle == handle; });
}

void Events::remove(const std::string& name, const std::string& tag) {
  removeIf([&](auto& entry) { return entry.name == name && entry.tag == tag; });
}

void Events::clear() {
  removeIf([](auto&) { return true; });
}

void Events::dispatch(const Event& event) const {
  auto now = *list_;  // those added meanwhile wait for the next time; a listener may destroy this object
  for (auto& entry : now)
    if (!entry->gone && entry->name == event.name) guarded(event.name, entry->fn, event);
}

BattleEventCenter::BattleEventCenter() {
  keep(platform().enterBackground.connect([this] { dispatch(CommonEvent::ON_ENTER_BACKGROUND); }));
  keep(platform().enterForeground.connect([this] { dispatch(CommonEvent::ON_ENTER_FOREGROUND); }));
}

void TargetEvents::addTargetEventListener(const std::string& name, const void* target, Fn fn, int priority) {
  auto& list = lists_[name];
  // Goes behind those of equal priority, so they keep the order they were added in: with 0, 0, 5
  // in the list, a new 0 lands at index 2.
  const auto after = std::ranges::upper_bound(list, priority, {}, [](auto& entry) { return entry->priority; });
  list.insert(after, std::make_shared<Entry>(Entry{target, std::move(fn), priority}));
}

void TargetEvents::dispatchTargetEvent(const Event& event) const {
  const auto list = lists_.find(event.name);
  if (list == lists_.end()) return;
  for (auto& entry : std::vector(list->second)) {  // a listener may destroy this object
    bool goesOn = true;
    if (!entry->gone) guarded(event.name, [&] { goesOn = entry->fn(event); });
    if (!goesOn) return;
  }
}

void TargetEvents::removeTargetEventListener(const std::string& name, const void* target) {
  auto& list = lists_[name];
  const auto first = std::ranges::find(list, target, [](auto& entry) { return entry->target; });
  if (first == list.end()) return;
  const auto entry = *first;  // what its function holds goes last: it may call back here
  entry->gone = true;
  list.erase(first);
}

void TargetEvents::removeAllTargetEventListenersForEvent(const std::string& name) {
  const auto removed = lists_.extract(name);
  if (!removed) return;
  for (auto& entry : removed.mapped()) entry->gone = true;
}

// Starts from begin() afresh each round, because a released function may call back and change the
// map. The name is copied, as the key goes away with its node during the call.
void TargetEvents::removeAllTargetEventListeners() {
  while (!lists_.empty()) removeAllTargetEventListenersForEvent(std::string(lists_.begin()->first));
}

}  // namespace legacy
