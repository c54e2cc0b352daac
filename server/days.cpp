#include "days.h"
#include "goods.h"

namespace practice {
namespace {

using Hooks = std::vector<void (*)(Player&)>;
Hooks& onNewDay() {
  static Hooks all;
  return all;
}
Hooks& onNewWeek() {
  static Hooks all;
  return all;
}
Hooks& unasked() {
  static Hooks all;
  return all;
}
std::map<std::string, Deadline::Over>& deadlines() {
  static std::map<std::string, Deadline::Over> all;
  return all;
}

void begin(Player& player, const char* period, int64_t which, const Hooks& hooks) {
  if (std::exchange(player.number(period), which) == which) return;
  player.forget(std::string(period) + " ");
  for (auto hook : hooks) hook(player);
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

}  // namespace

OnNewDay::OnNewDay(void (*fn)(Player&)) { onNewDay().push_back(fn); }
OnNewWeek::OnNewWeek(void (*fn)(Player&)) { onNewWeek().push_back(fn); }
Unasked::Unasked(void (*fn)(Player&)) { unasked().push_back(fn); }
Deadline::Deadline(const std::string& name, Over over) : name_(name), over_(over) { deadlines()[name] = over; }

void moveOn(Player& player) {
  if (!player.exists()) return;
  for (std::string ended; !(ended = due(player)).empty();) {
    player.due = std::exchange(player.number(ended), 0);
    const size_t last = ended.rfind(' ');
    auto over = deadlines().find(ended.substr(5, last - 5));
    if (over != deadlines().end() && over->second) over->second(player, std::atoi(ended.c_str() + last));
  }
  player.due = 0;
  recover(player);
  const int64_t heard = std::exchange(player.number("last heard"), player.now());
  if (heard) player.daily("online") += std::max<int64_t>(0, player.now() - heard);
  begin(player, "weekly", player.week(), onNewWeek());
  begin(player, "daily", player.today(), onNewDay());
}

void hearOthers(Player& player) {
  if (!player.exists()) return;
  for (auto hook : unasked()) hook(player);
}

int64_t secondsUntil(Player& player, int day) {
  return int64_t(day) * 86400 - (player.now() + localTime(player.now()).tm_gmtoff);
}

int regain(Player& player, const Deadline& next, int64_t every, int had, int most) {
  const int64_t since = player.now() - player.moment();
  const int now = int(std::min<int64_t>(most, had + 1 + since / every));
  if (now < most) next.start(player, every - since % every);
  return now;
}

int64_t onlineToday(Player& player) { return player.daily("online"); }
void comeBack(Player& player) { player.number("last heard") = player.now(); }

}  // namespace practice
