#include "platform.h"

#include <SDL.h>

#include "files.h"

void Platform::exit(int status) { exitStatus = status; }

void Platform::alert(const std::string& title, const std::string& text, const std::string& button) {
  constexpr auto keys = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT | SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
  const SDL_MessageBoxButtonData ok{keys, 0, button.c_str()};
  const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION, nullptr, title.c_str(), text.c_str(), 1, &ok, nullptr};
  int pressed = 0;
  if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_ShowMessageBox(&box, &pressed) < 0) warn("{}: {}", title, text);
}

void Platform::openUrl(const std::string& url) {
  const bool web = url.starts_with("http://") || url.starts_with("https://");
  if (!web || SDL_OpenURL(url.c_str()) < 0) warn("can't open an address in the browser");
}

void Platform::playIntroVideo(std::function<void()> done) { guarded("intro video", done); }
void Platform::init(std::function<void(const std::string&)> done) { guarded("platform", done, "successed"); }

std::string Platform::deviceId() {
  constexpr auto file = "device_id";
  if (auto kept = files().readWritable(file); kept && !kept->empty()) return *kept;
  std::random_device random;
  std::string id;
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
void setPlatform(std::shared_ptr<Platform> replacement) {
  platformInUse() = replacement ? std::move(replacement) : std::make_shared<Platform>();
}
