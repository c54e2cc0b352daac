/*
 * Runs whole updates and checks which files the game finds afterwards. The fixture lays out a
 * package with its list; start() then takes the launcher up to its callback in this process,
 * startAndKill() does so in a forked child, and seen() reads the outcome through files(). One test
 * uses a real server and kills the child at each change on disk in turn. The tests of Spoilt
 * answer from memory instead, so that single answers, versions and lists can be made wrong.
 */
#include "update.h"

#include <sys/prctl.h>
#include <sys/wait.h>

#include <thread>

#include "device.h"
#include "launcher.h"
#include "server/practice.h"

namespace {

namespace fs = std::filesystem;
using Version = std::map<std::string, std::string>;  // files and what is in them

// What the package holds, and two versions that the service has later. A file and a folder change places.
const Version kPackage{{"config/a.json", "a1"}, {"config/b.json", "b1"}, {"old/c.json", "c1"}};
// It changes a.json, keeps b.json, leaves out old/c.json and has an empty file. turn is a file
// here and a folder in the third version; with back it is the other way round.
const Version kSecond{{"config/a.json", "a2"}, {"config/b.json", "b1"}, {"new/deep/d.json", "d2"},
                      {"new/e.json", ""},      {"turn", "t2"},          {"back/in/x.json", "x2"}};
// config/b.json and back hold the same text and so have the same code: only their names tell them
// apart.
const Version kThird{{"config/a.json", "a3"},  {"config/b.json", "b3"}, {"new/deep/f.json", "f3"},
                     {"turn/in/y.json", "y3"}, {"turn/z.json", "z3"},   {"back", "b3"}};

// Writes a list as the launcher reads it: every folder on the way to a file, then the files with
// code and size. new/deep/d.json alone yields the folders new and new/deep.
std::string listOf(const std::string& number, const Version& version, int app = 1) {
  std::string dirs, files;
  // A set names each folder once and sorts a parent before what lies in it, new before new/deep.
  std::set<std::string> folders;
  for (auto& [name, text] : version)
    for (size_t at = name.find('/'); at != name.npos; at = name.find('/', at + 1)) folders.insert(name.substr(0, at));
  for (auto& dir : folders) dirs += fmt::format("{{ name = \"{}\" }},", dir);
  for (auto& [name, text] : version)
    files += fmt::format("{{ name = \"{}\", code = \"{}\", size = {} }},", name, fileCode(text), text.size());
  return fmt::format("return {{ version = \"{}\", appVersion = {}, dirPaths = {{{}}}, fileInfoList = {{{}}} }}", number,
                     app, dirs, files);
}

// The practice server in a process of its own: whoever forks must not have threads, since one of them could hold a lock
// at that moment.
struct ServerApart {
  pid_t process;
  int port = 0;
  explicit ServerApart(const fs::path& updates) {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    process = fork();
    if (!process) {
      // The server must not outlive a test program that dies before it comes to the destructor.
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      const PracticeServer server({.updates = updates});
      const int port = server.httpPort();
      // pause keeps the child and its server alive until the kill. _exit leaves without running
      // the exit handlers that the child has inherited from the test program.
      _exit(write(ends[1], &port, sizeof port) == sizeof port ? pause() : 1);
    }
    // As long as the parent held this end open too, the read below would wait for ever if the
    // child died without writing.
    close(ends[1]);
    // Blocks until the child has built its server and sent the port, so nobody connects too early.
    EXPECT_EQ(read(ends[0], &port, sizeof port), ssize_t(sizeof port));
    close(ends[0]);
  }
  ~ServerApart() {
    kill(process, SIGKILL);
    // Collects the killed child, which would otherwise stay behind as a zombie.
    waitpid(process, nullptr, 0);
  }
};

struct UpdateTest : Device {
  UpdateTest() {
    for (auto& [name, text] : kPackage) put(content / name, text);
    put(content / "res/flist", listOf("1", kPackage));
    // With these two settings the launcher looks for updates and spends no time on a logo.
    build().set("platform", "ios");
    build().set("PNG_ENCRYPT_FLAG", "1");
  }

  // What the game finds, also under names that only another version has.
  static Version seen() {
    // Asks for every name of the three versions, so what is left over from another one shows up as
    // well. An unreadable file is missing from the result, while an empty one such as new/e.json
    // is in it with an empty text.
    Version found;
    for (auto* version : {&kPackage, &kSecond, &kThird})
      for (auto& [name, text] : *version)
        if (auto here = files().read(name)) found[name] = *here;
    return found;
  }

