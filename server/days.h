// What time does: days, weeks and clocks. Before each answer everything that is due has happened, so that a client
// which asks when its countdown reaches 0 finds the next state.
#pragma once
#include "goods.h"
#include <source_location>

namespace practice {

// What time brings is called room by room: one that fails is named, and costs the others nothing.
using Hook = void (*)(Player& player);
using CalledAt = std::source_location;

// A clock may show tomorrow for a moment, and is put right. So all that counts by the day stays with its date: what he
// had left today is there again, and tomorrow he finds what he hasn't used of it.

// Runs once for each player on the first answer of a day, however many have passed: `player.nights` says how many. It
// gives what the day brings, and never twice for a date.
//   const OnNewDay registered{[](Player& player) { grant(player, coin::diamond, 10); }};
struct OnNewDay {
  explicit OnNewDay(Hook fn, const CalledAt& at = CalledAt::current());
};
// Runs whenever another date shows, also one that was there before: messages that tell the day's counts follow them.
//   const OnDate registered{[](Player& player) { siege(player).set_sweepcount(int(player.daily("sweeps"))); }};
struct OnDate {
  explicit OnDate(Hook fn, const CalledAt& at = CalledAt::current());
};
struct OnWeek {
  explicit OnWeek(Hook fn, const CalledAt& at = CalledAt::current());
};
// Runs when a day or a week is over, while its counts are still there. What he has earned and not taken is marked as
// taken and added to `forgotten`: it comes by mail.
struct Unclaimed {
  using Fn = void (*)(Player& player, Awards& forgotten);
  enum Period { daily, weekly };
  Unclaimed(Period period, Fn fn, const CalledAt& at = CalledAt::current());
};
// For what has a calendar of its own, a season say: the numbers whose names begin so are laid by for `from`, and those
// of `to` are back.
void turn(Player& player, const std::string& counts, int64_t from, int64_t to, bool isNew = true);
int daysInARow(Player& player);  // up to today, on which he was here
// Runs when a player logs in: ends what a lost link or the end of the program has cut off.
struct OnReturn {
  explicit OnReturn(Hook fn, const CalledAt& at = CalledAt::current());
};
// Runs a few times a second for each player in the game, and pushes what he gets without asking: a line in the chat,
// say.
struct Unasked {
  explicit Unasked(Hook fn, const CalledAt& at = CalledAt::current());
};
inline int daysIntoWeek(const Player& player) { return (player.today() + 3) % 7; }  // 0 on Mondays

// Says that the player's numbers with such names are times. When a clock that was ahead is put right, they are, too.
//   const Moments lent{"lent "};
struct Moments {
  explicit Moments(const std::string& beginning);
};

// A clock of a room, kept as its end. `over` may start it again, or another: from the moment at which this one ended,
// also if the player comes back days later. What runs in minutes leaves out what nobody could see.
//   const Deadline repair{"repair", [](Player& player, int box) { finish(player, box); }};
//   repair.start(player, 1800, box);  ...  result.set_remaintime(repair.left(player, box));
class Deadline {
 public:
  using Over = void (*)(Player& player, int which);
  explicit Deadline(const std::string& name, Over over = nullptr);
  void start(Player& player, int64_t seconds, int which = 0) const {
    player.number(key(which)) = player.moment() + seconds;
  }
  void stop(Player& player, int which = 0) const { player.number(key(which)) = 0; }
  void end(Player& player, int which = 0) const {  // now
    stop(player, which);
    if (over_) over_(player, which);
  }
  int left(Player& player, int which = 0) const {
    return int(std::max<int64_t>(0, player.number(key(which)) - player.now()));
  }

 private:
  std::string key(int which) const { return fmt::format("ends {} {}", name_, which); }
  std::string name_;
  Over over_;
};

// For tries that come back one by one: call it when the clock of the next one has ended. It gives how many there are
// now, also after hours away, and starts the clock again until there are `most`.
int regain(Player& player, const Deadline& next, int64_t every, int had, int most);

void moveOn(Player& player);  // does all that is due by now
// For older records: a script has left him in a calendar of its own, and its commands have let time pass. In seconds.
void comeHome(Player& player, int64_t calendar, int64_t commanded);
void hearOthers(Player& player);
int64_t secondsUntil(Player& player, int day);  // this day begins; days are numbered as in player.today()

int64_t onlineToday(Player& player);  // seconds in the game
void comeBack(Player& player);        // he logs in: the time since his last request was none in the game

}  // namespace practice
