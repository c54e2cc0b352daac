// What time does: days, weeks and clocks. Before each answer everything that is due has happened, so that a client
// which asks when its countdown reaches 0 finds the next state.
#pragma once
#include "player.h"
#include <source_location>

namespace practice {

// What time brings is called room by room: one that fails is named, and costs the others nothing.
using Hook = void (*)(Player& player);
using CalledAt = std::source_location;

// True once for each day, week or season, by their numbers, however the clock is set forth and back: what was taken on
// a date that lies ahead again counts as taken.
bool begins(Player& player, const std::string& period, int64_t which);

// const OnNewDay registered{[](Player& player) { player.of<ShopQueryResultMessage>().clear_items(); }};
// Runs once for each player on the first answer of a day, however many have passed: `player.nights` says how many.
struct OnNewDay {
  explicit OnNewDay(Hook fn, const CalledAt& at = CalledAt::current());
};
struct OnNewWeek {
  explicit OnNewWeek(Hook fn, const CalledAt& at = CalledAt::current());
};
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
void hearOthers(Player& player);
int64_t secondsUntil(Player& player, int day);  // this day begins; days are numbered as in player.today()

int64_t onlineToday(Player& player);  // seconds in the game
void comeBack(Player& player);        // he logs in: the time since his last request was none in the game

}  // namespace practice
