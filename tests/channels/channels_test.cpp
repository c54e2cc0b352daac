// Every channel, as its login service, its payment and its SDK see it; and what goes wrong on the way.
#include "../ui/fixture.h"
#include "../ui/http_service.h"
#include "ThirdClr.h"
#include "account.pb.h"
#include "channel.h"
#include "local_storage.h"
#include "platform.h"
#include "Store.h"
#include "ui_keys.h"

using namespace testing;

namespace {

// Records each successful call as one line of text, so a test can compare the method, the
// arguments and their order in a single string.
struct Sdk : ChannelSdk {
  std::vector<std::string> calls;  // "method|argument|argument"
  // Zero lets calls through. Another value is thrown as the code of a NativeError at each call
  // until a test changes it.
  int failure = 0;
  std::optional<int> call(const std::string&, const std::string& method, const std::vector<Value>& arguments) override {
    // Thrown before the line is written, so a failed call leaves nothing in calls.
    if (failure) throw NativeError(failure);
    std::string line = method;
    // The variant's index tells a text from a number. Numbers go through to_string, so the level 9
    // and a text "9" look the same in the record.
    for (auto& one : arguments) line += "|" + (one.index() ? std::get<1>(one) : std::to_string(std::get<0>(one)));
    calls.push_back(line);
    return 9;
  }
};

// The device's own store, in the test's hands.
struct Till : Purchases {
  // Set when the code under test calls start. By calling it, a test decides when a transaction
  // arrives and how often.
  std::function<void(const Transaction&)> deliver;
  std::vector<std::string> bought, finished;
  void start(std::function<void(const Transaction&)> fn) override { deliver = std::move(fn); }
  bool canMakePurchases() override { return true; }
  // Reports the products as loaded before it returns, so no test has to wait for a store.
  void loadProducts(const std::vector<std::string>&, std::function<void()> loaded) override { loaded(); }
  // Only notes the product. No transaction follows by itself; the test has to deliver one.
  void purchase(const std::string& product) override { bought.push_back(product); }
  void finish(const Transaction& transaction) override { finished.push_back(transaction.id); }
};

// Puts an SDK, an HTTP service and a store of its own behind the global setters and fills in one
// player. A test picks a channel with on(), then calls third as the game would, or third->callBack
// as the SDK would, and reads the outcome from sdk, service and till.
struct Channels : GameTest {
  // Copied before the constructor body or on() touches the global build. Both on() and the
  // destructor go back to this copy.
  const Build before = build();
  std::shared_ptr<Sdk> sdk = std::make_shared<Sdk>();
  std::shared_ptr<HttpService> service = std::make_shared<HttpService>();
  std::shared_ptr<Till> till = std::make_shared<Till>();
  std::optional<ThirdClr> third;  // of the channel under test; the game's own is another one's

