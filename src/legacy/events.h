// Announcements by name, for objects whose events are many or come from data.
#pragma once
#include "log.h"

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

}  // namespace legacy
