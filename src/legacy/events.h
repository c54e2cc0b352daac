// Announcements by name, for objects whose events are many or come from data.
#pragma once
#include "scheduler.h"

namespace legacy {

struct Event {
  std::string name;
  std::any data;
};

class Events {
 public:
  using Fn = std::function<void(const Event&)>;
  int add(const std::string& name, Fn fn, const std::string& tag = "");  // a handle for remove()
  void remove(int handle);
  void remove(const std::string& name, const std::string& tag);
  void clear();
  void dispatch(const Event& event) const;
  void dispatch(const std::string& name) const { dispatch(Event{name, {}}); }
  size_t count() const { return list_->size(); }
  ~Events() { clear(); }
  Events() = default;
  Events(const Events&) = delete;
  Events& operator=(const Events&) = delete;

 private:
  struct Entry {
    int handle;
    std::string name, tag;
    Fn fn;
    bool gone = false;
  };
  void removeIf(const std::function<bool(const Entry&)>& which);
  std::shared_ptr<std::vector<std::shared_ptr<Entry>>> list_ = std::make_shared<std::vector<std::shared_ptr<Entry>>>();
  int next_ = 1;
};

// The app goes to the background and comes back: told to whoever fights.
namespace CommonEvent {
inline constexpr auto ON_ENTER_BACKGROUND = "ON_ENTER_BACKGROUND", ON_ENTER_FOREGROUND = "ON_ENTER_FORGROUND";
}
class BattleEventCenter : public Events, Owner {
 public:
  BattleEventCenter();
};

// Listeners in an order of their own: the lowest first. One that gives back false ends the announcement.
class TargetEvents {
 public:
  using Fn = std::function<bool(const Event&)>;
  void addTargetEventListener(const std::string& name, const void* target, Fn fn, int priority = 0);
  void dispatchTargetEvent(const Event& event) const;
  void removeTargetEventListener(const std::string& name, const void* target);  // its first one
  void removeAllTargetEventListenersForEvent(const std::string& name);
  void removeAllTargetEventListeners();
  ~TargetEvents() { removeAllTargetEventListeners(); }

 private:
  struct Entry {
    const void* target;
    Fn fn;
    int priority;
    bool gone = false;
  };
  std::map<std::string, std::vector<std::shared_ptr<Entry>>, std::less<>> lists_;
};

}  // namespace legacy
