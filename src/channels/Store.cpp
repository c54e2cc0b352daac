/*
 * Takes a purchase from the order to the payment service. The order is written to local storage
 * under its product, the store is asked to sell, and its answer arrives in transactionCallback().
 * A purchased transaction goes on to report(), which sends the receipt with the stored order and
 * finishes the transaction only after a 2xx answer; other states are finished at once. Local
 * storage ties the steps together, so an order can still be found after a restart.
 */
#include "Store.h"

#include "channel.h"
#include "data_center.h"
#include "http.h"
#include "json.h"
#include "local_storage.h"
#include "log.h"
#include "masks.h"
#include "platform.h"

namespace {

// An order is stored under its product until the store names the transaction, then under that. A transaction that comes
// again later, perhaps while somebody else plays, so still finds its player and its price.
std::string orderKey(const std::string& of) { return "storeOrder " + of; }

// Flushed at once, so that the order is on the device before the store takes over. An empty text
// clears it.
void keepOrder(const std::string& of, const std::string& order) {
  localStorage().setStringForKey(orderKey(of), order);
  localStorage().flush();
}

Json orderOf(const Transaction& transaction) {
  auto order = localStorage().getStringForKey(orderKey(transaction.id));
  if (order.empty()) {
    // The order moves from the product to the transaction, which frees the product's key for the
    // next purchase. Text that can't be parsed comes back as null, and report() treats that as not
    // ordered here.
    order = localStorage().getStringForKey(orderKey(transaction.product));
    keepOrder(transaction.id, order);
    keepOrder(transaction.product, "");
  }
  return Json::parse(order).value_or(Json());
}

const RegisterClr<Store> registered;

}  // namespace

bool Store::sells() { return channel().appStore && !channel().PLATFORM_IS_THIRD; }
std::string Store::prefix() { return build().DEBUG_IS_AS ? "com.pltvw.appstore_" : "com.varnok.pallimore.appstore_"; }
std::string Store::monthCard() { return build().DEBUG_IS_AS ? "yueka" : "yueka1"; }

Store::Store() {
  if (sells())
    purchases().start(whileAlive([this](const Transaction& transaction) { transactionCallback(transaction); }));
}

void Store::loadProducts() {
  // The flag is set in the test itself, so a second call during loading returns here. A build that
  // doesn't sell returns before touching it.
  if (!sells() || std::exchange(loading_, true)) return;
  if (!purchases().canMakePurchases()) {
    loading_ = false;
    return platform().alert("IAP Error", "canMakePurchases() == false", "Please check project config");
  }
  SmallLoading3::show();
  std::vector<std::string> ids;
  for (auto& end : {monthCard(), std::string("198"), std::string("30"), std::string("328"), std::string("6"),
                    std::string("648"), std::string("98")})
    ids.push_back(prefix() + end);
  purchases().loadProducts(ids, whileAlive([this] {
                             loading_ = false;
                             SmallLoading3::remove();
                           }));
}

void Store::purchaseProduct(const Order& order) {
  const auto& me = dataCenter();
  // Must come before the purchase, because report() looks for the order as soon as the transaction
  // arrives.
  keepOrder(order.product, Json::object()
                               .set("rmb", yuanText(order.fen))
                               .set("billno", order.billno)
                               .set("account", me.account)
                               .set("playerUID", me.playerUID())
                               .dump());
  purchases().purchase(order.product);
}

void Store::transactionCallback(const Transaction& transaction) {
  SmallLoading3::remove();
  print("store: {} {} {}", transaction.state, transaction.product, transaction.id);
  if (transaction.state == "purchased") {
    report(transaction);
  } else {
    if (transaction.state == "failed")
      platform().alert("IAP Purchased",
                       fmt::format("errorCode = {}\nerrorString = {}", transaction.errorCode, transaction.errorString),
                       "OK");
    purchases().finish(transaction);
  }
  // Sent for every state, and for a purchase without waiting for the payment service's answer.
  settled();
}

void Store::report(const Transaction& transaction) {
  // A transaction that comes again while its report is under way is dropped. Its id leaves the set
  // with the answer, or below if nothing could be sent.
  if (!reporting_.insert(transaction.id).second) return;
  auto order = orderOf(transaction);
  const bool card = transaction.product.ends_with(monthCard());
  const auto& me = dataCenter();
  if (order.isNull()) {  // not ordered on this device: it stays with whoever plays when it first comes
    order = Json::object().set("account", me.account).set("playerUID", me.playerUID());
    // With nobody logged in nothing is kept, so a later player can still become the owner.
    if (!me.playerUID().empty()) keepOrder(transaction.id, order.dump());
  }
  // A buyer stored earlier wins over the one in the order, which is only the default. This key is
  // the bare transaction id, apart from the order's, and stays when the order is cleared.
  const auto buyer = localStorage().getStringForKey(transaction.id, order["playerUID"].text());
  if (!buyer.empty()) localStorage().setStringForKey(transaction.id, buyer);  // his, whoever plays when it comes again
  const Http::Fields fields = {{"receipt", transaction.receipt},
                               {"rmb", order["rmb"].text()},
                               {"billno", order["billno"].text()},
                               {"account", order["account"].text()},
                               {"transaction_id", transaction.id},
                               {"chargeType", card ? "1" : "2"},
                               {"playerUID", buyer},
                               {"sandBoxFlag", "1"}};
  const auto url = build().paymentHost +
                   (build().DEBUG_IS_AS ? "/chongzhi/fzapple/fzappleNotify.php" : "/chongzhi/apple/appleNotify.php");
  const bool sent = http().post(url, fields, whileAlive([this, transaction](const HttpResult& answer) {
                                  // Released whatever the answer is, or a failed report could not
                                  // be repeated while this object lives.
                                  reporting_.erase(transaction.id);
                                  if (answer.state != HttpResult::completed || answer.status / 100 != 2)
                                    return print("store: {} could not be reported, it will come again", transaction.id);
                                  // Only now, since the store may stop delivering a finished
                                  // transaction; the order is cleared last, when no report needs
                                  // it.
                                  purchases().finish(transaction);
                                  keepOrder(transaction.id, "");
                                }));
  if (!sent) reporting_.erase(transaction.id);
}
