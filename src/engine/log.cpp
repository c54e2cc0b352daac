/*
 * Sends text to stderr through one spdlog logger, and also to a file once openFile has added one.
 * Warnings and failures pass through remember() on their way, which fills a list of bounded length
 * that recent() copies out. That list and the keys of warnOnce share one mutex; the switch is
 * atomic and needs none.
 */
#include "log.h"

#include <mutex>
#include <spdlog/sinks/basic_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include "trace.h"

namespace {

struct State {
  std::mutex mutex;  // the practice server answers on several threads
  std::atomic<bool> on = false;
  std::unordered_set<std::string> said;
  std::deque<std::string> recent;
};

State& state() {
  static State s;
  return s;
}

spdlog::logger& sink() {
  static auto logger = [] {
    auto l = std::make_shared<spdlog::logger>("seacards", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
    l->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    return l;
  }();
  return *logger;
}

void remember(const std::string& text) {
  std::lock_guard lock(state().mutex);
  auto& recent = state().recent;
  recent.push_back(text);
  // The 201st entry pushes out the oldest, so a long run can't grow the list without end.
  if (recent.size() > 200) recent.pop_front();
}

}  // namespace

namespace logging {

void setSwitch(bool on) { state().on = on; }
bool isOn() { return state().on; }

void write(std::string_view prefix, const std::string& text) {
  // The text goes in as an argument, not as the format: braces in it are printed as they stand.
  if (isOn()) sink().info("{}{}", prefix, text);
}

void openFile(const std::filesystem::path& path) {
  auto file = std::make_shared<spdlog::sinks::basic_file_sink_mt>(path.string());
  file->set_pattern("%Y-%m-%d %H:%M:%S.%e %L %v");
  sink().sinks().push_back(std::move(file));
  // Flushing from info upwards puts each line on disk at once, so the last ones survive a crash.
  sink().flush_on(spdlog::level::info);
}

void warn(const std::string& text) {
  remember(text);
  sink().warn("{}", text);
}

void warnOnce(const std::string& key, const std::string& text) {
  {
    // The lock must end with this block. warn() calls remember(), which takes the same mutex, and
    // a std::mutex can't be locked twice by one thread.
    std::lock_guard lock(state().mutex);
    if (!state().said.insert(key).second) return;
  }
  warn(text);
}

std::vector<std::string> recent() {
  std::lock_guard lock(state().mutex);
  return {state().recent.begin(), state().recent.end()};
}

void clearRecent() {
  std::lock_guard lock(state().mutex);
  state().recent.clear();
  state().said.clear();
}

}  // namespace logging

void reportFailure(std::string_view where, std::string_view message) {
  noteFailure(where, message);
  const std::string dashes(40, '-');
  remember(fmt::format("{}: {}", where, message));
  sink().error("{}", dashes);
  sink().error("ERROR: {}", message);
  sink().error("in {}", where);
  for (auto& name : thrownFrom()) sink().error("  {}", name);
  sink().error("{}", dashes);
}
