#include "developer_label.h"

#include <unistd.h>

#include <fstream>

#include "build.h"
#include "client.h"

namespace {

using Clock = std::chrono::steady_clock;

double megabytesUsed() {
  int64_t all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return double(resident * sysconf(_SC_PAGESIZE)) / (1024 * 1024);
}

struct ConsoleLabel final : Label {
  ConsoleLabel() : Label("", {.size = 16, .outline = Color::hex(0x000000)}) {
    name = "ConsoleLabel";
    setAlign(Align::left);
    setAnchor({0, 0});
    setPosition({20, 140});
  }

  void draw(Painter& painter) override {
    ++frames_;
    const double seconds = std::chrono::duration<double>(Clock::now() - since_).count();
    if (seconds >= 1) {
      rate_ = std::exchange(frames_, 0) / seconds;
      since_ = Clock::now();
    }
    std::string text;
    if (build().DEBUG_FPS) text += fmt::format("{:.0f} fps\n", rate_);
    if (build().DEBUG_LUA_MEM && build().DEBUG_IS_LAN) text += fmt::format("{:.4f} M\n", megabytesUsed());
    if (build().DEBUG_BLOCK_MSG)
      for (auto& kind : client().awaited()) text += kind + "\n";
    setText(text);
    Label::draw(painter);
  }

 private:
  int frames_ = 0;
  double rate_ = 0;
  Clock::time_point since_ = Clock::now();
};

}  // namespace

std::shared_ptr<Node> developerLabel() {
  const bool any = build().DEBUG_FPS || (build().DEBUG_LUA_MEM && build().DEBUG_IS_LAN) || build().DEBUG_BLOCK_MSG;
  return any ? std::make_shared<ConsoleLabel>() : nullptr;
}