  Channels() {
    setHttp(service);
    setChannelSdk(sdk);
    setPurchases(till);
    RoleBaseInfo role;
    role.set_playeruid("7");
    // The quote in the name shows whether it is escaped: inside JSON it must come out with a
    // backslash, as a plain argument without one.
    role.set_playername("N\"n");
    role.set_level(9);
    role.set_vip(3);
    role.set_diamond(70);
    role.set_gonghuiname("G");
    auto& me = dataCenter();
    me.setRoleBaseInfo(role);
    // The pid, the account and the player's uid are three different texts, so a payment that mixes
    // them up shows it: android_360 sends acc, 7 and pid in a row, while android_kelt leaves the
    // pid empty.
    me.pid = "pid";
    me.account = "acc";
    me.serverId = 5007;
    me.id = 5007;
    me.serverName = "S";
    // android_ves_quick reports this 99 as its zone, where others name the server.
    me.serverTime = 99;
  }
  ~Channels() override {
    // Goes first, while the build, the channel and the services it was made with are still in
    // place. The channel is then made anew from the restored build.
    third.reset();
    build() = before;
    channel() = Channel(build());
    setHttp(nullptr);
    setChannelSdk(nullptr);
    setPurchases(nullptr);
  }
  // Starts over with another channel, as often as a test likes. The order matters: the old
  // ThirdClr goes before the build changes, the build goes back to its first state so that no
  // setting of the last channel stays, and Channel is made once key, edition and hosts are set.
  // The new ThirdClr comes last and finds empty records.
  ThirdClr& on(std::string_view key, int edition = 1) {
    third.reset();
    build() = before;
    build().CONS_CHANNEL_NAME = key;
    build().GAME_NUM = edition;
    // The three prefixes show which host an address was built from: svc:/pp/PPLogin.php used
    // channelHost, fix:/uc/UCLogin.php used fixedChannelHost.
    build().channelHost = "svc:";
    build().fixedChannelHost = "fix:";
    build().paymentHost = "pay:";
    channel() = Channel(build());
    sdk->calls.clear();
    service->asked.clear();
    return third.emplace();
  }
  // Plays the SDK's login callback, whose name begins with the channel's prefix, as in
  // mumayiLoginStrCallBack. The service is asked only a while after the callback, so 3.2 seconds
  // pass before a test looks at service->asked.
  void logIn(const std::string& answer) {
    third->callBack(std::string(channel().prefix) + "LoginStrCallBack", answer);
    pass(3.2);
  }
  // Without a call this is an empty text, so a test can expect "" where the SDK must be left
  // alone.
  std::string last() const { return sdk->calls.empty() ? "" : sdk->calls.back(); }
};

// Each field of the SDK's answer holds its own name.
std::string answerFor(const ChannelRow& row) {
  // A row with @text takes the SDK's answer as it is, not as JSON. The plus and the space test the
  // encoding: a+b c has to arrive as a%2Bb+c.
  if (row.query.find("@text") != row.query.npos) return "a+b c";
  // This channel finds its token one level down, inside data.
  if (row.key.starts_with("android_360")) return R"({"data":{"access_token":"access_token"}})";
  // One object serves the remaining channels. As value and name are equal, a row that reads the
  // wrong field gives itself away in the address: uid=userid instead of uid=uid.
  Json answer = Json::object();
  for (auto name : {"token",    "userId",      "userName",      "sessionId",    "uid",    "session",
                    "userid",   "openuid",     "validateToken", "sdk",          "app",    "uin",
                    "sess",     "username",    "channeltoken",  "nike",         "atoken", "sessiond",
                    "uname",    "memberId",    "user_id",       "open_id",      "pf",     "name",
                    "state",    "session_id",  "token_key",     "token_secret", "id",     "nickname",
                    "playid",   "session_key", "sid",           "access_token", "sign",   "account",
                    "authcode", "user_token",  "sp_id",         "platform_id",  "expand"})
    answer.set(name, name);
  // platform is the one field given as a number.
  return answer.set("platform", 2).dump();
}

// login is the whole address that must be asked for. payment is what follows "exchangeGoods|" in
// the SDK's record, its arguments joined by bars.
struct Expected {
  std::string_view key, login, payment, zone;  // zone: the server as the role's report names it; "": no report
};

// These are macros because the rows join them to neighbouring string literals, which works with
// literals only. They are compared as text, so the order of the JSON keys counts too.
#define ROLE R"({"level":9,"gonghui":"G","username":"N\"n","server":"S"})"
#define RICH R"({"balance":70,"vip":3,"level":9,"gonghui":"G","username":"N\"n","server":"S"})"
#define SERVER R"({"level":9,"gonghui":"G","username":"N\"n","serverID":5007,"serverName":"S"})"
// b1 is the number from the service's reply, so this text can be made only after the order has
// been answered.
#define PRODUCT R"({"productName":"P","productPrice":"30","billNO":"b1","userName":"N\"n","userArea":"S"})"
// Differs from PRODUCT in one key: the server is serverName here and userArea there.
#define TENCENT R"({"productName":"P","productPrice":"30","billNO":"b1","userName":"N\"n","serverName":"S"})"
#define PLAIN "30|P|P|N\"n|7|pid|b1"

// One for each way to write an address and an order; the others differ from these by words in their rows.
constexpr Expected kExpected[] = {
    {"ios_appstore", "svc:/ves/ioskelt/keltLogin.php?authcode=token&qudao=1", "30|b1|12|N\"n|5007", "5007"},
    {"ios_pp", "svc:/pp/PPLogin.php?token=a%2Bb+c&channel_name=ios_pp", "30|b1|充值30元RMB|7|5007", ""},
    {"ios_itools",
     "fix:/itools/itoolsLogin.php?userId=userId&userName=userName&sessionId=sessionId&channel_name=ios_itools",
     "30|b1|300钻石包|7|5007", ""},
    {"ios_kelt", "fix:/ves/iosyykelt/keltLogin.php?authcode=token", "30|b1|300钻石包|N\"n|5007", ""},
    {"ios_ves_kuaiyong",
     "svc:/ves/kuaiyongios/kuaiyongLogin.php?token=token&uid=uid&username=username&channeltoken=527318946",
     "30|b1|300钻石包|7|5007", "5007"},
    {"ios_ves_yinhe", "svc:/ves/iosyinhe/yinheLogin.php?nike=nike&uid=uid&atoken=atoken",
     "30|b1|300钻石包|com.ios.game.vestrin.yinhe_30|5007", ""},
    {"ios_ves_anqu", "svc:/ves/anqu/anquLogin.php?username=username&uid=uid&sessiond=sessiond",
     "30|b1|300钻石包|N\"n com.hb.trbnolf_30|5007", "5007"},
    {"android_360",
     "svc:/360/"
     "360Login.php?act=get_user&token=access_token&app_key=e6e67be4d3e1e8fcc2cb76b1c6c7cd6d&channel_name=android_360",
     "30|P|P|acc|7|pid|b1", ""},
    {"android_UC", "fix:/uc/UCLogin.php?token=a%2Bb+c", PLAIN, "5007"},
    {"android_xiaomi", "fix:/xiaomi/xiaomiLogin.php?token=token&uid=uid", "30|P|P|" RICH "|7|pid|b1", ""},
    {"android_mumayi", "fix:/mumayi/mumayiLogin.php?token=token&uid=uid&session=session&uname=uname",
     "30|P|P|N\"n|7|" PRODUCT "|b1", ""},
    {"android_tencent", "fix:/tencent/tencentQQLogin.php?token=token&user_id=user_id&open_id=open_id&pf=pf",
     "30|P|P|N\"n|7|" TENCENT "|b1", ""},
    {"android_lenovo", "fix:/lenovo/lenovoLogin.php?token=token",
     R"(30|P|P|{"id":11237,"vip":3,"level":9,"gonghui":"G","username":"N\"n","server":"S"}|7|pid|b1)", ""},
    {"android_mz", "fix:/meizu/meizuLogin.php?session_id=session_id&uid=uid&name=name",
     R"(30|P|P|{"sign":"s1","payTime":"1700000000","level":9,"gonghui":"G","username":"N\"n","server":"S"}|7|pid|b1)",
     ""},
    {"android_oppo", "fix:/oppo/oppoLogin.php?token_key=token_key&token_secret=token_secret",
     "30|P|P|" ROLE "|7|pid|b1", "5007"},
    {"android_am", "fix:/jinli/jinliLogin.php?token=token&playid=playid&nickname=nickname", "30|P|P|t2|7|pid|b1",
     "5007"},
    {"android_vivo", "fix:/vivo/vivoLogin.php?access_token=access_token&name=name",
     R"(3000|P|P|{"level":9,"gonghui":"G","accesskey":"k2","vip":3,"account":"acc","username":"N\"n","server":"S"}|7|pid|o2)",
     "5007"},
    {"android_nduo", "fix:/nduowang/nduowangLogin.php?token=token&userid=userid&nickname=nickname",
     "30|P|P|" SERVER "|7|pid|b1", "5007"},
    {"android_kelt", "fix:/kelt/keltLogin.php?authcode=authcode", "30|P|P|" SERVER "|7||b1", ""},
    {"android_ves_quick",
     "svc:/ves/quick/quickLogin.php?token=token&uid=uid&username=username&channeltoken=channeltoken", PLAIN, "99"},
    {"android_ves_huosu", "svc:/ves/huosu/huosuLogin.php?user_id=user_id&user_token=user_token", "30|P|5007|S|7|pid|b1",
     ""},
    {"android_ves_360RongHe", "svc:/ves/jusdk/jusdkLogin.php?token=token",
     R"(30|P|P|{"level":"9","gonghui":"G","username":"N\"n","serverID":"5007","serverName":"S","balance":"70","vip":"3","roldId":"7","uid360":"pid"}|7|pid|b1)",
     "5007"},
    {"android_ves_bt", "svc:/ves/bt/btLogin.php?token=token&userid=userid", "30|300钻石包|P|N\"n|7|pid|b1", "5007"},
    {"android_ves_re185", "svc:/ves/re185/btLogin.php?token=token&userid=userid", "30|300钻石包|P|N\"n|7|pid|b1", "7"},
    {"android_ves_bt73fen",
     "svc:/ves/bt73/btLogin.php?sp_id=sp_id&token=token&platform_id=platform_id&expand=expand&uid=uid",
     "30|9000钻石包|P|N\"n|7|pid|b1", "7"},
};

