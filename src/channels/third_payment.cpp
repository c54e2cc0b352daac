// How a channel is paid: the payment service numbers an order, then the SDK asks for the money.
#include "ThirdClr.h"
#include "account.pb.h"
#include "alerts.h"
#include "clock.h"
#include "data_center.h"
#include "local_storage.h"
#include "log.h"
#include "masks.h"
#include "text_checks.h"

namespace {

constexpr auto kFailedPayments = "faildpaylist";  // those of which the payment service hasn't heard
constexpr auto kOrders = "/chongzhi/common/chargeRequest.php";

std::string packName(const ChannelRow& row, const Order& order) {
  if (row.special == ChannelRow::pp) return "充值" + yuanText(order.fen) + "元RMB";
  if (!row.ios() && row.special != ChannelRow::namedPacks) return order.product;
  return order.type == ChargeType::monthCard ? "月卡" : fmt::format("{}钻石包", order.diamonds);
}

PayValues valuesFor(const ChannelRow& row, const Order& order) {
  const auto& me = dataCenter();
  const auto& role = me.roleBaseInfo();
  return {{"title", packName(row, order)},
          {"product", order.product},
          {"name", me.playerName()},
          {"uid", me.playerUID()},
          {"pid", me.pid},
          {"account", me.account},
          {"level", std::to_string(me.level())},
          {"vip", std::to_string(me.vip())},
          {"diamond", std::to_string(me.diamond())},
          {"gonghui", role ? role->gonghuiname() : ""},
          {"serverId", std::to_string(me.serverId)},
          {"serverName", me.serverName},
          {"server", std::to_string(me.id)},
          {"empty", ""}};
}

bool accepted(const HttpResult& result) { return result.state == HttpResult::completed && result.status / 100 == 2; }

void rememberPayment(const std::string& money, const std::string& billno, bool failed) {
  const auto stored = Json::parse(localStorage().getStringForKey(kFailedPayments)).value_or(Json());
  const auto isThis = [&](auto& one) { return one["billno"].text() == billno; };
  if (std::ranges::any_of(stored.items(), isThis) == failed) return;
  Json list = Json::array();
  for (auto& one : stored.items())
    if (!isThis(one)) list.add(one);
  const int64_t whole = std::atoll(money.c_str());  // a text such as "6.00" stays as it came
  const auto amount = std::to_string(whole) == money ? Json(whole) : Json(money);
  if (failed) list.add(Json::object().set("money", amount).set("billno", billno));
  localStorage().setStringForKey(kFailedPayments, list.dump());
  localStorage().flush();
}

}  // namespace

std::string yuanText(int64_t fen) {
  auto text = std::to_string(fen / 100);
  if (const int64_t rest = fen % 100) text += rest % 10 ? fmt::format(".{:02}", rest) : fmt::format(".{}", rest / 10);
  return text;
}

void ThirdClr::thirdCharge(const Order& order) {
  if (paying_) return createAutoCloseAlert("充值进行中，请稍等片刻");
  paying_ = true;
  if (row_.special == ChannelRow::handsBack) {
    SmallLoading2::show();
    after(2, [] { SmallLoading2::remove(); });
  }
  const auto& me = dataCenter();
  Http::Fields fields = {{"playerUID", me.playerUID()},
                         {"chargeType", std::to_string(int(order.type))},
                         {"rmb", yuanText(order.fen)},
                         {"channel", std::to_string(channel().CHANNEL)},
                         {"account", me.account},
                         {"subChannel", me.subChannel},
                         {"isBind", std::to_string(me.isBind)}};
  auto values = valuesFor(row_, order);
  const bool own = row_.special == ChannelRow::am || row_.special == ChannelRow::mz || row_.special == ChannelRow::vivo;
  if (row_.subChannels) fields.emplace_back("quickchannelid", build().quickChannelID);
  if (row_.special == ChannelRow::mz) {
    const auto now = values["payTime"] = std::to_string(wallClock().now());
    fields.insert(fields.end(), {{"buy_amount", "1"},
                                 {"create_time", now},
                                 {"pay_type", "0"},
                                 {"product_body", order.product},
                                 {"product_id", "0"},
                                 {"product_per_price", "1.0"},
                                 {"product_subject", order.product},
                                 {"product_unit", ""},
                                 {"uid", kept_}});
  }
  const auto path = own ? kOrders : forVariant("/ves/{vescommon,btcommon,btcommon}/chargeRequest_73bt.php");
  post(path, fields, row_.special == ChannelRow::mz ? "amount billno sign" : "amount billno",
       [this, order, values](const Json& reply) mutable {
         for (auto name : {"amount", "billno", "sign"}) values[name] = reply[name].text();
         values["ware"] = wareOf(row_, order.type == ChargeType::monthCard, reply["amount"].whole<int64_t>());
         values["nameAndWare"] = values["name"] + " " + values["ware"];
         if (row_.special == ChannelRow::am || row_.special == ChannelRow::vivo)
           return chargeAgain(order, values, reply);
         pay(values);
       });
}

