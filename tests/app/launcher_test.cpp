/*
 * Runs the launcher from its start up to the game in simulated time, with a fake HTTP service and
 * a recorder in place of the phone. The fixture installs both and gives the package a file list of
 * version 1.5. A test then chooses build settings, makes a Director and a Launcher and steps the
 * director until the launcher's callback comes or the time is up. What counts is the time that
 * took, the result handed over, the URLs asked and the calls to the platform.
 */
#include "launcher.h"

#include "device.h"
#include "sdk.h"

namespace {

// Stands in for the phone. It answers at once, so done has already run when init or a successful
// playIntroVideo returns.
struct Recorder : Platform {
  std::vector<std::string> calls;
  // What init reports. With "failed" instead the launcher never gets to the game, as the last test
  // shows.
  std::string answer = "successed";
  bool hasVideo = true;
  // Without a video it returns false, calls nothing back and records nothing; the launcher then
  // has to show something else.
  bool playIntroVideo(std::function<void()> done) override {
    if (hasVideo) {
      calls.push_back("video");
      done();
    }
    return hasVideo;
  }
  void init(std::function<void(const std::string&)> done) override {
    calls.push_back("init");
    done(answer);
  }
};

struct LauncherTest : Device {
  std::shared_ptr<FakeHttp> service = std::make_shared<FakeHttp>();
  std::shared_ptr<Recorder> phone = std::make_shared<Recorder>();
  LauncherTest() {
    setHttp(service);
    setPlatform(phone);
    // The same version as the service offers below, so a launcher that asks learns it is up to
    // date and never fetches a list.
    put(content / "res/flist", R"(return { version = "1.5", appVersion = 1, dirPaths = {}, fileInfoList = {} })");
  }
  // Both fakes were installed for the whole program, so they are taken out again before the next
  // test.
  ~LauncherTest() override {
    setHttp(nullptr);
    setPlatform(nullptr);
  }
};

TEST_F(LauncherTest, EveryKindOfBuildTakesItsRoad) {
  using Settings = std::vector<std::pair<std::string, std::string>>;
  const auto ok = FakeHttp::completed(200, R"({"tappVersion":"1.5","bigVersion":"1"})");
  // The expected seconds add up: Android and mac take 3.1, iOS 0.1, and a channel's logo 3 more,
  // which makes 6.1 for android_4399 and 3.1 for ios_haima. Where updates don't apply to a build
  // the version stays "0.0.0"; a build that merely has them switched off still reports the
  // package's 1.5.
  const struct {
    std::string name;
    Settings settings;
    HttpResult answer;
    double seconds;  // up to the game
    std::string version;
    bool needNewApp = false;
    // These are compared even when a case leaves them out: then nothing may have been asked or
    // called.
    std::vector<std::string> asked = {}, calls = {};
  } cases[] = {
      {"desktop", {{"platform", "mac"}}, ok, 3.1, "0.0.0"},
      {"phone without enciphered pictures", {{"platform", "android"}}, ok, 3.1, "0.0.0", true},
      {"phone",
       {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}},
       ok,
       3.1,
       "1.5",
       false,
       {"data_android/packed_ves_bt73fen_2/version"}},
      {"channel with a logo", {{"platform", "android"}, {"CONS_CHANNEL_NAME", "android_4399"}}, ok, 6.1, "0.0.0", true},
      {"iOS",
       {{"platform", "ios"}, {"PNG_ENCRYPT_FLAG", "1"}},
       ok,
       0.1,
       "1.5",
       false,
       {"data_android/packed_ves_bt73fen_2/version"},
       {"init"}},
      {"iOS channel with a logo", {{"platform", "ios"}, {"CONS_CHANNEL_NAME", "ios_haima"}}, ok, 3.1, "0.0.0", true},
      {"App Store code",
       {{"platform", "ios"}, {"PNG_ENCRYPT_FLAG", "1"}, {"CONS_CHANNEL_NAME", "ios_appstore"}},
       ok,
       0.1,
       "1.5",
       false,
       {"data_android/packed_ves_bt73fen_2/version_appstore"},
       {"init"}},
      {"test build",
       {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}, {"DEBUG_IS_LAN", "1"}},
       ok,
       3.1,
       "1.5",
       false,
       {"inner/data_android/packed_ves_bt73fen_2/version"}},
      {"no updates", {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}, {"DEBUG_NOT_UPDATE", "1"}}, ok, 3.1, "1.5"},
      {"edition with a video", {{"platform", "mac"}, {"GAME_NUM", "2"}}, ok, 3.1, "0.0.0", false, {}, {"video"}},
      {"no such page",
       {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}},
       FakeHttp::completed(404),
       3.1,
       "1.5",
       false,
       {"data_android/packed_ves_bt73fen_2/version"}},
      {"an answer that is none",
       {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}},
       FakeHttp::completed(200, "<html>"),
       3.1,
       "1.5",
       false,
       {"data_android/packed_ves_bt73fen_2/version"}},
      {"service out of reach",
       {{"platform", "android"}, {"PNG_ENCRYPT_FLAG", "1"}},
       {},
       3.1,
       "1.5",
       false,
       std::vector<std::string>(4, "data_android/packed_ves_bt73fen_2/version")},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    // A new Build drops the settings of the case before, the server among them, so that one is set
    // again.
    build() = Build();
    build().setServer("https://up");
    for (auto& [key, value] : c.settings) ASSERT_TRUE(build().set(key, value));
    service->asked.clear();
    phone->calls.clear();
    service->answer = [&](auto&) { return c.answer; };

    Director director({640, 960});
    // Each step of the director also polls HTTP, so answers arrive while simulated time passes.
    auto polling = director.pollEachFrame([] { http().poll(); });
    std::vector<Launched> entered;
    Launcher launcher([&](auto& launched) { entered.push_back(launched); });
    double seconds = 0;
    // At most 10 simulated seconds. A launcher that hangs ends the loop too and then fails the
    // check of the size, which also catches a callback that comes twice.
    for (; entered.empty() && seconds < 10; seconds += 0.05) director.step(0.05);
    ASSERT_EQ(entered.size(), 1);
    EXPECT_NEAR(seconds, c.seconds, 0.25);
    EXPECT_EQ(entered[0].version, c.version);
    EXPECT_EQ(entered[0].needNewApp, c.needNewApp);
    EXPECT_EQ(entered[0].httpError, "");
    for (auto& url : service->asked) url = url.substr(std::string("https://up/up/ves_bt73fen_qdhf/").size());
    // Order and repeats count: a service out of reach is asked for the same file four times, while
    // a 404 or a senseless answer is taken at the first try. In all three cases the game starts
    // with the package's version.
    EXPECT_EQ(service->asked, c.asked);
    EXPECT_EQ(phone->calls, c.calls);
  }
}

