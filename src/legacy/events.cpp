#include "events.h"

namespace legacy {

int Events::add(const std::string& name, Fn fn, const std::string& tag) {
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

}  // namespace legacy
