// One of the two places of a page where something is made that takes time. The page asks again when it is due.
//   Workplace<ProduceQueryRequestMessage> place{*this, 1};      // outlets: busy1Nod with time1BTF, free1Nod
//   place.show(batch.cardid(), batch.resttime());
#pragma once
#include "countdown.h"
#include "screen.h"

template <class Asked> class Workplace {
 public:
  Workplace(Piece& page, int n)
      : busy_(page.ui.get<Node>(fmt::format("busy{}Nod", n))),
        free_(page.ui.get<Node>(fmt::format("free{}Nod", n))),
        left_(page.ui.get<Label>(fmt::format("time{}BTF", n))) {}
  void show(int taken, int seconds) {
    busy_.setVisible(taken && seconds > 0);
    free_.setVisible(!busy_.visible());
    left_.stop();
    if (taken) left_.start(seconds, {.text = hoursText, .ask = [] { client().send(Asked()); }});
  }

 private:
  Node &busy_, &free_;
  Countdown left_;
};

// `price` is asked again while the player thinks; 0: it is done.
inline void offerHurry(Piece& page, const std::function<int()>& price, std::function<void()> fn) {
  const auto question = [price] {
    return price() ? fmt::format("加速可以使时间减半，需要花费{}钻石，是否继续？", price()) : "";
  };
  page.buy(question, price(), std::move(fn));
}
