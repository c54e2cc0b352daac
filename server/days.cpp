#include "days.h"
#include "goods.h"
#include "world.h"

namespace practice {
namespace {

using Hooks = std::vector<std::pair<std::string, Hook>>;  // by their places
Hooks& onNewDay() {
  static Hooks all;
  return all;
}
Hooks& onNewWeek() {
  static Hooks all;
  return all;
}
Hooks& onReturn() {
  static Hooks all;
  return all;
}
Hooks& unasked() {
  static Hooks all;
  return all;
}
void enrol(Hooks& hooks, Hook fn, const CalledAt& at) {
  hooks.emplace_back(fmt::format("{}:{}", std::filesystem::path(at.file_name()).filename().string(), at.line()), fn);
}

template <class Fn, class... A> void call(Player& player, const std::string& name, Fn fn, A... args) {
  try {
    fn(player, args...);
  } catch (const std::exception& failed) {
    player.world.failed(name, failed);
  }
}
void call(Player& player, const Hooks& hooks) {
  for (auto& [name, fn] : hooks) call(player, name, fn);
}

std::map<std::string, Deadline::Over>& deadlines() {
  static std::map<std::string, Deadline::Over> all;
  return all;
}

std::vector<std::string>& moments() {
  static std::vector<std::string> all;
  return all;
}
const Moments ends{"ends "};

void begin(Player& player, const char* period, int64_t which, const Hooks& hooks) {
  if (!begins(player, period, which)) return;
  player.forget(std::string(period) + " ");
  call(player, hooks);
}

// The countdown that ended first; "" when none has.
std::string due(Player& player) {
  std::string first;
  int64_t at = player.now() + 1;
  for (auto& [name, end] : player.numbers()) {
    if (end > 0 && end < at && name.starts_with("ends ")) {
      first = name;
      at = end;
    }
  }
  return first;
}

// The seconds since the player was last heard. When the machine's clock was put back, all moments go back with it:
// nothing stays locked until a date that never was.
int64_t hear(Player& player) {
  const int64_t heard = std::exchange(player.number("last heard"), player.now());
  const int64_t back = heard - player.now();
  if (!heard || back <= 0) return heard ? -back : 0;
  for (auto& [name, value] : player.numbers())
    if (value && std::ranges::any_of(moments(), [&](auto& one) { return name.starts_with(one); }))
      player.number(name) -= back;
  return 0;
}

}  // namespace

OnNewDay::OnNewDay(Hook fn, const CalledAt& at) { enrol(onNewDay(), fn, at); }
OnNewWeek::OnNewWeek(Hook fn, const CalledAt& at) { enrol(onNewWeek(), fn, at); }
OnReturn::OnReturn(Hook fn, const CalledAt& at) { enrol(onReturn(), fn, at); }
Unasked::Unasked(Hook fn, const CalledAt& at) { enrol(unasked(), fn, at); }
Moments::Moments(const std::string& beginning) { moments().push_back(beginning); }
Deadline::Deadline(const std::string& name, Over over) : name_(name), over_(over) { deadlines()[name] = over; }

bool begins(Player& player, const std::string& period, int64_t which) {
  constexpr int kBits = 60;  // in a number
  if (std::exchange(player.number(period), which) == which) return false;
  auto& begun = player.number(fmt::format("begun {} {}", period, which / kBits));
  const int64_t bit = int64_t(1) << which % kBits;
  return !(std::exchange(begun, begun | bit) & bit);
}

void moveOn(Player& player) {
  if (!player.exists()) return;
  const int64_t passed = hear(player);
  for (std::string ended; !(ended = due(player)).empty();) {
    player.due = std::exchange(player.number(ended), 0);
    const size_t last = ended.rfind(' ');
    auto over = deadlines().find(ended.substr(5, last - 5));
    if (over != deadlines().end() && over->second) call(player, ended, over->second, std::atoi(ended.c_str() + last));
  }
  player.due = 0;
  recover(player);
  player.daily("online") += passed;
  begin(player, "weekly", player.week(), onNewWeek());
  const int64_t last = player.number("daily");
  player.nights = last ? std::max<int64_t>(1, player.today() - last) : 1;
  begin(player, "daily", player.today(), onNewDay());
}

void hearOthers(Player& player) {
  if (player.exists()) call(player, unasked());
}

int64_t secondsUntil(Player& player, int day) {
  return int64_t(day) * 86400 - (player.now() + localTime(player.now()).tm_gmtoff);
}

int regain(Player& player, const Deadline& next, int64_t every, int had, int most) {
  const int64_t back = 1 + (player.now() - player.moment()) / every;
  const int now = int(std::min<int64_t>(most, had + back));
  if (now < most) next.start(player, back * every);
  return now;
}

int64_t onlineToday(Player& player) { return player.daily("online"); }
void comeBack(Player& player) {
  hear(player);
  if (player.exists()) call(player, onReturn());
}

}  // namespace practice