// On two channels the payment service registers the order a second time before the SDK is called.
void ThirdClr::chargeAgain(const Order& order, PayValues values, const Json& first) {
  const auto billno = first["billno"].text();
  if (row_.special == ChannelRow::am)
    return post("/chongzhi/jinli/creat_order.php",
                {{"title", order.product}, {"rmb", yuanText(order.fen)}, {"player_id", kept_}, {"billno", billno}},
                "submit_time", [this, values](const Json& reply) mutable {
                  values["submit_time"] = reply["submit_time"].text();
                  pay(values);
                });
  const auto fen = values["amount"] = std::to_string(order.fen);
  post(
      "/chongzhi/vivo/vivo_order.php",
      {{"title", order.product}, {"rmb", fen}, {"billno", billno}, {"order_desc", order.product}, {"ext_info", billno}},
      "accessKey orderNumber", [this, values](const Json& reply) mutable {
        values["accesskey"] = reply["accessKey"].text();
        values["billno"] = reply["orderNumber"].text();
        pay(values);
      });
}

// Calls `fn` with the reply if that has all the fields in `needs`. Otherwise the payment ends here.
void ThirdClr::post(const std::string& path, const Http::Fields& fields, std::string_view needs, Replied fn) {
  const bool sent =
      http().post(build().paymentHost + path, fields, order_.whileAlive([this, needs, fn](const HttpResult& result) {
        const auto reply = accepted(result) ? Json::parse(result.body) : std::nullopt;
        if (!reply) return stopPaying("第三方充值 http请求失败");
        for (auto& field : fieldsOf(needs))
          if ((*reply)[field.name].text().empty()) return stopPaying("the payment service's answer lacks a field");
        fn(*reply);
      }));
  if (!sent) stopPaying("第三方充值 http请求失败");
}

void ThirdClr::stopPaying(const char* why) {
  print("{}", why);
  paying_ = false;
  say("充值请求失败，没有扣款，请稍后再试。");
}

void ThirdClr::pay(const PayValues& values) {
  const auto value = [&](std::string_view own, std::string_view usual) {
    return payValue(own.empty() ? usual : own, values);
  };
  const auto amount = value("amount", "");  // "6", or "6.00"
  const auto whole = Json(amount).whole<int64_t>();
  if (whole <= 0 || double(whole) != Json(amount).num()) return stopPaying("the SDK takes whole amounts only");
  paying_ = false;
  money_ = amount;
  billno_ = value("billno", "");
  if (row_.ios())
    sdk("exchangeGoods", {whole, billno_, value(row_.third, "title"), value(row_.fourth, "uid"),
                          int64_t(std::atoll(value("server", "").c_str()))});
  else
    sdk("exchangeGoods", {whole, value("title", ""), value(row_.third, "product"), value(row_.fourth, "name"),
                          value("uid", ""), value(row_.sixth, "pid"), billno_});
}

// With QQ and WeChat the game itself reports a payment to the payment service. If that fails it tries again at the next
// login.
void ThirdClr::notify(const std::string& payData, const std::string& money, const std::string& billno) {
  if (row_.special != ChannelRow::tencent || billno.empty()) return;
  rememberPayment(money, billno, true);  // the program may end before the answer comes
  const auto data = Json::parse(payData).value_or(Json());
  std::string url = build().paymentHost + (row_.fixedHost ? "/chongzhi" : "/ves") + "/tencent/tencentNotify.php";
  char mark = '?';
  for (std::string name :
       {"openid", "openkey", "pay_token", "appid", "pf", "pfkey", "zoneid", "money", "billno", "platform"}) {
    const bool ours = name == "money" || name == "billno";
    if (!ours && data[name].isNull()) return print("no payment data: the payment waits for the next login");
    url += std::exchange(mark, '&') + name + "=" +
           encodeURI(name == "money" ? money
                     : ours          ? billno
                                     : data[name].text());
  }
  http().get(url, [money, billno](const HttpResult& result) {
    if (accepted(result) && LocalStorage::exists()) rememberPayment(money, billno, false);
  });
}

void ThirdClr::notifyAgain() {
  const auto list = Json::parse(localStorage().getStringForKey(kFailedPayments)).value_or(Json());
  if (payData_.empty()) return;
  for (auto& one : list.items()) notify(payData_, one["money"].text(), one["billno"].text());
}
