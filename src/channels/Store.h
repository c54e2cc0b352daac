// Purchases in the device's store: each is reported to the payment service with its receipt, and finished only once
// that has taken it.
#pragma once
#include "clr.h"
#include "order.h"
#include "purchases.h"

class Store : public Clr {
 public:
  Store();
  static bool sells();             // this build takes its money here
  static std::string prefix();     // of the products' names
  static std::string monthCard();  // the end of the card's product name

  void loadProducts();
  void purchaseProduct(const Order& order);  // that the payment service has numbered
  Signal<> settled;                          // the purchase under way has come to something

 private:
  void transactionCallback(const Transaction& transaction);
  void report(const Transaction& transaction);
  bool loading_ = false;
  std::set<std::string> reporting_;  // transactions, until the payment service has answered
};