  // The start of the program up to the game, in this process.
  static Launched start(
      const std::function<void()>& first = [] {}, const std::function<void()>& last = [] {}) {
    std::optional<Launched> launched;
    Director director({640, 960});
    auto polling = director.pollEachFrame([] { http().poll(); });
    // first runs before there is a launcher, and last when it has finished but still exists.
    first();
    Launcher launcher([&](auto& result) { launched = result; });
    // Real time, unlike the director's, because a real server answers at its own pace. When the
    // minute is over, the text returned as the version fits no expectation and so fails the test.
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!launched && std::chrono::steady_clock::now() < end) {
      director.step(1.0 / 30);
      // Leaves a request some real time; without one the simulated frames follow each other at
      // once.
      if (http().pending()) std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    last();
    return launched.value_or(Launched{"the launcher hangs"});
  }

  // The same in a process that is killed at its nth change on disk. True when it came to the game before.
  static bool startAndKill(int nth) {
    const pid_t child = fork();
    if (!child) {
      // Set after the fork, so it counts and kills in the child only; the parent's files() keeps
      // its own hook.
      files().beforeChange = [nth, changes = 0](auto...) mutable {
        if (++changes == nth) kill(getpid(), SIGKILL);
      };
      // 0 when the start went well, 1 when it ended with version -1; the parent accepts only 0
      // from a child that wasn't killed.
      _exit(start().version == "-1");
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status) || WEXITSTATUS(status) == 0);
    // A child that exits by itself has made fewer than nth changes.
    return WIFEXITED(status);
  }

  std::set<std::string> downloads() const {
    std::set<std::string> names;
    for (auto& entry : fs::recursive_directory_iterator(own / "upd"))
      if (!entry.is_directory()) names.insert(entry.path().lexically_relative(own / "upd"));
    return names;
  }
};

// Files of the package that a version doesn't list are the package's again.
Version withPackage(Version version) {
  // insert passes over names that are already there, so the package's text fills gaps only: for
  // kSecond that is old/c.json.
  version.insert(kPackage.begin(), kPackage.end());
  return version;
}

TEST_F(UpdateTest, KilledAtAnyChangeItLeavesOneVersionWhole) {
  const auto offered = root / "offered", before = root / "before";
  const auto offer = [&](const std::string& number, const Version& version) {
    // Files of the version before must go, or the service would still offer them.
    fs::remove_all(offered);
    for (auto& [name, text] : version) put(offered / name, text);
    // bigVersion is a number here and a string in Spoilt; the launcher has to take both.
    put(offered / "version", fmt::format(R"({{"tappVersion":"{}","bigVersion":1}})", number));
  };
  offer("1", kPackage);
  const ServerApart server(offered);
  const auto online = fmt::format("http://127.0.0.1:{}", server.port);

  const struct {
    std::string number;
    const Version& version;
  } steps[] = {{"1", kPackage}, {"2", kSecond}, {"3", kThird}};
  // steps[0] is what the package holds, so the updates begin with 1.
  for (int to = 1; to <= 2; ++to) {
    const auto& [number, version] = steps[to];
    const auto old = withPackage(steps[to - 1].version), fresh = withPackage(version);
    offer(number, version);
    // The state to which each kill goes back: at first no downloads, in the second round those of
    // version 2, left by the last start of the first.
    fs::copy(own, before, fs::copy_options::recursive);
    int changes = 0;
    // Kills at change 1, then 2 and so on, until a run comes through alive. The limit of 100 ends
    // a loop in which none ever does.
    for (bool survived = false; !survived;) {
      ASSERT_LT(++changes, 100);
      SCOPED_TRACE(fmt::format("to version {}, killed at change {}", number, changes));
      fs::remove_all(own);
      fs::copy(before, own, fs::copy_options::recursive);
      build().updateHost = online;
      survived = startAndKill(changes);

      // Without a service the start has to manage with what the killed run left on disk.
      build().updateHost = "http://127.0.0.1:1";  // nobody there
      const auto alone = start().version;
      // Either version will do, but the files must be those of the version it reports: if it says
      // 2, everything is as in kSecond, with the package's files in the gaps, and otherwise
      // nothing has changed.
      EXPECT_EQ(seen(), alone == number ? fresh : old) << alone;
      build().updateHost = online;
      EXPECT_EQ(start().version, number);
      EXPECT_EQ(seen(), fresh);
      // Half-finished files and those of the old version must be gone from the folder.
      for (auto& name : downloads()) EXPECT_TRUE(name == "flist" || version.contains(name)) << "left over: " << name;
    }
    // The last run survived, so this means at least 8 kills; a hook that was never called would
    // end the loop at 1.
    EXPECT_GT(changes, 8);
    fs::remove_all(before);
  }
}