// Takes each row through login, payment and role report with a fresh ThirdClr. The records are
// cleared between the steps, because asked and last() must show only what the present step has
// caused.
TEST_F(Channels, EachSpeaksToItsOwnServices) {
  // android_mz writes a payTime into its payment, so the time has to come from a test clock to
  // match the 1700000000 in its row.
  auto clock = std::make_shared<TestClock>();
  setWallClock(clock);
  for (auto& e : kExpected) {
    SCOPED_TRACE(e.key);
    on(e.key, GAME_NUM_VESTRIN);
    logIn(answerFor(channel()));
    ASSERT_FALSE(service->asked.empty());
    // answer() replies to the waiting request and hands it back. The empty reply ends the login
    // without success, but only the address matters here.
    auto url = service->answer("").url;
    for (size_t at; (at = url.find("%5F")) != url.npos;) url.replace(at, 3, "_");  // easier to read above
    EXPECT_EQ(url, e.login);
    service->asked.clear();

    // The price is in hundredths of a yuan, the service's amount in whole ones: 3000 here, 30 in
    // the reply. The diamonds follow the channel's rate: 10 a yuan gives the 300钻石包 of most rows
    // that name a pack, 300 a yuan gives the 9000钻石包 of android_ves_bt73fen.
    third->thirdCharge({"P", "", ChargeType::diamonds, 3000, 30 * channel().diamondsPerYuan});
    service->answer(R"({"amount":30,"billno":"b1","sign":"s1"})");
    // Some channels ask a second time before they pay. One reply has the fields for each of them:
    // android_am takes t2, android_vivo takes k2 and also o2, which replaces b1 as the order
    // number.
    if (!service->asked.empty()) service->answer(R"({"submit_time":"t2","accessKey":"k2","orderNumber":"o2"})");
    EXPECT_EQ(last(), "exchangeGoods|" + std::string(e.payment));

    // Otherwise last() would still show the payment for a channel that reports nothing, where an
    // empty text is expected.
    sdk->calls.clear();
    third->thirdSubmitExtendData("7", "N", 9, "5007", "S");
    EXPECT_EQ(last(), e.zone.empty() ? "" : "submitExtendData|7|N|9|" + std::string(e.zone) + "|S");
  }
  setWallClock(nullptr);
}

