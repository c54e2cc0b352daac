#include "game.h"

#include <thread>

#include "clock.h"
#include "control.h"
#include "device.h"
#include "fixtures.h"
#include "local_storage.h"
#include "login/LoginClr.h"
#include "program.h"
#include "sdk.h"
#include "server/practice.h"
#include "ui_keys.h"

namespace {

// The whole program on the built content, with a finger on the screen.
struct GameTest : testing::Test {
  const std::filesystem::path own = freshFolder();
  std::shared_ptr<TestClock> clock = std::make_shared<TestClock>();
  std::shared_ptr<FakeHttp> service = std::make_shared<FakeHttp>();
  std::optional<Director> director;
  std::optional<LocalStorage> storage;
  Connection polling;

  GameTest() {
    files().init(std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "content", own);
    Layout::forgetFiles();
    setWallClock(clock);
    setHttp(service);
    build().setServer("https://services");
    director.emplace(Size{640, 960});
    polling = director->pollEachFrame([] { http().poll(); });
    storage.emplace();
  }
  ~GameTest() override {
    storage.reset();
    polling.stop();
    director.reset();
    setHttp(nullptr);
    setWallClock(nullptr);
    build() = Build();
    channel() = Channel(build());
    std::filesystem::remove_all(own);
  }
  void pass(double seconds) {
    for (double t = 0; t < seconds; t += 0.05) director->step(0.05);
  }
};

std::string shownText(Node& node, const std::string& part) {
  auto* label = dynamic_cast<Label*>(&node);
  if (label && label->text().find(part) != std::string::npos) return label->text();
  for (auto& child : node.children())
    if (auto text = child->visible() ? shownText(*child, part) : ""; !text.empty()) return text;
  return "";
}

TEST_F(GameTest, AFailedUpdateIsSaidAndANewAppAskedFor) {
  const struct {
    Launched launched;
    std::string text, none;
  } cases[] = {
      {{"-1", false, "code:1 file:flist"}, "更新失败，请检查网络设置!\ncode:1 file:flist", "需要安装"},
      {{"-1", true}, "需要安装新版本，是否前往？", "更新失败"},
      {{"1.0"}, "", "更新失败"},
  };
  for (auto& c : cases) {
    Game game;
    game.startup(c.launched);
    pass(0.1);
    EXPECT_EQ(dataCenter().version, c.launched.version);
    EXPECT_EQ(shownText(*director->scene(), c.text.substr(0, 12)).substr(0, c.text.size()), c.text);
    EXPECT_EQ(shownText(*director->scene(), c.none), "");
  }
}

// How often the reconnection asks the services, and whether the link is given up, after an absence.
TEST_F(GameTest, OnlyALongAbsenceTakesTheConnectionUpAnew) {
  const struct {
    std::string name, channel;
    int seconds;
    bool startScreen, anew;
  } cases[] = {
      {"59 seconds", "android", 59, false, false},
      {"a minute", "android", 60, false, true},
      {"on the start screen", "android", 600, true, false},
      {"a channel that cares for it", "android_ves_quick", 600, false, false},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    build().set("CONS_CHANNEL_NAME", c.channel);
    channel() = Channel(build());
    Game game;
    if (c.startScreen) gameUI().add(kCCB_LoadGamePanel);
    service->asked.clear();
    int cuts = 0;
    auto cut = client().cut.connect([&] { ++cuts; });
    platform().enterBackground();
    clock->time += c.seconds;
    platform().enterForeground();
    EXPECT_EQ(cuts, c.anew);
    EXPECT_EQ(std::ranges::count(service->asked, "https://services/connect/hello"), c.anew);
  }
}

TEST_F(GameTest, APlayerWithoutServicesIsAskedAgainAndAgain) {
  Game game;
  game.reconnect();
  for (int i = 0; i < 3; ++i) {
    pass(0.1);
    EXPECT_NE(shownText(*director->scene(), "请尝试重新连接"), "");
    EXPECT_FALSE(gameUI().get(kCCB_SmallLoading2));
    auto* cancel = dynamic_cast<Button*>(director->scene()->find("cancelMBn"));
    ASSERT_TRUE(cancel);
    cancel->tap();
    EXPECT_TRUE(gameUI().get(kCCB_SmallLoading2));
  }
}

// QQ and WeChat players choose their account in the phone's own software.
TEST_F(GameTest, AnAccountTakenElsewhereIsChosenAnewWhereItsChannelWants) {
  struct Sdk : ChannelSdk {
    std::string asked;
    std::optional<int> call(const std::string&, const std::string& method, const std::vector<Value>&) override {
      asked = method;
      return 0;
    }
  };
  const struct {
    const char *channel, *text, *asked;
  } cases[] = {{"android_ves_tencent", kLoggedInElsewhere, "restartGame"},
               {"android_ves_tencent", "the link is lost", ""},
               {"android", kLoggedInElsewhere, ""}};
  for (auto& c : cases) {
    build().set("CONS_CHANNEL_NAME", c.channel);
    channel() = Channel(build());
    const auto sdk = std::make_shared<Sdk>();
    setChannelSdk(sdk);
    Game game;
    client().screens.askReconnect(c.text);
    dynamic_cast<Button&>(*director->scene()->find("sureMBn")).tap();
    EXPECT_EQ(sdk->asked, c.asked) << c.channel << c.text;
    EXPECT_EQ(gameUI().get(kCCB_LoadGamePanel) == nullptr, sdk->asked != "");
    setChannelSdk(nullptr);
  }
}

TEST_F(GameTest, WhoCantConnectIsOfferedAnotherTryUnlessTheStartScreenDoes) {
  for (const bool startScreen : {true, false}) {
    Game game;
    if (startScreen) gameUI().add(kCCB_LoadGamePanel);
    client().connect("", 0);
    EXPECT_NE(shownText(*director->scene(), "无法连接服务器"), "");
    for (auto& child : gameUI().container().children())
      if (auto* sure = dynamic_cast<Button*>(child->find("button2MBn"))) sure->tap();
    EXPECT_EQ(shownText(*director->scene(), "请尝试重新连接").empty(), startScreen);
  }
}

TEST_F(GameTest, RestartsFromATouchLeaveNothingOver) {
  Program program;
  std::vector<Director::Counts> counts;
  const auto listeners = [] { return platform().enterBackground.count() + platform().enterForeground.count(); };
  std::set<size_t> listening;
  for (int i = 0; i < 10; ++i) {
    pass(6);
    ASSERT_TRUE(Game::exists() && gameUI().get(kCCB_LoadGamePanel));
    counts.push_back(director->counts());
    listening.insert(listeners());
    auto& button = director->scene()->add<Button>();
    button.setSize({640, 960});
    button.setPosition(320, 480);
    button.onTap([&] {
      program.restart();
      program.restart();  // twice is once
    });
    director->touches.began({320, 480});
    director->touches.ended({320, 480});
    director->step(0.05);
    EXPECT_FALSE(Game::exists());
  }
  for (size_t i = 2; i < counts.size(); ++i) {
    EXPECT_EQ(counts[i].nodes, counts[1].nodes);
    EXPECT_EQ(counts[i].timers, counts[1].timers);
    EXPECT_EQ(counts[i].handlers, counts[1].handlers);
    EXPECT_EQ(counts[i].textures, counts[1].textures);
  }
  EXPECT_EQ(listening.size(), 1);
}

}  // namespace