TEST_F(LauncherTest, WithoutAVideoAPaintedFilmComesFirst) {
  phone->hasVideo = false;
  build().set("GAME_NUM", "2");
  for (int taps : {0, 1, 4}) {
    Director director({640, 960});
    bool entered = false;
    Launcher launcher([&](auto&) { entered = true; });
    double seconds = 0;
    for (int tapped = 0; !entered && seconds < 30; seconds += 0.05) {
      director.step(0.05);
      // Taps once a second, the first time at 1 s, until the wanted number is reached.
      if (tapped == taps || seconds < tapped + 1) continue;
      director.touches.began({320, 480});
      director.touches.ended({320, 480});
      ++tapped;
    }
    // The film has four parts. One that is left alone lasts 4.5 seconds, and a tap ends one early.
    // With one tap that makes 1 + 4.5 * 3 + 3.1 = 17.6 seconds, with none 21.1 and with four 7.1.
    EXPECT_NEAR(seconds, taps + 4.5 * (4 - taps) + 3.1, 0.4) << taps;
  }
}

// An aggregator's build learns from its software which shop has sold it.
TEST_F(LauncherTest, TheShopDecidesWhichUpdatesAnAggregatorsBuildTakes) {
  // Gives the same answer to every call, whatever is asked; an empty shop stands for software that
  // has no answer.
  struct Sdk : ChannelSdk {
    std::optional<int> shop;
    std::optional<int> call(const std::string&, const std::string&, const std::vector<Value>&) override { return shop; }
  };
  const auto sdk = std::make_shared<Sdk>();
  setChannelSdk(sdk);
  for (auto& [key, value] :
       {std::pair{"platform", "ios"}, {"PNG_ENCRYPT_FLAG", "1"}, {"CONS_CHANNEL_NAME", "ios_ves_quick"}})
    build().set(key, value);
  // Only 35, or no answer at all, leads to version_appstore.
  const std::pair<std::optional<int>, std::string> cases[] = {
      {34, "/version"}, {35, "/version_appstore"}, {41, "/version"}, {{}, "/version_appstore"}};
  for (auto& [shop, file] : cases) {
    sdk->shop = shop;
    service->asked.clear();
    Director director({640, 960});
    Launcher launcher([](auto&) {});
    // Half a simulated second is enough for the launcher to ask; whether it reaches the game
    // doesn't matter here.
    for (int i = 0; i < 10; ++i) director.step(0.05);
    ASSERT_EQ(service->asked.size(), 1);
    EXPECT_TRUE(service->asked[0].ends_with(file)) << shop.value_or(0) << " " << service->asked[0];
  }
  // The fixture's destructor doesn't remove this one.
  setChannelSdk(nullptr);
}

TEST_F(LauncherTest, WaitsForAPlatformThatIsntReady) {
  build().set("platform", "ios");
  build().set("PNG_ENCRYPT_FLAG", "1");
  phone->answer = "failed";
  Director director({640, 960});
  bool entered = false;
  Launcher launcher([&](auto&) { entered = true; });
  // Twenty simulated seconds, where iOS with a ready platform needs 0.1. The service isn't asked
  // either, so the update waits for the platform too.
  for (int i = 0; i < 200; ++i) director.step(0.1);
  EXPECT_FALSE(entered);
  EXPECT_TRUE(service->asked.empty());
}

}  // namespace