// The variant changes on the build alone, after the Channel and the ThirdClr were made, so bridge
// and addresses must follow GAME_QUDAO at the time of use. Variants 2 and 3 share the order
// service, but neither the login service nor the bridge.
TEST_F(Channels, EachVariantHasServicesOfItsOwn) {
  on("android_ves_bt73fen");
  const struct {
    int variant;
    const char *bridge, *login, *orders;
  } cases[] = {{1, "com/qoria/vesstar/", "svc:/ves/bt73/btLogin.php?", "pay:/ves/vescommon/chargeRequest_73bt.php"},
               {2, "com/qoria/vessy/", "svc:/ves/bt73qd/btLogin.php?", "pay:/ves/btcommon/chargeRequest_73bt.php"},
               {3, "com/qoria/ves/", "svc:/ves/bt73hf/btLogin.php?", "pay:/ves/btcommon/chargeRequest_73bt.php"}};
  for (auto& c : cases) {
    build().GAME_QUDAO = c.variant;
    EXPECT_EQ(bridgeOf(channel()), std::string(c.bridge) + "thirdplatform/ThirdFunctions");
    logIn(answerFor(channel()));
    EXPECT_THAT(service->answer("").url, StartsWith(c.login));
    third->thirdCharge({"P", "", ChargeType::diamonds, 3000, 9000});
    // The empty reply also ends the order. If it stayed open, the next variant's thirdCharge would
    // be ignored as a second one.
    EXPECT_EQ(service->answer("").url, c.orders);
  }
}

// Until the update check has passed, asking for the login starts the check again instead. The
// callback with "1" leads on to the login, and after that even thirdCheckGameUpdate goes straight
// there. Four steps make four calls, in this order.
TEST_F(Channels, OneLooksForUpdatesBeforeItsLogin) {
  screen<Screen>(kCCB_LoadGamePanel, "<layout/>");
  gameUI().add(kCCB_LoadGamePanel);
  on("ios_pp").thirdCheckGameUpdate();
  third->thirdShowLogin();  // the player is impatient, or the first one has failed
  third->callBack("ppVerifyingUpdatePassCallBack", "1");
  third->thirdCheckGameUpdate();  // on the next start screen
  EXPECT_THAT(sdk->calls, ElementsAre("checkGameUpdate", "checkGameUpdate", "showLoginAction", "showLoginAction"));
}

// Leaving, changing the account and reporting the role must not reach the SDK either. ios_appstore
// belongs here in edition 1, the default of on(); with GAME_NUM_VESTRIN the table above has it
// paying and reporting through the SDK.
TEST_F(Channels, TheGamesOwnAccountsNeedNoSdk) {
  for (auto key : {"varnok", "android", "android_test", "ios_appstore"}) {
    on(key).thirdShowLogin();
    third->thirdExitGame();
    third->thirdChangeAccount();
    third->thirdSubmitExtendData("7", "N", 9, "1", "S");
    EXPECT_THAT(sdk->calls, IsEmpty()) << key;
  }
}

