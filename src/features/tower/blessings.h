// What the mine's blessings raise: "攻击力" for GONGJILI.
#pragma once
#include "screen.h"
#include "tower_fwd.h"

std::string attributeName(std::string_view key);  // "" for any other key

// The sums on the part <blessings>; asked for when the screen opens, and told again after each new one.
class BlessingSums {
 public:
  explicit BlessingSums(Piece& screen);

 private:
  void show(const AttributeQueryResultMessage& sums);
  Piece& screen_;
};
