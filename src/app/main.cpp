// The program: reads its options, opens the window or none, and runs the game.
#include <pwd.h>
#include <unistd.h>

#include <CLI/CLI.hpp>
#include <fstream>
#include <iostream>
#include <thread>

#include "audio.h"
#include "build.h"
#include "channel.h"
#include "clock.h"
#include "folder_lock.h"
#include "director.h"
#include "files.h"
#include "http.h"
#include "local_storage.h"
#include "log.h"
#include "picture.h"
#include "pilot.h"
#include "platform.h"
#include "program.h"
#include "replay.h"
#include "samples.h"
#include "server/practice.h"
#include "window.h"

namespace {

struct Options {
  bool headless = false;
  double speed = 1;
  std::string device, pilot, server, updates, replay, trace, size = "640x960";
  std::vector<std::string> shot, set;
};

// Where accounts and progress are kept. Services and containers may come without HOME.
std::filesystem::path userFolder() {
  if (const char* set = std::getenv("XDG_DATA_HOME"); set && *set) return std::filesystem::path(set) / "seacards";
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    const passwd* user = getpwuid(getuid());
    if (!user) throw std::runtime_error("there is no home folder to keep progress in: ./play --device FOLDER");
    home = user->pw_dir;
  }
  return std::filesystem::path(home) / ".local/share/seacards";
}

// For scripts and pictures: no player finds his captains or settings changed by them. It ends with this program, after
// the practice server, which is made later.
std::filesystem::path passingDevice() {
  auto folder = (std::filesystem::temp_directory_path() / "seacards-XXXXXX").string();
  if (!mkdtemp(folder.data()))
    throw std::runtime_error(fmt::format("{} can't be made: ./play --device FOLDER", folder));
  static const Connection forgotten([folder] {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  });
  return folder;
}

std::filesystem::path deviceOf(const Options& options) {
  if (!options.device.empty()) return options.device;
  return options.pilot.empty() && options.shot.empty() ? userFolder() : passingDevice();
}

std::optional<Size> sizeOf(const std::string& text) {
  int w = 0, h = 0;
  if (std::sscanf(text.c_str(), "%dx%d", &w, &h) != 2 || w < 100 || h < 100 || w > 8000 || h > 8000) return {};
  return Size{float(w), float(h)};
}

std::string readFile(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw std::runtime_error("cannot read " + path);
  return {std::istreambuf_iterator<char>(in), {}};
}

int pilot(const Options& options, PracticeServer* server) {
  const auto command = [server](const std::string& line) -> std::string {
    try {
      server->command(line);
      return "";
    } catch (const std::exception& e) {
      return e.what();
    }
  };
  Pilot pilot(readFile(options.pilot), options.pilot, server ? std::function(command) : nullptr);
  auto wrong = pilot.run();
  if (!wrong.empty()) std::cerr << wrong << "\n";
  return wrong.empty() ? 0 : 1;
}

int shot(const Options& options) {
  if (!screenClasses().contains(options.shot[0])) throw std::runtime_error("there is no screen " + options.shot[0]);
  Game game;
  Sample::logIn();
  Sample::open(options.shot[0]);
  for (int i = 0; i < 30; ++i) director().step(1.0 / 30);
  if (director().savePicture(options.shot[1])) return 0;
  std::cerr << "cannot write " << options.shot[1] << "\n";
  return 1;
}

// It sells what this build's channel does, and stands for all services that have no address of their own.
std::unique_ptr<PracticeServer> practiceServer(const Options& options) {
  PracticeOptions practice;
  practice.state = files().writable() / "practice.state";
  practice.tables = files().content() / "config";
  practice.updates = options.updates;
  const auto& sold = channel();
  practice.prices = {sold.diamondsPerYuan, sold.growthFund, sold.newName, sold.newGuild};
  practice.strict = !options.pilot.empty();
  practice.loginByte = uint8_t(build().scrambler);
  auto server = std::make_unique<PracticeServer>(practice);
  build().setServer(fmt::format("http://127.0.0.1:{}", server->httpPort()));
  return server;
}

int playUnseen(double speed) {
  for (auto next = std::chrono::steady_clock::now(); !platform().exitStatus; std::this_thread::sleep_until(next)) {
    next += std::chrono::microseconds(int64_t(1e6 / 30 / speed));
    director().step(1.0 / 30);
  }
  return *platform().exitStatus;
}

int playInWindow(const Options& options) {
  setAudio(openSoundCard());
  Window window({.size = *sizeOf(options.size)});
  window.run(options.speed);
  setAudio(nullptr);
  return platform().exitStatus.value_or(0);
}

