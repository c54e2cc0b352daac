// Announcements. Listeners may remove themselves or others, add new ones, or destroy the sender
// while it announces; nobody is called after removal.
#pragma once
#include "log.h"

// A listener's place in a signal. It ends with this object, or by stop().
class Connection {
 public:
  Connection() = default;
  explicit Connection(std::function<void()> stop) : stop_(std::move(stop)) {}
  // For a signal that may be gone before its listener: `stop` isn't called then.
  Connection(std::weak_ptr<void> other, std::function<void()> stop)
      : other_(std::move(other)), stop_(std::move(stop)) {}
  Connection(Connection&& o) noexcept : other_(std::move(o.other_)), stop_(std::exchange(o.stop_, nullptr)) {}
  Connection& operator=(Connection&& o) noexcept {
    if (this != &o) {
      stop();
      other_ = std::move(o.other_);
      stop_ = std::exchange(o.stop_, nullptr);
    }
    return *this;
  }
  ~Connection() { stop(); }
  void stop() {
    if (auto s = std::exchange(stop_, nullptr); s && !gone()) s();
  }
  bool over() const { return !stop_ || gone(); }

 private:
  bool gone() const { return other_ && other_->expired(); }
  std::optional<std::weak_ptr<void>> other_;
  std::function<void()> stop_;
};

template <class... A> class Signal {
 public:
  using Fn = std::function<void(A...)>;

  [[nodiscard]] Connection connect(Fn fn) {
    auto entry = std::make_shared<Fn>(std::move(fn));
    list_->push_back(entry);
    return Connection([list = std::weak_ptr(list_), entry] {
      // The function itself stays until the last call through it has returned.
      if (auto l = list.lock()) std::erase(*l, entry);
    });
  }

  void operator()(A... args) const {
    auto list = list_;  // a listener may destroy this signal
    auto now = *list;   // those added meanwhile wait for the next time
    for (auto& fn : now)
      if (std::find(list->begin(), list->end(), fn) != list->end()) guarded("listener", *fn, args...);
  }

  size_t count() const { return list_->size(); }
  void clear() { list_->clear(); }
  ~Signal() { list_->clear(); }
  Signal() = default;
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;

 private:
  std::shared_ptr<std::vector<std::shared_ptr<Fn>>> list_ = std::make_shared<std::vector<std::shared_ptr<Fn>>>();
};
