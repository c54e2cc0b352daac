// The game's tick loop on scaled time: its clock, functions that run on every frame.
// It is emptied without notice whenever a full page closes or a fight ends; what must outlast that is a timer.
#pragma once
#include "scheduler.h"
#include "service.h"

class TickHandler : public Service<TickHandler> {
 public:
  TickHandler();

  // Called with the frame time on every frame on which `condition` holds, until the connection ends.
  [[nodiscard]] Connection addFunc(std::function<void(double)> fn, std::function<bool()> condition = {});
  double getTime() const { return time_; }  // seconds; only grows
  void clear();

 private:
  struct Ticking {
    std::function<void(double)> fn;
    std::function<bool()> condition;
  };
  using Slots = std::vector<std::shared_ptr<Ticking>>;  // reused, the lowest first; they never shift
  void tick(double step);

  std::shared_ptr<Slots> slots_ = std::make_shared<Slots>();
  double time_ = 0;
  Connection frame_;
};
inline TickHandler& tickHandler() { return TickHandler::get(); }
