/*
 * Does what a Linux desktop can with SDL and a child process: message boxes, the browser, a random
 * id kept in a file. What it can't offer gets an empty or negative answer. Callers reach it
 * through platform(), which hands out one shared object that setPlatform() can replace.
 */
#include "platform.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>

#include "files.h"
#include "scheduler.h"

extern char** environ;

void Platform::exit(int status) { exitStatus = status; }

void Platform::alert(const std::string& title, const std::string& text, const std::string& button) {
  constexpr auto keys = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT | SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
  const SDL_MessageBoxButtonData ok{keys, 0, button.c_str()};
  const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION, nullptr, title.c_str(), text.c_str(), 1, &ok, nullptr};
  int pressed = 0;
  // Without video there is no box to show, and showing one may fail: then the text goes out as a
  // warning.
  if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_ShowMessageBox(&box, &pressed) < 0) warn("{}: {}", title, text);
}

void Platform::openUrl(const std::string& url, std::function<void()> failed) {
  std::string program = "xdg-open", address = url;
  char* words[] = {program.data(), address.data(), nullptr};
  pid_t child = 0;
  const bool web = url.starts_with("http://") || url.starts_with("https://");
  const bool began = web && posix_spawnp(&child, words[0], nullptr, nullptr, words, environ) == 0;
  const auto fail = [failed = std::move(failed)] {
    warn("can't open an address in the browser");
    if (failed) failed();
  };
  // Here `failed` runs before openUrl() returns; otherwise it comes later, from the timer.
  if (!began) return fail();
  // It says soon that there is no browser, or stays as long as that does.
  const auto waiting = std::make_shared<Timer>();
  *waiting = scheduler().every(0.1, [child, fail, waiting] {
    int status = 0;
    // 0 means that the child still runs. Once it has ended, this call also clears it from the
    // process table.
    if (waitpid(child, &status, WNOHANG) == 0) return;
    waiting->stop();
    if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) fail();
  });
}

bool Platform::playIntroVideo(std::function<void()>) { return false; }
void Platform::init(std::function<void(const std::string&)> done) { guarded("platform", done, "successed"); }

std::string Platform::deviceId() {
  constexpr auto file = "device_id";
  if (auto kept = files().readWritable(file); kept && !kept->empty()) return *kept;
  std::random_device random;
  std::string id;
  // Four numbers of eight hex digits each: 32 characters.
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", random());
  if (!files().write(file, id)) warnOnce("can't keep this installation's device id");
  return id;
}

std::string Platform::advertisingId() { return ""; }

void Platform::report(const std::string&, const std::map<std::string, std::string>&) {}

namespace {
std::shared_ptr<Platform>& platformInUse() {
  static std::shared_ptr<Platform> platform = std::make_shared<Platform>();
  return platform;
}
}  // namespace

Platform& platform() { return *platformInUse(); }
// The former object goes unless someone else holds it, so don't keep a reference from platform()
// across this call.
void setPlatform(std::shared_ptr<Platform> replacement) {
  platformInUse() = replacement ? std::move(replacement) : std::make_shared<Platform>();
}
