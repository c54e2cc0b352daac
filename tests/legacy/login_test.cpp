// The older login screen and the notices that come round.
#include "../features/fixture.h"
#include "channel.h"
#include "control.h"
#include "edit_box.h"
#include "http.h"
#include "LogoPanel.h"
#include "keys.h"
#include "local_notices.h"
#include "old_login.h"
#include "ui_keys.h"

using namespace legacy;

namespace {

struct OldLogin : RoomTest {
  // Stands in for the network: it notes the address and keeps the latest callback, and a test
  // plays the server by calling fn. Nothing is answered by itself.
  struct Web : Http {
    std::vector<std::string> asked;
    Fn fn;
    bool get(const std::string& url, Fn f, double) override {
      asked.push_back(url);
      fn = std::move(f);
      return true;
    }
    // Handled as a get, so asked counts both kinds in the order they were made. The fields are
    // dropped and can't be checked here.
    bool post(const std::string& url, const Fields&, Fn f, double) override { return get(url, std::move(f), 0); }
  };
  std::shared_ptr<Web> web = std::make_shared<Web>();
  OldLogin() { setHttp(web); }
  // The connection is shared by the whole program, so it is taken away again, or later tests would
  // ask this one.
  ~OldLogin() override { setHttp(nullptr); }
  void type(const std::string& account, const std::string& password) {
    at(kCCB_NewLoginPanel).ui.get<EditBox>("account").setText(account);
    at(kCCB_NewLoginPanel).ui.get<EditBox>("psw").setText(password);
  }
};

TEST_F(OldLogin, OnePairOfFieldsLogsInAndRegisters) {
  gameUI().add(kCCB_NewLoginPanel);
  pass(3);
  // Without an account nothing is asked. In the next try the spaces around the name are cut off,
  // and the trimmed form is what gets stored.
  type("", "x");
  tap("登录");
  EXPECT_TRUE(web->asked.empty());
  type("  seadog1 ", "secret1");
  tap("登录");
  ASSERT_EQ(web->asked.size(), 1u);
  EXPECT_EQ(localStorage().getStringForKey(kStorageAccount), "seadog1");  // before the answer

  tap("注册账号");
  EXPECT_FALSE(shown("登录"));
  // A name that starts with a digit is turned down on the spot, so the count of requests stays at
  // 1.
  type("1dog", "secret1");
  tap("注册");
  EXPECT_TRUE(shown("账号只能由字母开头的字母或数字组成"));
  EXPECT_EQ(web->asked.size(), 1u);
  tap("确定");
  pass(0.5);
  type("seadog2", "secret2");
  tap("注册");
  EXPECT_EQ(web->asked.size(), 2u);
  // Error 2 is the server's word for a name already in use.
  web->fn({.state = HttpResult::completed, .status = 200, .body = R"({"error":2})"});
  director.step(0.05);
  EXPECT_TRUE(shown("用户名已存在"));
  tap("确定");
  pass(0.5);
  tap("返回");
  // Going back restores the stored name. The refused seadog2 was never kept.
  EXPECT_EQ(at(kCCB_NewLoginPanel).ui.get<EditBox>("account").text(), "seadog1");
}

TEST_F(OldLogin, TheServersVersionComesBeforeTheLogin) {
  connect();
  // The qualifier is needed because the fixture has the same name as the class it tests and would
  // be found first.
  auto& login = room<legacy::OldLogin>();
  login.reqVersion();
  ASSERT_TRUE(sent<VersionRequestMessage>());
  answer(VersionResultMessage());
  EXPECT_TRUE(sent<LoginRequestMessage>());
  // State 1 leaves the player where he is, free to try again. State 0 accepts the name and the
  // loading of the player follows.
  for (int state : {1, 0}) {  // the first name is taken
    login.chooseNameRequest("洛帆");
    EXPECT_EQ(sent<ChooseNameRequestMessage>()->name(), "洛帆");
    ChooseNameResultMessage told;
    told.set_state(state);
    answer(told);
  }
  EXPECT_EQ(next().id, messageId<LoadPlayerRequestMessage>());
}

TEST_F(OldLogin, ADeviceRegistersOnce) {
  auto& login = room<legacy::OldLogin>();
  // Success of the first request leads straight to a second, at another address. The later call
  // goes to that second address directly, so three requests are made in all and registering isn't
  // repeated.
  login.onGuestRegister();
  web->fn({.state = HttpResult::completed, .status = 200, .body = R"({"error":0})"});
  login.onGuestRegister();
  ASSERT_EQ(web->asked.size(), 3u);
  EXPECT_NE(web->asked[0], web->asked[1]);
  EXPECT_EQ(web->asked[1], web->asked[2]);
}

TEST(Notices, AreForTheirHoursAndPlayers) {
  // The time is hours and minutes in one number, 2130 for 21:30. Both ends of a range count, "~"
  // works like "-", and a range that runs past midnight, such as 23:00-22:00, never fits. A single
  // number must match exactly, given as number or text, and a condition left out lets everybody
  // through.
  const NoticeMoment now{.time = 2130, .channel = 5, .level = 30, .vip = 2};
  const struct {
    const char* entry;
    bool fits;
  } cases[] = {{"{}", true},
               {R"({"time":"09:00-21:30"})", true},
               {R"({"time":"9:00~21:29"})", false},
               {R"({"time":"22:00-23:00"})", false},
               {R"({"time":"23:00-22:00"})", false},
               {R"({"time":"always"})", false},
               {R"({"channel":5})", true},
               {R"({"channel":"6"})", false},
               {R"({"level":"30-40"})", true},
               {R"({"level":"20-30"})", true},
               {R"({"level":"31-40"})", false},
               {R"({"level":30})", true},
               {R"({"level":"29"})", false},
               {R"({"vip":"2"})", true},
               {R"({"vip":"3-9"})", false},
               {R"({"vip":""})", false}};
  for (auto& c : cases) EXPECT_EQ(noticeFits(Json::parse(c.entry).value(), now), c.fits) << c.entry;
}

TEST_F(OldLogin, NoticesComeRound) {
  LocalNoticeManager notices;
  std::vector<std::string> told;
  const auto heard = notices.addLocalNotice.connect([&](auto& text) { told.push_back(text); });
  notices.init();
  ASSERT_EQ(web->asked.size(), 1u);
  web->fn({.state = HttpResult::completed,
           .status = 200,
           .body = R"({"notice":[{"content":"一"},{"content":"二","level":"99"},{"content":"三","vip":"15"}]})"});
  // The first notice is due between 149 and 151 seconds, so the wait is checked from both sides.
  pass(149);
  EXPECT_TRUE(told.empty());
  pass(2);
  EXPECT_THAT(told, testing::ElementsAre("[公告]:一"));
  notices.pickOne();  // neither of the others fits: the round ends
  EXPECT_EQ(told.size(), 1u);
  // In a battle the call tells nothing. After it a new round begins, and the one notice that fits
  // is told a second time.
  notices.isBattle = [] { return true; };
  notices.pickOne();
  notices.isBattle = [] { return false; };
  notices.pickOne();
  EXPECT_EQ(told.size(), 2u);
}

TEST_F(OldLogin, TheLogoLeadsToTheStartScreen) {
  gameUI().openOrGet<LogoPanel>().showHttpFailed();
  // The logo gives way between 2.8 and 3.2 seconds. The failure reported at the start is still
  // shown when the next screen is up.
  pass(2.8);
  EXPECT_FALSE(gameUI().get(kCCB_LoadGamePanel));
  pass(0.4);
  EXPECT_FALSE(gameUI().get(kCCB_LogoPanel));
  EXPECT_TRUE(gameUI().get(kCCB_LoadGamePanel));
  EXPECT_TRUE(shown("更新失败，请检查网络设置!"));
}

}  // namespace
