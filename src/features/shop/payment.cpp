#include "payment.h"

#include "Store.h"
#include "ThirdClr.h"
#include "account.pb.h"
#include "channel.h"
#include "clock.h"
#include "data_center.h"
#include "game_ui.h"
#include "http.h"
#include "json.h"
#include "masks.h"
#include "net_constants.h"
#include "platform.h"
#include "RechargeWebViewPanel.h"
#include "sound_handler.h"
#include "task.pb.h"
#include "text_checks.h"
#include "vip.pb.h"

namespace {

constexpr int kPerYuan = 10;  // diamonds

int64_t fen(int diamonds, int perYuan) { return int64_t(diamonds) * 100 / perYuan; }

std::string storeProduct(int diamonds, ChargeType type) {
  return Store::prefix() + (type == ChargeType::monthCard ? Store::monthCard() : yuanText(worthOf(diamonds)));
}

}  // namespace

int64_t priceOf(int diamonds) { return fen(diamonds, channel().diamondsPerYuan); }
int64_t worthOf(int diamonds) { return fen(diamonds, kPerYuan); }

VipClr::VipClr() {
  keep(room<Store>().settled.connect([this] { setRechargeBusy(false); }));
  keep(dataCenter().playerLeft.connect([this] {
    order_.endAll();
    if (busy_) setRechargeBusy(false);
  }));
  on<VipBuyTiliCoinResult>([] { soundHandler().playUISound("ui_getaward"); });
  on<VipChargeDoneResult>([](auto& done) {
    if (build().DEBUG_IS_LAN) return;
    auto& me = dataCenter();
    platform().report("onChargeSuccess", {{"order", me.chargeStr}});
    platform().report("onOrderPaySucc", {{"account", me.account},
                                         {"order", me.billno},
                                         {"amount", std::to_string(done.rmb())},
                                         {"currency", "CNY"},
                                         {"payType", "AppStore"}});
  });
}

void VipClr::charge(int diamonds, ChargeType type) {
  auto& me = dataCenter();
  const std::string product = type == ChargeType::monthCard ? "购买月卡" : fmt::format("购买钻石:{}", diamonds);
  me.chargeStr = fmt::format("{}_{}", me.account, wallClock().now());
  if (!build().DEBUG_IS_LAN)
    platform().report("onChargeRequest", {{"order", me.chargeStr},
                                          {"product", product},
                                          {"amount", yuanText(worthOf(diamonds))},
                                          {"currency", "CNY"},
                                          {"diamonds", std::to_string(diamonds)},
                                          {"payType", "AliPay"}});
  if (Store::sells()) orderFromStore(diamonds, type);
  else if (channel().PLATFORM_IS_THIRD) room<ThirdClr>().thirdCharge({product, "", type, priceOf(diamonds), diamonds});
  else openPayPage(diamonds, type);
}

void VipClr::setRechargeBusy(bool busy) {
  busy_ = busy;
  busy ? SmallLoading3::show() : SmallLoading3::remove();
}

void VipClr::fail(const std::string& why) {
  setRechargeBusy(false);
  say(why);
}

// Buys from the phone's store. The payment service gives the order a number first.
void VipClr::orderFromStore(int diamonds, ChargeType type) {
  if (busy_) return platform().alert("充值进行中", "充值进行中，请稍等片刻", "好的");
  setRechargeBusy(true);
  auto& me = dataCenter();
  const Order order{storeProduct(diamonds, type), "", type, worthOf(diamonds), diamonds};
  const Http::Fields fields = {{"playerUID", me.playerUID()},
                               {"chargeType", std::to_string(int(type))},
                               {"rmb", yuanText(order.fen)},
                               {"channel", build().DEBUG_IS_AS ? "201" : "200"},
                               {"account", me.account},
                               {"subChannel", me.subChannel},
                               {"isBind", std::to_string(me.isBind)}};
  const bool sent =
      http().post(netConstants.chargeRequestUrl(), fields, order_.whileAlive([this, order](const HttpResult& answer) {
        placeOrder(order, answer.state == HttpResult::completed && answer.status == 200 ? answer.body : "");
      }));
  if (!sent) placeOrder(order, "");
}

void VipClr::placeOrder(Order order, const std::string& reply) {
  const auto json = Json::parse(reply);
  order.billno = json ? (*json)["billno"].text() : "";
  if (order.billno.empty()) return fail("充值请求失败，没有扣款，请稍后再试。");
  dataCenter().billno = order.billno;
  const bool card = order.type == ChargeType::monthCard;
  const auto amount = std::to_string(order.fen), name = card ? "月卡" : fmt::format("{}钻石包", order.fen / 10);
  platform().report("onPlaceOrder", {{"account", dataCenter().account},
                                     {"order", order.billno},
                                     {"amount", amount},
                                     {"currency", "CNY"},
                                     {"category", card ? "月卡" : "钻石包"},
                                     {"item", name},
                                     {"price", amount},
                                     {"count", "1"}});
  room<Store>().purchaseProduct(order);
}

void VipClr::openPayPage(int diamonds, ChargeType type) {
  const auto& me = dataCenter();
  if (const auto own = channel().payChannel; own && build().*own) channel().CHANNEL = build().*own;
  const std::pair<const char*, std::string> values[] = {{"player_uid", me.playerUID()},
                                                        {"server_id", std::to_string(me.serverId)},
                                                        {"rmb", yuanText(worthOf(diamonds))},
                                                        {"channel", std::to_string(channel().CHANNEL)},
                                                        {"account", me.account},
                                                        {"charge_type", std::to_string(int(type))},
                                                        {"subChannel", me.subChannel},
                                                        {"isBind", std::to_string(me.isBind)}};
  std::string url = netConstants.getALIPAYChongzhiUrl();
  for (char mark = '?'; auto& [name, value] : values)
    url += std::exchange(mark, '&') + std::string(name) + "=" + encodeURI(value);
  gameUI().openOrGet<RechargeWebViewPanel>().show(url);
}

namespace {
const RegisterClr<VipClr> registered;
}