TEST_F(Channels, ACallThatFailsSaysWhy) {
  on("android_ves_quick");
  // -1 and -3 have reasons of their own. -9 has none and must still be logged, as UNKNOWN.
  for (auto [code, reason] : {std::pair{-1, "INVALID PARAMETERS"}, {-3, "METHOD NOT FOUND"}, {-9, "UNKNOWN"}}) {
    sdk->failure = code;
    // The NativeError must not come out of learnChannel. The id is 12 after each failure, and the
    // newest log entry names both the method and the reason.
    learnChannel();
    EXPECT_EQ(build().quickChannelID, "12");
    EXPECT_THAT(logging::recent().back(), AllOf(HasSubstr("getChannelID"), HasSubstr(reason)));
  }
}

// A login can end at the SDK's answer, before the service is asked, or at the service's reply. In
// each case, success included, the loading screen must go and enterAllowed must come with true, or
// the player could not try again.
TEST_F(Channels, HoweverALoginEndsThePlayerCanTryAgain) {
  on("android_ves_bt73fen");
  const auto good = answerFor(channel());
  struct Case {
    std::string sdk;
    const char* reply;
    bool asks;
  };
  // {"token":"t"} is sound JSON but lacks fields this channel has to send, such as uid and sp_id,
  // so it must not lead to a request.
  const Case cases[] = {{"cancel", "", false},           {"no JSON", "", false},
                        {R"({"token":"t"})", "", false}, {good, "", true},
                        {good, "<html>", true},          {good, "{}", true},
                        {good, R"({"error":2})", true},  {good, R"({"error":0,"uid":"u","sig":"s"})", true}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.sdk.substr(0, 9) + " " + c.reply);
    // Starts as false in each round, so a true can only come from a signal sent in that round.
    bool allowed = false;
    auto link = third->enterAllowed.connect([&](bool on) { allowed = on; });
    third->thirdShowLogin();
    EXPECT_TRUE(gameUI().get(kCCB_SmallLoading2));
    logIn(c.sdk);
    ASSERT_EQ(service->asked.size(), c.asks ? 1u : 0u);
    if (c.asks) {
      EXPECT_FALSE(allowed);
      service->answer(c.reply);
    }
    pass(0.2);
    EXPECT_TRUE(allowed);
    EXPECT_FALSE(gameUI().get(kCCB_SmallLoading2));
  }
}

// A login loses its right in three ways: by a newer login, by a change of account before the
// service answers, and by a change before the service is even asked. Only "second" may get through
// to httpLogin.
TEST_F(Channels, WhoLoggedInLastPlays) {
  std::vector<std::string> let;
  on("android_mumayi");
  auto link = third->httpLogin.connect([&](auto& reply, bool) { let.push_back(reply["uid"].text()); });
  const auto reply = [](const char* uid) { return fmt::format(R"({{"error":0,"uid":"{}","sig":"s"}})", uid); };
  // No time passes after this callback, so its request and that of the next login are both open at
  // once. The reply to the older one comes first and must be dropped.
  third->callBack("mumayiLoginStrCallBack", answerFor(channel()));
  logIn(answerFor(channel()));
  service->answer(reply("first"));
  service->answer(reply("second"));
  bool allowed = false;
  auto button = third->enterAllowed.connect([&](bool on) { allowed = on; });
  logIn(answerFor(channel()));
  EXPECT_FALSE(allowed);
  // The change lets the player enter again without waiting for the reply. When "third" arrives
  // afterwards, it must log nobody in.
  third->callBack("mumayiChangeAccount");  // before the service has answered
  EXPECT_TRUE(allowed);
  service->answer(reply("third"));
  EXPECT_THAT(let, ElementsAre("second"));
  third->callBack("mumayiLoginStrCallBack", answerFor(channel()));
  // The wait after the login callback is still running, so the change has to stop the request
  // itself: 3.2 seconds later nothing has been asked.
  third->callBack("mumayiChangeAccount");  // before it was even asked
  pass(3.2);
  EXPECT_TRUE(allowed);
  EXPECT_THAT(service->asked, IsEmpty());
}

TEST_F(Channels, WhoComesNextMayBeQuickerThanTheStartScreen) {
  for (auto key : {kCCB_MainPanel, kCCB_LoadGamePanel}) screen<Screen>(key, "<layout/>");
  on("android_mumayi");
  gameUI().add(kCCB_MainPanel);
  third->callBack("mumayiChangeAccount");
  // The next player's login comes one second after the change. Going back to the start screen ends
  // the old login but must not take the new one with it: the screen is open and one request is
  // waiting.
  pass(1);
  logIn(answerFor(channel()));
  EXPECT_TRUE(gameUI().get(kCCB_LoadGamePanel));
  EXPECT_EQ(service->asked.size(), 1u);
}