// The service answers from memory, and one of its answers is spoilt.
struct Spoilt : UpdateTest {
  std::shared_ptr<FakeHttp> service = std::make_shared<FakeHttp>();
  Version offered = kSecond;
  // What the service says of itself and the list it sends are set separately, so that a test can
  // let them disagree.
  std::string number = "2", app = "1", list = listOf("2", kSecond);
  // The file whose answer is replaced by damage; while this is empty, all answers are whole.
  std::string victim;
  HttpResult damage;

  Spoilt() {
    setHttp(service);
    build().setServer("https://up");
    service->answer = [this](const std::string& url) {
      // Skips the 21 characters of the folder's name with its slash, which leaves a name as the
      // list has it, such as new/e.json.
      const auto name = url.substr(url.find("packed_ves_bt73fen_2/") + 21);
      // Comes before the version and the list, so that these can be spoilt as well.
      if (name == victim) return damage;
      if (name == "version")
        return FakeHttp::completed(200, fmt::format(R"({{"tappVersion":"{}","bigVersion":"{}"}})", number, app));
      if (name == "flist") return FakeHttp::completed(200, list);
      const auto at = offered.find(name);
      return at == offered.end() ? FakeHttp::completed(404) : FakeHttp::completed(200, at->second);
    };
  }
  ~Spoilt() override { setHttp(nullptr); }
  auto fetched(const std::string& name) const {
    // The slash keeps a name from matching the tail of a longer one.
    return std::ranges::count_if(service->asked, [&](auto& url) { return url.ends_with("/" + name); });
  }
};

TEST_F(Spoilt, AFailureChangesNothingAndTheNextStartGoesOnFromThere) {
  // The code tells the kind of failure: 1 when no complete answer with status 200 came, 2 when a
  // file's content isn't what the list says, 3 when the list itself is refused, be it a program
  // instead of data or a name that leads out of the folder.
  const struct {
    std::string victim;
    HttpResult damage;
    std::string error;
  } cases[] = {
      {"flist", {}, "code:1 file:flist"},
      {"flist", FakeHttp::completed(404), "code:1 file:flist"},
      {"flist", FakeHttp::completed(200, "os.exit()"), "code:3 file:flist"},
      {"flist", FakeHttp::completed(200, listOf("2", {{"../a", "x"}})), "code:3 file:flist"},
      {"new/deep/d.json", {}, "code:1 file:new/deep/d.json"},
      {"new/deep/d.json", FakeHttp::completed(500, "d2"), "code:1 file:new/deep/d.json"},
      {"new/deep/d.json", FakeHttp::completed(200, "dX"), "code:2 file:new/deep/d.json"},
      {"new/deep/d.json", FakeHttp::completed(200, ""), "code:2 file:new/deep/d.json"},
      {"new/deep/d.json", {HttpResult::failed, 200, "d"}, "code:1 file:new/deep/d.json"},  // broken off
      {"new/deep/d.json", {HttpResult::failed, 200, "?"}, "code:1 file:new/deep/d.json"},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(c.error);
    // Each case starts with the package alone, without downloads of the one before.
    fs::remove_all(own / "upd");
    service->asked.clear();
    victim = c.victim;
    damage = c.damage;
    const auto failed = start();
    EXPECT_EQ(failed.version, "-1");
    EXPECT_EQ(failed.httpError, c.error);
    EXPECT_FALSE(failed.needNewApp);
    EXPECT_EQ(seen(), kPackage);
    // new/e.json comes after new/deep/d.json in the list, so a request for it would mean that the
    // launcher had gone on.
    EXPECT_EQ(fetched("new/e.json"), 0) << "went on after the failure";
    victim.clear();
    EXPECT_EQ(start().version, "2");
    EXPECT_EQ(seen(), withPackage(kSecond));
    // Counted over both starts. Where d.json was spoilt, a.json had already arrived in the first
    // start, and the second one must use it instead of fetching it again.
    EXPECT_EQ(fetched("config/a.json"), 1);
  }
}

