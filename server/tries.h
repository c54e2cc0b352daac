// Fights, or resets, of which a room grants some each day and sells more. The day's own are used up first; one that was
// paid for stays the player's until he uses it.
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
  void use(Player& player) const {
    if (++used(player) > free_) --paid(player);
  }
  void buy(Player& player) const {
    ++paid(player);
    ++player.daily(name_ + " bought");
  }

 private:
  int64_t& paid(Player& player) const { return player.number(name_ + " paid for"); }
  std::string name_;
  int64_t free_;
};

// The same where a message counts what is left: when that is 0, a day's worth is sold.
//   stage.set_done(lot.buy(player));        stage.set_done(lot.overnight(player, stage.done()));
class Lot {
 public:
  Lot(const std::string& name, int size) : name_(name + " paid for"), size_(size) {}
  int buy(Player& player) const { return int(player.number(name_) = size_); }
  int overnight(Player& player, int left) const {
    auto& paid = player.number(name_);
    paid = std::min<int64_t>(paid, left);
    return size_ + int(paid);
  }

 private:
  std::string name_;
  int size_;
};

}  // namespace practice