// While an order waits for its reply, another thirdCharge is ignored. A reply without a billno or
// a whole amount above zero leads to no payment, so 0 and 3.5 are refused just like a missing
// amount, but it makes room for the next order.
TEST_F(Channels, NoPaymentWithoutASoundOrderAndNeverTwo) {
  on("android_ves_bt73fen");
  const Order order{"P", "", ChargeType::diamonds, 3000, 9000};
  for (auto reply : {"", "no JSON", "{}", R"({"amount":30})", R"({"billno":"b"})", R"({"amount":0,"billno":"b"})",
                     R"({"amount":3.5,"billno":"b"})"}) {
    third->thirdCharge(order);
    third->thirdCharge(order);
    // One request for two calls. From the second round on it also proves that the bad reply before
    // it has released the order, or there would be none.
    ASSERT_EQ(service->asked.size(), 1u) << reply;
    service->answer(reply);
    EXPECT_THAT(sdk->calls, IsEmpty()) << reply;
  }
  third->thirdCharge(order);
  service->answer(R"({"amount":30,"billno":"b"})");
  EXPECT_EQ(sdk->calls.size(), 1u);
}

TEST_F(Channels, AnAmountMayBeAText) {
  on("android_tencent");
  const std::pair<const char*, const char*> cases[] = {{R"("6")", "6"}, {R"("6.00")", "6.00"}, {"6.0", "6"}};
  for (auto [amount, told] : cases) {
    third->thirdCharge({"P", "", ChargeType::diamonds, 600, 60});
    service->answer(fmt::format(R"({{"amount":{},"billno":"b"}})", amount));
    EXPECT_THAT(last(), StartsWith("exchangeGoods|6|")) << amount;
    // With this callback the SDK says that the payment is made, and the channel then reports it to
    // the payment service. Here the fields are numbers instead of texts.
    third->callBack("tencentExchangeGoodsCallback",
                    R"({"openid":1,"openkey":1,"pay_token":1,"appid":1,"pf":1,"pfkey":1,"zoneid":1,"platform":1})");
    // The & closes the value; without it, money=6 would also be found in money=6.00.
    EXPECT_THAT(service->answer("{}").url, HasSubstr(fmt::format("money={}&", told))) << "the service's own words";
  }
}

// playerLeft() ends the wait that would block a second order, hence two requests. The late reply
// to the first belongs to someone who has gone and must not open a payment for the next player.
TEST_F(Channels, AnOrderEndsWithItsPlayer) {
  on("android_ves_bt73fen");
  const Order order{"P", "", ChargeType::diamonds, 3000, 9000};
  third->thirdCharge(order);
  dataCenter().playerLeft();
  third->thirdCharge(order);  // the next one's
  ASSERT_EQ(service->asked.size(), 2u);
  service->answer(R"({"amount":30,"billno":"first"})");
  EXPECT_THAT(sdk->calls, IsEmpty());
  service->answer(R"({"amount":30,"billno":"second"})");
  EXPECT_THAT(last(), HasSubstr("second"));
}

// The SDK's answer comes 16 seconds after the loading screen went up, and the service stays
// silent. The screen must be there for 17 seconds more, so a time limit on it has to count from
// the answer, not from thirdShowLogin.
TEST_F(Channels, ABusyLoginIsSeenHoweverLongThePlayerTook) {
  on("android_ves_bt73fen");
  third->thirdShowLogin();
  pass(16);
  // Called directly, because logIn would let 3.2 seconds go by without a look at the screen.
  third->callBack(std::string(channel().prefix) + "LoginStrCallBack", answerFor(channel()));
  for (int second = 0; second < 17; ++second) {
    pass(1);
    EXPECT_TRUE(gameUI().get(kCCB_SmallLoading2)) << second;
  }
}

// 3000 and 300 are also the numbers of a 30 yuan diamond pack, so they cannot tell the two apart.
// For diamonds the table above expects 12, yinhe_30, trbnolf_30 and 11237; a month card must give
// 17, yinhe_yueka, trbnolf_yueka and 11236.
TEST_F(Channels, AMonthCardIsNeverSoldAsDiamonds) {
  const std::pair<std::string_view, const char*> cases[] = {{"ios_appstore", "|17|"},
                                                            {"ios_ves_yinhe", "yinhe_yueka|"},
                                                            {"ios_ves_anqu", "trbnolf_yueka|"},
                                                            {"android_lenovo", "11236"},
                                                            {"android_ves_bt73fen", "|月卡|"}};
  for (auto& [key, ware] : cases) {
    on(key, GAME_NUM_VESTRIN).thirdCharge({"购买月卡", "", ChargeType::monthCard, 3000, 300});
    service->answer(R"({"amount":30,"billno":"b"})");
    EXPECT_THAT(last(), HasSubstr(ware)) << key;
  }
}

