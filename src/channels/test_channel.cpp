#include "test_channel.h"

#include "ThirdClr.h"
#include "alerts.h"
#include "channel.h"
#include "files.h"
#include "game_ui.h"
#include "local_storage.h"
#include "masks.h"

namespace {

constexpr auto kName = "testChannelName";  // who played last

void tell(const std::string& name, const std::string& argument) {
  room<ThirdClr>().callBack(std::string(channel().prefix) + name, argument);
}

std::string paymentData(int platform) {
  Json data = Json::object();
  for (auto name : {"openid", "openkey", "pay_token", "appid", "pf", "pfkey", "zoneid"}) data.set(name, "test");
  return data.set("platform", platform).dump();
}

// All that this channel's login service wants to hear is the name.
std::string loginAnswer(const std::string& name, int platform) {
  Json answer = Json::object();
  for (auto& field : fieldsOf(channel().query)) {
    if (field.source == "@text") return name;
    if (field.source.find_first_of("'$") == 0) continue;
    const auto dot = field.source.find('.');
    if (dot == field.source.npos) answer.set(field.source, name);
    else answer.set(field.source.substr(0, dot), Json::object().set(field.source.substr(dot + 1), name));
  }
  if (channel().special == ChannelRow::tencent)
    answer.set("platform", platform).set("payData", paymentData(platform));
  return answer.dump();
}

void login(const std::string& name, int platform) {
  if (name.empty()) return tell("LoginStrCallBack", "cancel");
  localStorage().setStringForKey(kName, name);
  tell("LoginStrCallBack", loginAnswer(name, platform));
}

void showLogin(int platform) {
  gameUI()
      .openOrGet<ChannelLoginPanel>(kUIDepth_highAlert)
      .ask(localStorage().getStringForKey(kName), [platform](const std::string& name) { login(name, platform); });
}

std::string text(const ChannelSdk::Value& value) {
  if (auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
  return std::get<std::string>(value);
}

void pay(const std::string& billno) {
  if (channel().special == ChannelRow::tencent) return tell("ExchangeGoodsCallback", paymentData(1));
  http().post(build().paymentHost + "/test/paid", {{"billno", billno}}, [](const HttpResult& result) {
    if (!GameUI::exists()) return;
    const int answer = result.state == HttpResult::completed ? result.status / 100 : 0;
    if (answer == 4) say("付款没有成功，没有扣款。");
    else if (answer != 2) say("还不知道付款有没有成功，请先看看钻石到了没有。");
  });
}

void showPayment(const std::vector<ChannelSdk::Value>& values) {
  std::string lines;
  for (size_t i = 1; i < values.size(); ++i) lines += (i > 1 ? "\n" : "") + text(values[i]);
  const auto billno = text(values[channel().ios() ? 1 : 6]);
  const auto price = text(values[0]) + (channel().special == ChannelRow::vivo ? "分" : "元");
  gameUI().openOrGet<ChannelPayPanel>(kUIDepth_highAlert).ask(price, lines, [billno](bool pays) {
    if (pays) pay(billno);
  });
}

class TestChannel : public ChannelSdk {
 public:
  std::optional<int> call(const std::string&, const std::string& method, const std::vector<Value>& arguments) override {
    if (method == "getChannelID") return std::atoi(build().quickChannelID.c_str());
    if (method == "isSupportUserCenter") return 1;
    if (method == "showLogin" || method == "showLoginAction") showLogin(1);
    else if (method == "showLogin2") showLogin(2);
    else if (method == "autoLogin") autoLogin();
    else if (method == "checkGameUpdate") tell("VerifyingUpdatePassCallBack", "1");
    else if (method == "exchangeGoods") showPayment(arguments);
    else if (method == "showUserCenter" || method == "showCenterAction")
      say("本地测试渠道的用户中心：" + localStorage().getStringForKey(kName));
    else if (method == "quitGameSDK") confirm("退出游戏？", [] { tell("QuitGameCallBack", "1"); });
    else if (method == "restartGame") room<ThirdClr>().restart();
    else if (method == "logout") logout();
    return 0;
  }

 private:
  void autoLogin() {
    const auto name = localStorage().getStringForKey(kName);
    if (name.empty()) SmallLoading2::remove();
    else login(name, 1);
  }
  void logout() {
    localStorage().setStringForKey(kName, "");
    if (channel().change == Channel::Change::logOut) room<ThirdClr>().restart();
  }
};

class TestStore : public Purchases, Owner {
 public:
  void start(std::function<void(const Transaction&)> fn) override {
    fn_ = std::move(fn);
    again_ = every(kAgain, [this] { deliver(); });
    soon_ = after(1, [this] { deliver(); });
  }
  bool canMakePurchases() override { return true; }
  void loadProducts(const std::vector<std::string>&, std::function<void()> loaded) override {
    after(0.3, std::move(loaded));
  }

  void purchase(const std::string& product) override {
    SmallLoading3::remove();  // a phone's store covers it
    gameUI().openOrGet<ChannelPayPanel>(kUIDepth_highAlert).ask("本地测试商店", product, [this, product](bool pays) {
      if (!pays) return fn_({.state = "failed", .product = product, .errorCode = "2", .errorString = "已取消"});
      auto open = unfinished();
      const auto id = fmt::format("test{:016x}", std::random_device()() * 0x100000000ull + std::random_device()());
      open.add(Json::object().set("id", id).set("product", product));
      if (!save(open))
        return fn_(
            {.state = "failed", .product = product, .errorCode = "0", .errorString = "设备存储空间不足，没有付款"});
      deliver();
    });
  }

  void finish(const Transaction& transaction) override {
    Json left = Json::array();
    const auto open = unfinished();
    for (auto& one : open.items())
      if (one["id"].text() != transaction.id) left.add(one);
    save(left);  // what could not be crossed out comes again, and counts once
  }

 private:
  static constexpr double kAgain = 30;
  static constexpr auto kFile = "store.json";
  static Json unfinished() {
    const auto stored = Json::parse(files().readWritable(kFile).value_or(""));
    return stored && !stored->items().empty() ? *stored : Json::array();
  }
  static bool save(const Json& open) { return files().write(kFile, open.dump()); }
  void deliver() {
    const auto open = unfinished();
    for (auto& one : open.items()) {
      const auto id = one["id"].text();
      fn_({.state = "purchased", .id = id, .product = one["product"].text(), .receipt = "receipt of " + id});
    }
  }

  std::function<void(const Transaction&)> fn_;
  Timer again_, soon_;
};

std::shared_ptr<ChannelSdk>& sdkInPlace() {
  static std::shared_ptr<ChannelSdk> sdk = testChannel();
  return sdk;
}
std::shared_ptr<Purchases>& storeInPlace() {
  static std::shared_ptr<Purchases> store = testStore();
  return store;
}

const char* reasonOf(int code) {
  static constexpr const char* reasons[] = {"INVALID PARAMETERS", "CLASS NOT FOUND", "METHOD NOT FOUND",
                                            "EXCEPTION OCCURRED", "INVALID METHOD SIGNATURE"};
  return code <= -1 && code >= -5 ? reasons[-code - 1] : "UNKNOWN";
}

}  // namespace

std::shared_ptr<ChannelSdk> testChannel() { return std::make_shared<TestChannel>(); }
std::shared_ptr<Purchases> testStore() { return std::make_shared<TestStore>(); }

ChannelSdk& channelSdk() { return *sdkInPlace(); }
void setChannelSdk(std::shared_ptr<ChannelSdk> sdk) { sdkInPlace() = sdk ? std::move(sdk) : testChannel(); }
NativeError::NativeError(int code) : std::runtime_error(reasonOf(code)) {}

std::optional<int> callSdk(const std::string& bridge, const std::string& method,
                           const std::vector<ChannelSdk::Value>& arguments) {
  try {
    return channelSdk().call(bridge, method, arguments);
  } catch (const NativeError& error) {
    warn("{}.{} failed: {}", bridge, method, error.what());
    return {};
  }
}

Purchases& purchases() { return *storeInPlace(); }
void setPurchases(std::shared_ptr<Purchases> store) { storeInPlace() = store ? std::move(store) : testStore(); }
