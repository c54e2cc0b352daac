// The device's store, where it sells for the game. A phone build fills it in; the local one keeps its books in a file.
#pragma once
#include "pch.h"

struct Transaction {
  std::string state;  // "purchased", "restored", "failed" or something new
  std::string id, product, receipt;
  std::string errorCode, errorString;
};

class Purchases {
 public:
  virtual ~Purchases() = default;
  // From now on transactions come in, also those that an earlier run didn't finish.
  virtual void start(std::function<void(const Transaction&)> fn) = 0;
  virtual bool canMakePurchases() = 0;
  virtual void loadProducts(const std::vector<std::string>& ids, std::function<void()> loaded) = 0;
  virtual void purchase(const std::string& product) = 0;
  virtual void finish(const Transaction& transaction) = 0;  // until then it comes again
};
Purchases& purchases();
void setPurchases(std::shared_ptr<Purchases> store);  // nullptr: the local one
