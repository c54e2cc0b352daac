// How diamonds are paid for. A build takes money in one of three ways: through the device's store, through the
// channel's own SDK, or on a web page.
#pragma once
#include "clr.h"
#include "order.h"

// Money is counted in hundredths of a yuan: what is shown is what is asked for.
int64_t priceOf(int diamonds);  // as this channel sells them
int64_t worthOf(int diamonds);  // as the payment service counts them

class VipClr : public Clr {
 public:
  VipClr();
  void charge(int diamonds, ChargeType type);
  void setRechargeBusy(bool busy);  // false: the store has reported what became of the order

 private:
  void orderFromStore(int diamonds, ChargeType type);
  void placeOrder(Order order, const std::string& reply);
  void openPayPage(int diamonds, ChargeType type);
  void fail(const std::string& why);
  bool busy_ = false;
  Owner order_;  // ends with its player
};