// The stored list keeps only the amount and the order number. The openid, keys and tokens must
// come from the SDK again, so a report can be repeated only when a later login brings payData.
TEST_F(Channels, AnUnreportedPaymentWaitsForTheNextLogin) {
  constexpr auto data =
      R"({"openid":"o","openkey":"k","pay_token":"t","appid":"a","pf":"p","pfkey":"f","zoneid":"1","platform":2})";
  on("android_tencent").thirdCharge({"P", "", ChargeType::diamonds, 600, 60});
  service->answer(R"({"amount":6,"billno":"b1"})");
  third->callBack("tencentExchangeGoodsCallback", data);
  EXPECT_EQ(
      service->answer("error", 500).url,
      "pay:/chongzhi/tencent/"
      "tencentNotify.php?openid=o&openkey=k&pay_token=t&appid=a&pf=p&pfkey=f&zoneid=1&money=6&billno=b1&platform=2");
  const auto stored = [] { return localStorage().getStringForKey("faildpaylist"); };
  EXPECT_EQ(stored(), R"([{"money":6,"billno":"b1"}])");
  logIn(answerFor(channel()));  // without payment data: nothing can be sent, nothing is lost
  EXPECT_EQ(service->asked.size(), 1u);
  service->answer("");
  EXPECT_EQ(stored(), R"([{"money":6,"billno":"b1"}])");
  // payData is a JSON text inside the SDK's JSON. The login request is answered first, with
  // nothing, and the old report goes out all the same, so it does not depend on the login's
  // success.
  logIn(Json::parse(answerFor(channel()))->set("payData", data).dump());
  service->answer("");
  EXPECT_THAT(service->answer("{}").url, HasSubstr("billno=b1"));
  EXPECT_EQ(stored(), "[]");
}

TEST_F(Channels, AStorePurchaseIsFinishedOnlyWhenItHasBeenHeard) {
  on("ios_appstore");
  Store store;
  // Two orders are open at once. A transaction names its product, not its order, so the product
  // has to lead back to b1 although b2 was placed later.
  store.purchaseProduct({"com.varnok.pallimore.appstore_30", "b1", ChargeType::diamonds, 3000, 300});
  store.purchaseProduct({"com.varnok.pallimore.appstore_6", "b2", ChargeType::diamonds, 600, 60});
  const Transaction paid{
      .state = "purchased", .id = "t1", .product = "com.varnok.pallimore.appstore_30", .receipt = "r"};
  // After the 500 the transaction stays unfinished and can be delivered again. The 200 of the
  // second round finishes it.
  for (int status : {500, 200}) {
    till->deliver(paid);
    till->deliver(paid);  // while the first is being reported
    ASSERT_EQ(service->asked.size(), 1u);
    EXPECT_THAT(till->finished, IsEmpty());
    const auto fields = service->answer("{}", status).fields;
    const Http::Fields expected = {
        {"receipt", "r"},         {"rmb", "30"},       {"billno", "b1"},   {"account", "acc"},
        {"transaction_id", "t1"}, {"chargeType", "2"}, {"playerUID", "7"}, {"sandBoxFlag", "1"}};
    // In the second round the account is already "somebody else", yet the fields must still say
    // acc: a purchase stays with the account it was made for.
    EXPECT_EQ(fields, expected);
    EXPECT_EQ(localStorage().getStringForKey("t1"), "7");
    dataCenter().account = "somebody else";
  }
  // Delivered four times, finished once.
  EXPECT_THAT(till->finished, ElementsAre("t1"));
}