int replay(const Options& options) {
  Game game;
  if (!options.trace.empty() && !traceFights(options.trace)) throw std::runtime_error("cannot write " + options.trace);
  Replay fight(readFile(options.replay));
  const auto eachFrame = director().pollEachFrame([&fight] {
    if (fight.over()) platform().exitStatus = 0;
  });
  if (!options.pilot.empty()) return pilot(options, nullptr);
  if (!options.headless) return playInWindow(options);
  fight.runToEnd();
  return 0;
}

int play(const Options& options, PracticeServer* server) {
  Program program;
  if (!options.pilot.empty()) return pilot(options, server);
  return options.headless ? playUnseen(options.speed) : playInWindow(options);
}

int run(const Options& options) {
  auto content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
  files().init(content, deviceOf(options));
  files().downloads = build().isPhone();
  logging::setSwitch(build().DEBUG_LOG);
  if (build().DEBUG_LOCAL_LOG) logging::openFile(files().writable() / "seacards.log");

  const bool plays = options.shot.empty() && options.replay.empty();  // a picture and a replay need no server
  if (plays && !lockFolder(files().writable()))
    throw std::runtime_error(fmt::format(
        "another one plays with the folder {}. A second player needs one of his own: ./play --device FOLDER",
        files().writable().string()));
  // Another server has a day of its own, and captains who stay would have been away for years afterwards.
  if (!options.pilot.empty() && options.server.empty() && options.device.empty()) beginOnQuietDay();
  // A display that breaks ends the process from within: then the server ends in order, too, and keeps what was won.
  static std::unique_ptr<PracticeServer> server;
  const Connection served([] { server.reset(); });
  if (!options.server.empty()) build().setServer(options.server);
  else if (plays) server = practiceServer(options);
  print("{}", build().told());

  Director director(*sizeOf(options.size));
  const auto eachFrame = director.pollEachFrame([] {
    http().poll();
    audio().step();
  });
  LocalStorage storage;
  if (!options.pilot.empty()) setPlatform(pilotsDevice());
  if (plays) return play(options, server.get());
  return options.shot.empty() ? replay(options) : shot(options);
}

void addOptions(CLI::App& app, Options& options) {
  app.add_flag("--headless", options.headless, "run without a window");
  app.add_option(
         "--device", options.device,
         "the folder that keeps settings, accounts and progress; without it scripts and pictures begin on a new "
         "device, which is gone afterwards")
      ->type_name("FOLDER")
      ->envname("SEACARDS_DEVICE");
  app.add_option("--pilot", options.pilot, "play from a script of taps, without a window")->type_name("FILE");
  app.add_option("--replay", options.replay, "play a fight from a file")->type_name("FILE");
  app.add_option("--trace", options.trace, "write down what happens in it")->type_name("FILE")->needs("--replay");
  app.add_option("--shot", options.shot, "save a picture of a screen, for example: --shot LoadGamePanel start.png")
      ->expected(2)
      ->type_name("SCREEN FILE");
  app.add_option("--size", options.size, "the screen's size in pixels")
      ->type_name("WxH")
      ->capture_default_str()
      ->check([](const std::string& text) { return sizeOf(text) ? "" : "needs WIDTHxHEIGHT, such as 720x1280"; });
  app.add_option("--speed", options.speed, "how many times as fast as the clock")
      ->type_name("N")
      ->check(CLI::Range(0.1, 100.0))
      ->capture_default_str();
  app.add_option("--server", options.server,
                 "the address of the game's services; without it a practice server runs inside")
      ->type_name("URL");
  app.add_option("--updates", options.updates,
                 "a folder with `version` and newer files, which the practice server offers")
      ->type_name("FOLDER")
      ->check(CLI::ExistingDirectory)
      ->excludes("--server");
  app.add_option("--set", options.set, "a build setting, any number of times")
      ->type_name("KEY=VALUE")
      ->allow_extra_args(false);
  app.footer("Build settings:\n" + Build::help() + "\nWords of a script:\n" + Pilot::help());
}

}  // namespace

int main(int argc, char** argv) {
  returnLargeBlocks();
  Options options;
  CLI::App app("Seacards: collect heroes, set sail, fight.", "./play");
  addOptions(app, options);
  try {
    app.parse(argc, argv);
    for (auto& pair : options.set) {
      auto equals = std::min(pair.find('='), pair.size());
      if (!build().set(pair.substr(0, equals), equals < pair.size() ? std::string_view(pair).substr(equals + 1) : ""))
        return 2;
    }
    bool windowless = options.headless || !options.pilot.empty() || !options.shot.empty();
    if (!windowless && !Window::possible()) {
      std::cerr
          << "There is no display here. Without a window: ./play --pilot FILE, or ./play --shot SCREEN FILE.png\n";
      return 1;
    }
    return run(options);
  } catch (const CLI::ParseError& e) {
    return app.exit(e);
  } catch (const std::exception& e) {
    std::cerr << "Seacards cannot go on: " << e.what() << "\n";
    return 1;
  }
}
