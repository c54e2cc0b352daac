// How diamonds are paid for. A build takes money in one of three ways: through the device's store, through the channel's own
// SDK, or on a web page.
#pragma once
#include "clr.h"

enum class ChargeType { monthCard = 1, diamonds = 2 };

// Money is counted in hundredths of a yuan: what is shown is what is asked for.
int64_t priceOf(int diamonds);                     // as this channel sells them
int64_t worthOf(int diamonds);                     // as the payment service counts them
std::string yuanText(int64_t fen);                 // "6", "6.5"

class VipClr : public Clr {
 public:
  VipClr();
  void charge(int diamonds, ChargeType type);
  void setRechargeBusy(bool busy);                 // false: the store has reported what became of the order

  // Filled in by those who know the device and the channel.
  struct Order {
    std::string product, billno;                   // for the channel: what it is called
    ChargeType type;
    int64_t fen;
  };
  std::function<void(const Order&)> thirdCharge, purchaseProduct;

 private:
  void orderFromStore(int diamonds, ChargeType type);
  void placeOrder(Order order, const std::string& reply);
  void openPayPage(int diamonds, ChargeType type);
  void fail(const std::string& why);
  bool busy_ = false;
};
