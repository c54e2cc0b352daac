// Purchases by way of the device's own shop, with a log of those that are open, or of a channel's SDK; switches that the
// server throws; and the report for advertisers.
#pragma once
#include "json.h"
#include "order.h"
#include "scheduler.h"

namespace legacy {

struct PayAddresses {
  std::string verify, log, switches;
  std::string scoreWall;  // with places for the product, the device and its advertising id
};

// The device's shop.
struct QNIAPHandler {
  virtual ~QNIAPHandler() = default;
  virtual void IAPCreatePurchaseId(int amount, bool hasBuy) = 0;
  virtual void IAPPay(int amount) = 0;
  virtual void IAPValid(const std::string& payId) = 0;
};

class SwitchManager : Owner {
 public:
  void init(const PayAddresses& addresses);
  void onLoaded(const std::string& answer);
  bool isCloseCharge() const { return closeCharge_; }
  bool isOpenAd() const { return openAd_; }
  bool isIAP() const;

 private:
  bool closeIAP_ = false, closeCharge_ = false, openAd_ = false;
};

class IAPManager : Owner {
 public:
  IAPManager(QNIAPHandler& shop, PayAddresses addresses) : shop_(shop), addresses_(std::move(addresses)) {}
  bool inReview = false;  // the shop's owner tests the game
  void pay(int amount);   // yuan
  void onCreatePurchaseId(int amount, const std::string& purchaseId);
  void onSuccess(const std::string& receipt, const std::string& productId);
  void onFailed(const std::string& text);

  static std::string getParamByCNY(int amount);  // the product; "" for none
  static int getCNYByParam(const std::string& product);

 private:
  enum FailState { kCancelled = 2, kOther = 3 };
  void logBuyInfo(int amount, const std::string& purchaseId);  // and then has it paid
  void removeBuyInfo(const std::string& product, std::optional<FailState> state);
  QNIAPHandler& shop_;
  PayAddresses addresses_;
  int logTries_ = 0, removeTries_ = 0;
};

// An order of the channel's own, and the log-off of its SDK.
void channelCharge(const Order& order);
void channelLogout();

void checkAndPostScoreWall(const PayAddresses& addresses);

}  // namespace legacy
