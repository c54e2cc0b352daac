// The log. `print` is for developers and silent unless the log switch is on; `warn` names what is
// wrong with content, settings or the server and always shows.
#pragma once
#include "pch.h"

namespace logging {
void setSwitch(bool on);
bool isOn();
void write(std::string_view prefix, const std::string& text);    // gated by the switch
void openFile(const std::filesystem::path& path);                // takes all that is said, too
void warn(const std::string& text);                              // always
void warnOnce(const std::string& key, const std::string& text);  // the first time for this key in the process
std::vector<std::string> recent();                               // the last warnings, for tests and bug reports
void clearRecent();                                              // also forgets what warnOnce has said
}  // namespace logging

template <class... A> void print(fmt::format_string<A...> f, A&&... a) {
  if (logging::isOn()) logging::write("", fmt::format(f, std::forward<A>(a)...));
}
template <class... A> void printNet(fmt::format_string<A...> f, A&&... a) {
  if (logging::isOn()) logging::write("[net]", fmt::format(f, std::forward<A>(a)...));
}
template <class... A> void printB(fmt::format_string<A...> f, A&&... a) {
  if (logging::isOn()) logging::write("[battle]", fmt::format(f, std::forward<A>(a)...));
}
template <class... A> void printFlog(fmt::format_string<A...> f, A&&... a) {
  if (logging::isOn()) logging::write("[FLOG]", fmt::format(f, std::forward<A>(a)...));
}
template <class... A> void warn(fmt::format_string<A...> f, A&&... a) {
  logging::warn(fmt::format(f, std::forward<A>(a)...));
}
template <class... A> void warnOnce(fmt::format_string<A...> f, A&&... a) {
  auto text = fmt::format(f, std::forward<A>(a)...);
  logging::warnOnce(text, text);
}

// Reports a failed callback: a line of dashes, the message, where it came from, a line of dashes; whatever the switch
// says.
void reportFailure(std::string_view where, std::string_view message);

// Runs a callback of the game. One that throws is reported and given up; the app goes on.
template <class F, class... A> void guarded(std::string_view where, F&& fn, A&&... args) {
  try {
    fn(std::forward<A>(args)...);
  } catch (const std::exception& e) {
    reportFailure(where, e.what());
  } catch (...) {
    reportFailure(where, "unknown error");
  }
}
