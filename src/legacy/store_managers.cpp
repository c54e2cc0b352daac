/*
 * Takes a purchase from the wish to pay to the checked receipt, loads the server's switches and
 * sends orders to a channel's SDK. In IAPManager, pay() asks the shop for a purchase id,
 * onCreatePurchaseId() has it logged and paid, and onSuccess() or onFailed() closes it. Local
 * storage holds the open purchase id under its product, and an empty entry means that none is
 * open. channelCharge() is the other way to pay: it fetches a bill number first and then calls the
 * SDK.
 */
#include "store_managers.h"

#include "alerts.h"
#include "channel.h"
#include "clock.h"
#include "data_center.h"
#include "http.h"
#include "local_storage.h"
#include "log.h"
#include "masks.h"
#include "platform.h"
#include "row_words.h"
#include "sdk.h"

namespace legacy {
namespace {

constexpr int kTiers[] = {6, 30, 68, 198, 328, 648};
// Goes place by place with kTiers, so both need the same length and order: 30 yuan is second and
// belongs to "5".
constexpr const char* kProducts[] = {"1", "5", "10", "30", "50", "60"};
constexpr int kMostTries = 5;
constexpr std::string_view kMark = "|||";

// "a|||b" gives "a" and "b". There is always at least one piece, even for an empty text, so
// callers may read the first without asking.
std::vector<std::string> pieces(std::string_view text) {
  std::vector<std::string> all;
  for (size_t end; (end = text.find(kMark)) != text.npos; text.remove_prefix(end + kMark.size()))
    all.emplace_back(text.substr(0, end));
  all.emplace_back(text);
  return all;
}

std::string opened(const std::string& product) { return localStorage().getStringForKey(product); }
void log(const std::string& product, const std::string& purchaseId) {
  localStorage().setStringForKey(product, purchaseId);
  // Flushed at once, so that an open purchase is still known if the game ends during the payment.
  localStorage().flush();
}

void fail() {
  SmallLoading::remove();
  say("很抱歉,充值失败！请在网络畅通环境下重新登录！！");
}

Http::Fields who(const std::string& product, const std::string& purchaseId) {
  return {{"account", dataCenter().account},
          {"server_id", std::to_string(dataCenter().serverId)},
          {"purchaseId", purchaseId},
          {"productId", product}};
}

}  // namespace

std::string IAPManager::getParamByCNY(int amount) {
  // Only the exact amounts of the table have a product; 31 yuan gives an empty text, and pay()
  // then does nothing.
  const auto tier = std::ranges::find(kTiers, amount);
  return tier == std::end(kTiers) ? "" : std::string("com.corvalia2.tvkqw.tvkqwproduct") + kProducts[tier - kTiers];
}
int IAPManager::getCNYByParam(const std::string& product) {
  // Builds the product of each tier and compares, so the two directions can't drift apart. An
  // unknown product gives 0.
  const auto tier = std::ranges::find_if(kTiers, [&](int amount) { return getParamByCNY(amount) == product; });
  return tier == std::end(kTiers) ? 0 : *tier;
}

void IAPManager::pay(int amount) {
  const auto product = getParamByCNY(amount);
  if (product.empty()) return;
  // The loading mask stays up over several callbacks; fail(), onFailed() and the answer in
  // onSuccess() take it down.
  SmallLoading::show();
  shop_.IAPCreatePurchaseId(amount, !opened(product).empty());
}

void IAPManager::onCreatePurchaseId(int amount, const std::string& purchaseId) {
  if (!amount || purchaseId.empty()) return;
  // A product without an open purchase is logged before it is paid. One that has an entry is paid
  // right away, and the entry keeps its earlier id.
  if (opened(getParamByCNY(amount)).empty()) logBuyInfo(amount, purchaseId);
  else shop_.IAPPay(amount);
}

void IAPManager::onSuccess(const std::string& receipt, const std::string& product) {
  if (receipt.empty() || product.empty()) return;
  Http::Fields fields{{"forreview", inReview ? "0" : "1"}};
  // The purchase id is read from storage here, so the entry may only be cleared after the receipt
  // has been checked.
  for (auto& field : who(product, opened(product))) fields.push_back(field);
  fields.emplace_back("data", receipt);
  http().post(addresses_.verify, fields, whileAlive([this](const HttpResult& result) {
                // The entry stays when the service can't be reached, so the purchase still counts
                // as open.
                if (result.state != HttpResult::completed) return fail();
                SmallLoading::remove();
                const auto parts = pieces(result.body);
                // A good answer looks like "SUCCESS|||product", perhaps with more behind it; the
                // second piece names the entry to clear.
                if (result.body.find("SUCCESS") == result.body.npos || parts.size() < 2)
                  return void(say("很抱歉,充值失败！请在网络畅通环境下重新登录！"));
                log(parts[1], "");
                shop_.IAPValid(result.body.substr(10));  // what follows "SUCCESS|||"
              }));
}

void IAPManager::onFailed(const std::string& text) {
  SmallLoading::remove();
  const auto parts = pieces(text);
  // Only a text with a second piece names a product whose log can be closed; any other is just
  // shown to the player.
  if (parts.size() < 2) return void(say(text));
  removeBuyInfo(parts[1], text.find("cancelled") == text.npos ? kOther : kCancelled);
}

// A log that couldn't be written names the product to begin again with. Nothing is paid before, or it would be paid
// twice.
void IAPManager::logBuyInfo(int amount, const std::string& purchaseId) {
  const auto product = getParamByCNY(amount);
  Http::Fields fields = who(product, purchaseId);
  fields.insert(fields.begin(), {"game", "tvkqol"});
  fields.emplace_back("act", "add");
  http().post(addresses_.log, fields, whileAlive([=, this](const HttpResult& result) {
                // The body is read even when the request failed, since it may name the product to
                // try again. An unknown one gives 0, and then there is no further try.
                const int again = getCNYByParam(pieces(result.body)[0]);
                if (result.state == HttpResult::completed) {
                  logTries_ = 0;
                  // Stored before the payment starts, because onSuccess() looks the id up when the
                  // receipt comes.
                  log(product, purchaseId);
                  shop_.IAPPay(amount);
                } else if (again && ++logTries_ <= kMostTries) {
                  // Starts over with a new purchase id, which comes back through
                  // onCreatePurchaseId(). After five such tries the next failure gives up and sets
                  // the count back.
                  shop_.IAPCreatePurchaseId(again, false);
                } else {
                  logTries_ = 0;
                  fail();
                }
              }));
}

void IAPManager::removeBuyInfo(const std::string& product, std::optional<FailState> state) {
  Http::Fields fields = who(product, opened(product));
  fields.emplace_back("act", "remove");
  // Tries after the first are made without a state, and the field is then left out.
  if (state) fields.emplace_back("state", std::to_string(*state));
  http().post(addresses_.log, fields, whileAlive([this, product](const HttpResult& result) {
                if (result.state == HttpResult::completed) {
                  removeTries_ = 0;
                  // The local entry goes only once the server has closed its own; until then the
                  // id is still needed for another try.
                  return log(product, "");
                }
                const auto again = pieces(result.body)[0];
                if (!again.empty() && ++removeTries_ <= kMostTries) removeBuyInfo(again, {});
              }));
}

void SwitchManager::init(const PayAddresses& addresses) {
  // The random number makes each address different, so that no cache answers with old switches.
  http().get(fmt::format("{}?v={}", addresses.switches, randomSource().fraction()),
             whileAlive([this](const HttpResult& result) {
               if (result.state == HttpResult::completed) onLoaded(result.body);
             }));
}

void SwitchManager::onLoaded(const std::string& answer) {
  const auto json = Json::parse(answer);
  // An answer that can't be read changes nothing, and a switch that is missing or null keeps its
  // value.
  if (!json) return;
  const std::pair<const char*, bool*> all[] = {
      {"close_charge", &closeCharge_}, {"close_IAP", &closeIAP_}, {"open_ad", &openAd_}};
  for (auto& [name, on] : all)
    if (!(*json)[name].isNull()) *on = (*json)[name].flag();
}

bool SwitchManager::isIAP() const { return channel().appStore && !closeIAP_; }

void channelCharge(const Order& order) {
  const auto key = channel().key;
  const bool discount = key == "android_ves_bt" || key == "android_ves_re185" || key == "android_ves_bt73fen";
  const auto path = key == "ios_ves_kuaiyong" ? "/ves/kuaiyongios/kuaiyongNotify.php"
                    : discount                ? "/chongzhi/common/chargeRequest_bt.php"
                                              : "/chongzhi/common/chargeRequest.php";
  const auto& me = dataCenter();
  const Http::Fields fields{{"playerUID", me.playerUID()},
                            {"chargeType", std::to_string(int(order.type))},
                            {"rmb", yuanText(order.fen)},
                            {"channel", std::to_string(channel().CHANNEL)},
                            {"account", me.account}};
  // The order is copied into the callback, because the answer comes after this function has
  // returned.
  http().post(build().paymentHost + path, fields, [order](const HttpResult& result) {
    const auto reply = result.state == HttpResult::completed ? Json::parse(result.body) : std::nullopt;
    // Without a bill number the SDK is not called, so nothing can be paid that the service doesn't
    // know.
    if (!reply || (*reply)["billno"].text().empty()) return print("no order at the payment service");
    const auto& me = dataCenter();
    const auto amount = (*reply)["amount"].whole<int64_t>();
    const auto billno = (*reply)["billno"].text();
    // The SDK gets its arguments by position, and the two platforms differ: the bill number comes
    // second on iOS and last elsewhere.
    if (channel().ios())
      callSdk(bridgeOf(channel()), "exchangeGoods",
              {amount, billno, "充值" + yuanText(order.fen) + "元RMB", me.playerUID(), int64_t(me.id)});
    else
      callSdk(bridgeOf(channel()), "exchangeGoods",
              {amount, order.product, order.product, me.playerName(), me.playerUID(), me.pid, billno});
  });
}

void channelLogout() { callSdk(bridgeOf(channel()), "logout"); }

void checkAndPostScoreWall(const PayAddresses& addresses) {
  if (!channel().appStore) return;
  // The pattern is only known at run time, hence fmt::runtime. It may have up to three places; fmt
  // throws if it asks for more.
  const auto url = fmt::format(fmt::runtime(addresses.scoreWall), "tvkqw", percentEncode(platform().deviceId()),
                               percentEncode(platform().advertisingId()));
  http().post(url, {}, [](const HttpResult& result) { print("score wall: {}", result.status); });
}

}  // namespace legacy