TEST_F(Spoilt, AFileThatCantBeWrittenEndsIt) {
  // This makes new/e.json.upd.part a folder with something in it, so no file can be written under
  // that name.
  put(own / "upd/new/e.json.upd.part/in the way", "");
  EXPECT_EQ(start().httpError, "code:3 file:new/e.json");
  EXPECT_EQ(seen(), kPackage);
}

TEST_F(Spoilt, WhatDoesntFitIsToldAndLeavesNothing) {
  put(own / "upd/new/e.json.upd", "of an earlier run");
  list =
      "return { version = \"2\", appVersion = 1, dirPaths = {{ name = \"new\" }}, fileInfoList = {"
      "{ name = \"new/e.json\", code = \"0\", size = 1 },";
  // With the one byte of new/e.json the sizes add up to 10^14 + 1 bytes, just more than
  // 100,000,000 MB, which is why the message names 100000001.
  for (int i = 0; i < 100; ++i) list += fmt::format("{{ name = \"{}\", code = \"0\", size = 1000000000000 }},", i);
  list += "}}";
  EXPECT_THAT(start().httpError, testing::StartsWith("更新需要100000001MB空间"));
  // The remains of the earlier run go too, although this one fetched nothing.
  EXPECT_THAT(downloads(), testing::IsEmpty());
  EXPECT_EQ(seen(), kPackage);
  EXPECT_EQ(fetched("new/e.json"), 0);
}

TEST_F(Spoilt, WhatIsDamagedOrGoneComesBackWithTheSameVersion) {
  ASSERT_EQ(start().version, "2");
  // From here on only the requests of the second start are counted.
  service->asked.clear();
  // Three kinds of damage: a text cut short, a file where a folder belongs, and a folder where a
  // file belongs.
  put(own / "upd/config/a.json", "a");
  fs::remove_all(own / "upd/new/deep");
  put(own / "upd/new/deep", "a file");
  fs::remove(own / "upd/turn");
  put(own / "upd/turn/folder", "");
  EXPECT_EQ(start().version, "2");
  EXPECT_EQ(seen(), withPackage(kSecond));
  EXPECT_EQ(fetched("config/a.json") + fetched("new/deep/d.json") + fetched("turn"), 3);
  EXPECT_EQ(service->asked.size(), 5) << "and the version and the list";
}

TEST_F(Spoilt, SheetsThatTheLauncherHasShownAreReadAnew) {
  const auto sheet = [](std::string frame) {
    return "<sheet><f n=\"" + frame + "\" t=\"page.png\" r=\"0,0,9,9\"/></sheet>";
  };
  put(content / "icons.plist", sheet("old.png"));
  offered = {{"icons.plist", sheet("new.png")}};
  list = listOf("2", offered);
  // The sheet is loaded from the package before the update and again after it; the second load
  // must not be content with the frames it already has.
  start([] { frames().load("icons.plist"); },
        [] {
          frames().load("icons.plist");
          EXPECT_TRUE(frames().has("new.png"));
          EXPECT_FALSE(frames().has("old.png"));
        });
}

TEST_F(Spoilt, AnotherAppVersionEmptiesTheFolderAndAsksForTheApp) {
  ASSERT_EQ(start().version, "2");
  // The list still speaks of version 2, but the app version 2 against the package's 1 settles the
  // matter. The result is -1 without an error, and needNewApp tells it from a failure.
  number = "3";
  app = "2";
  const auto launched = start();
  EXPECT_EQ(launched.version, "-1");
  EXPECT_TRUE(launched.needNewApp);
  EXPECT_EQ(launched.httpError, "");
  EXPECT_EQ(seen(), kPackage);
}

TEST_F(Spoilt, DownloadsOfAnOlderAppGoWhenTheNewOneStarts) {
  ASSERT_EQ(start().version, "2");
  // As after installing a new app: the package now has app version 2, while the folder still holds
  // downloads made for 1. They must not cover the newer package.
  put(content / "res/flist", listOf("3", kPackage, 2));
  number = "3";
  app = "2";
  const auto launched = start();
  EXPECT_EQ(launched.version, "3");
  EXPECT_FALSE(launched.needNewApp);
  EXPECT_EQ(seen(), kPackage);
}

TEST_F(Spoilt, TheSameVersionInTheListFetchesNothing) {
  // The service announces 2, but its list bears the package's own number. The list decides, so
  // after these two requests nothing more is asked.
  list = listOf("1", kSecond);
  EXPECT_EQ(start().version, "1");
  EXPECT_EQ(service->asked.size(), 2);
}

}  // namespace
