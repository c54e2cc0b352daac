// Fights, or resets, of which a room grants some each day and sells more, singly or a day's worth at once. The day's own
// are used up first; one that was paid for stays the player's until he uses it.
//   const Tries fights{"arena fights", 5};
//   if (!fights.left(player)) throw Refused{"挑战次数不足!"};
//   fights.use(player);
#pragma once
#include "player.h"

namespace practice {

class Tries {
 public:
  Tries(std::string name, int64_t free) : name_(std::move(name)), free_(free) {}

  int left(Player& player) const { return int(std::max<int64_t>(0, free_ - used(player)) + paid(player)); }
  int64_t& used(Player& player) const { return player.daily(name_); }
  int64_t bought(Player& player) const { return player.daily(name_ + " bought"); }  // today: the next price follows
  void use(Player& player, int times = 1) const {
    for (; times > 0; --times)
      if (++used(player) > free_ && paid(player) > 0) --paid(player);
  }
  void buy(Player& player, int count = 1) const {
    paid(player) += count;
    ++player.daily(name_ + " bought");
  }

 private:
  int64_t& paid(Player& player) const { return player.number(name_ + " paid for"); }
  std::string name_;
  int64_t free_;
};

}  // namespace practice
