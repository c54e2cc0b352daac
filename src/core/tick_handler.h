// The game's tick loop on scaled time: its clock, functions that run on every frame, delayed calls.
// It is emptied without notice whenever a full page closes or a fight ends; what must outlast that is a timer.
#pragma once
#include "scheduler.h"
#include "service.h"

class TickHandler : public Service<TickHandler> {
 public:
  TickHandler();

  // Called with the frame time on every frame on which `condition` holds, until the connection ends.
  [[nodiscard]] Connection addFunc(std::function<void(double)> fn, std::function<bool()> condition = {});
  // Once, after `seconds`, never inside this call. `wanted` is asked on every frame: a no drops the call.
  void delayCall(double seconds, std::function<void()> fn, std::function<bool()> wanted = {});
  double getTime() const { return time_; }  // seconds; only grows
  void clear();

 private:
  struct Ticking {
    std::function<void(double)> fn;
    std::function<bool()> condition;
  };
  struct Delayed {
    double passed, time;
    std::function<void()> fn;
    std::function<bool()> wanted;
    bool gone = false;
  };
  // Slots of `ticking` are reused, lowest first, and never shift.
  struct Lists {
    std::vector<std::shared_ptr<Ticking>> ticking;
    std::vector<std::shared_ptr<Delayed>> delayed;
  };
  void tick(double step);
  void runTicking(const std::shared_ptr<Lists>& lists, double step);
  void runDelayed(const std::shared_ptr<Lists>& lists, double step);

  std::shared_ptr<Lists> lists_ = std::make_shared<Lists>();
  double time_ = 0;
  Connection frame_;
};
inline TickHandler& tickHandler() { return TickHandler::get(); }