// A player who leaves, or is made to: what is open then, whether he is logged in still, and what the SDK is asked for.
TEST_F(Channels, EachLeavesItsAccountInItsOwnWay) {
  struct Main : Screen {
    using Screen::Screen;
    InFights inFights() const override { return InFights::hides; }
  };
  screen<Main>(kCCB_MainPanel, "<layout/>");
  for (auto key : {kCCB_LoadGamePanel, kCCB_SystemSetPanel}) screen<Screen>(key, "<layout/>");
  // In the results, main is a main panel in sight, hidden one that is there but not visible, in a
  // login flag still set, cut a lost connection and restart a call of third->restart; SDK calls
  // come last. So "start cut" means: start screen open, main panel gone, logged out, disconnected.
  const struct {
    std::string_view key, event;  // "change" is the button in the settings
    const char *inGame, *atStart;
  } cases[] = {
      {"ios_ves_quick", "LogOffCallBack", "start cut", "start"},
      {"ios_ves_anqu", "LogOffCallBack", "start cut", "start"},
      {"ios_ves_yinhe", "change", "start cut", "start"},
      {"ios_ves_yinhe", "LoginStrCallBack", "start cut",
       "main start in"},  // the settings are open: he logs off; else he logs in
      {"ios_ves_jikefu", "change", "start cut", "start hidden"},
      {"ios_haima", "LogOffCallBack", "start hidden cut", "start hidden cut"},
      {"ios_appstore", "LogOffCallBack", "start cut", "start cut"},
      {"android_360", "change", "start hidden cut changeAccountSDK", "start hidden cut changeAccountSDK"},
      {"android_UC", "ChangeAccount", "start hidden cut changeAccountSDK", "start hidden cut changeAccountSDK"},
      {"android_mumayi", "ChangeAccount", "start hidden cut", "start hidden cut"},
      {"android_baidu", "ChangeAccount 1", "main in restart", "main start in restart"},
      {"android_baidu", "ChangeAccount", "main", "main start"},
      {"android_4399", "ChangeAccount", "main in restart", "main start in restart"},
      {"android_ves_tencent", "change", "main in restartGame", "main start in restartGame"},
      {"android_ves_bt", "change", "main in logout", "main start in logout"},
      {"android_huawei", "change", "main in", "main start in"},
  };
  for (auto& c : cases) {
    for (bool atStart : {false, true}) {
      SCOPED_TRACE(fmt::format("{} {} {}", c.key, c.event, atStart));
      // The flag is set by hand, so each round begins as if the player had logged in.
      on(c.key, GAME_NUM_VESTRIN).thirdLoginFlag = true;
      bool cut = false, again = false;
      client.connect([](auto) {});
      auto link = client.cut.connect([&] { cut = true; });
      // Notes the restart instead of carrying it out.
      third->restart = [&] { again = true; };
      sdk->calls.clear();
      gameUI().add(kCCB_MainPanel);
      gameUI().add(atStart ? kCCB_LoadGamePanel : kCCB_SystemSetPanel);
      // The part before the space names the callback; with a space, the callback also gets the
      // argument "1". For android_baidu that decides between a restart and no change at all.
      const auto space = c.event.find(' ');
      if (c.event == "change") third->thirdChangeAccount();
      else
        third->callBack(std::string(channel().prefix) + std::string(c.event.substr(0, space)),
                        space == c.event.npos ? std::nullopt : std::optional<std::string>("1"));
      pass(3.2);
      std::string left;
      const auto* main = gameUI().get(kCCB_MainPanel);
      if (main && main->node().visible()) left += " main";
      if (gameUI().get(kCCB_LoadGamePanel)) left += " start";
      if (main && !main->node().visible()) left += " hidden";
      if (third->thirdLoginFlag) left += " in";
      if (cut) left += " cut";
      if (again) left += " restart";
      for (auto& call : sdk->calls) left += " " + call;
      // Each word was added with a space in front, so the first character is dropped.
      EXPECT_EQ(left.substr(1), atStart ? c.atStart : c.inGame);
      // The screens outlive on(), so they are closed here or they would count in the next round.
      gameUI().clear(true);
    }
  }
}

TEST_F(Channels, TheBackKeyAsksTheSdkOrIsPressedTwice) {
  screen<Screen>(kCCB_RechargeWebViewPanel, "<layout/>");
  on("android_ves_bt73fen");
  gameUI().add(kCCB_RechargeWebViewPanel);
  third->thirdExitGame();  // closes the page, no more
  pass(0.1);
  EXPECT_FALSE(gameUI().get(kCCB_RechargeWebViewPanel));
  EXPECT_THAT(sdk->calls, IsEmpty());
  // With no page open the SDK is asked. Its callback then brings the player's choice: "0" stays,
  // "1" ends the game.
  third->thirdExitGame();
  EXPECT_EQ(last(), "quitGameSDK");
  third->callBack("vesbt73fenQuitGameCallBack", "0");
  EXPECT_FALSE(platform().exitStatus);
  third->callBack("vesbt73fenQuitGameCallBack", "1");
  // exitStatus is an optional, so what counts is that it is set, whatever its value. The exchange
  // empties it for the second half.
  EXPECT_TRUE(std::exchange(platform().exitStatus, {}));

  // Here two presses close together end the game. After 3 seconds the first press no longer counts
  // and the next one is a first press again; 1 second after that, another one is in time.
  on("android_tencent").thirdExitGame();
  pass(3);
  third->thirdExitGame();  // too late: he is told again
  EXPECT_FALSE(platform().exitStatus);
  pass(1);
  third->thirdExitGame();
  EXPECT_TRUE(std::exchange(platform().exitStatus, {}));
}

}  // namespace
