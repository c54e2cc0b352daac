// What a player wants to pay for.
#pragma once
#include "pch.h"

enum class ChargeType { monthCard = 1, diamonds = 2 };

struct Order {
  std::string product, billno;  // for the channel: what it is called
  ChargeType type;
  int64_t fen;  // hundredths of a yuan
  int diamonds = 0;
};
std::string yuanText(int64_t fen);  // "6", "6.5"
