/*
 * Checks the key-value store that is kept in settings.json. Several tests play a restart by
 * destroying one LocalStorage and building another over the same folder, so a value read from the
 * second must have come from disk. Device supplies that folder, the frames that let delayed writes
 * happen, and the platform signals. The last test also changes the shared build(), which decides
 * whose account the store sees.
 */
#include "local_storage.h"

#include <sys/stat.h>

#include "build.h"
#include "device.h"
#include "platform.h"

using testing::HasSubstr;
using testing::Not;

struct LocalStorageTest : Device {
  std::string settings() { return files().readWritable("settings.json").value_or(""); }
};

TEST_F(LocalStorageTest, ValuesSurviveARestart) {
  // The second text is not valid UTF-8. Nothing asks for it back, but it must not cost the other
  // values their place in the file.
  const std::string odd = "引号\"\\\n\x01", broken = "\xff\xfe";
  {
    LocalStorage storage;
    EXPECT_EQ(storage.getFloatForKey("bgMusicValue", 10), 10);
    EXPECT_EQ(storage.getStringForKey("heroshow", "-1"), "-1");
    storage.setStringForKey("odd", odd);
    storage.setStringForKey("broken", broken);
    storage.setBoolForKey("flag", true);
    storage.setIntForKey("zero", 0);
    // Needs a double: a 32-bit float has 24 significant bits and would round the last digits away.
    storage.setFloatForKey("backgroundTime_", 1700000000123.0);
    storage.setFloatForKey("effectValue", 0.1);
  }
  LocalStorage storage;
  EXPECT_EQ(storage.getStringForKey("odd"), odd);
  EXPECT_TRUE(storage.getBoolForKey("flag"));
  EXPECT_EQ(storage.getIntForKey("zero", 7), 0);
  EXPECT_EQ(storage.getFloatForKey("backgroundTime_"), 1700000000123.0);
  EXPECT_EQ(storage.getFloatForKey("effectValue"), 0.1);
}

TEST_F(LocalStorageTest, WritesReachTheDiskSoonAndBeforeTheBackground) {
  LocalStorage storage;
  storage.setIntForKey("autoLoginflag", 1);
  EXPECT_EQ(settings(), "");
  frames(31);
  EXPECT_THAT(settings(), HasSubstr("autoLoginflag"));
  // No frame runs between this and the background signal, so only the signal can have brought it
  // to disk.
  storage.setStringForKey("captain_flag", "x");
  platform().enterBackground();
  EXPECT_THAT(settings(), HasSubstr("captain_flag"));
}

TEST_F(LocalStorageTest, ABrokenFileIsSetAsideAndSaid) {
  // Cut off, empty, and valid JSON whose top is a list rather than an object.
  for (auto text : {"{\"kAccount\": \"a", "", "[1]"}) {
    put("own/settings.json", text);
    logging::clearRecent();
    LocalStorage storage;
    EXPECT_EQ(storage.getStringForKey(kStorageAccount), "");
    EXPECT_EQ(files().readWritable("settings.json.broken"), text);
    EXPECT_THAT(logging::recent(), testing::ElementsAre(HasSubstr("set aside")));
  }
}

TEST_F(LocalStorageTest, ThePasswordIsNowhereToBeRead) {
  const std::string password = "correct horse 海盗";
  put("own/settings.json",
      "{\"kPassword\":\"" + password + "\",\"kAccount\":\"jack\"}");  // from before it was protected
  EXPECT_EQ(LocalStorage().getStringForKey(kStoragePassword), password);
  for (int start = 0; start < 2; ++start) {
    // The first round reads what the start above left behind, the second what setStringForKey
    // stored at the end of the first.
    LocalStorage storage;
    EXPECT_EQ(storage.getStringForKey(kStoragePassword), password);
    EXPECT_EQ(storage.getStringForKey(kStorageAccount), "jack");
    for (auto& file : std::filesystem::directory_iterator(root / "own")) {
      struct stat info {};
      stat(file.path().c_str(), &info);
      EXPECT_EQ(info.st_mode & 0777, 0600u) << file;
      EXPECT_THAT(files().readWritable(file.path().filename().string()).value(), Not(HasSubstr(password))) << file;
    }
    storage.setStringForKey(kStoragePassword, password);
  }
  // Without the key the password reads as empty rather than as garbage.
  files().remove("installation.key");  // copied to another machine without it
  EXPECT_EQ(LocalStorage().getStringForKey(kStoragePassword), "");
}

TEST_F(LocalStorageTest, EachServiceAndChannelHasAnAccountOfItsOwn) {
  const Build before = build();
  const auto at = [](const char* host, const char* channel) {
    build().accountHost = host;
    build().CONS_CHANNEL_NAME = channel;
  };
  const std::pair<const char*, const char*> places[] = {
      {"http://127.0.0.1:4001", "android"}, {"http://127.0.0.1:4002", "android_360"}, {"https://sea.example", "android"}};
  for (auto& [host, channel] : places) {
    at(host, channel);
    LocalStorage storage;
    EXPECT_EQ(storage.getStringForKey(kStorageAccount), "");
    EXPECT_EQ(storage.getStringForKey(kStoragePassword), "");
    storage.setStringForKey(kStorageAccount, std::string(host) + channel);
    storage.setStringForKey(kStoragePassword, channel);
  }
  for (auto& [host, channel] : places) {
    at(host, channel);
    LocalStorage storage;
    EXPECT_EQ(storage.getStringForKey(kStorageAccount), std::string(host) + channel);
    EXPECT_EQ(storage.getStringForKey(kStoragePassword), channel);
  }
  at("http://127.0.0.1:5999", "android");  // the practice server has another port each time
  EXPECT_EQ(LocalStorage().getStringForKey(kStorageAccount), "http://127.0.0.1:4001android");
  // The build is shared by the whole program, so later tests would otherwise see the last host and
  // channel.
  build() = before;
}
