// What is asked and answered on the events' pages.
#pragma once
#include "clr.h"
#include "events.h"
#include "huodong_fwd.h"

enum class Hunt { digOnce = 9, digFive = 10, fishOnce = 11, fishFive = 12 };  // as the server counts them
int priceOf(Hunt hunt);                                                       // in diamonds
inline int eventOf(Hunt hunt) { return hunt <= Hunt::digFive ? kEventDig : kEventFish; }
inline bool isFive(Hunt hunt) { return hunt == Hunt::digFive || hunt == Hunt::fishFive; }

class EventsClr : public Clr {
 public:
  EventsClr();
  const Fair& events() const { return events_; }
  void claim(int event, const std::string& key, int price = 0);
  void draw(Hunt hunt);  // unless the treasure is found already
  void drawHero();       // of the club, if there are enough diamonds

  struct Boxes {
    int opened = 0;
    int target = 0;  // after so many boxes there is a present
    bool presentWaits() const { return target && opened >= target; }
  };
  const Boxes& boxes(int type) const { return boxes_[type == 1]; }

  // Whether there is a timed recharge event that the player hasn't looked at today. Whoever shows it calls
  // chargeActivitySeen().
  bool firstChargeTips() const { return firstChargeTips_; }
  void chargeActivitySeen();

 private:
  void open(const RechargeAcitvityQueryResultMessage& told);
  template <class M> void count(const M& boxes);
  Fair events_;
  std::array<Boxes, 2> boxes_;
  bool firstChargeTips_ = false;
};
