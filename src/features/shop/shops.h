// The nine shops and what they take for their goods.
#pragma once
#include "thing_ids.h"

enum ShopType {
  TYPE_NORMAL = 1,
  TYPE_PROTECT,
  TYPE_PVP,
  TYPE_HEISHI,
  TYPE_GONGHUI,
  TYPE_GUOZHAN,
  TYPE_STONE,
  TYPE_TOWER,
  TYPE_PRAY
};

std::optional<int64_t> balance(int coin);  // nothing for what the shops don't take

struct ShopKind {
  const char* title;
  int shown;  // the currency over the shelves
  int coin;   // what new goods cost, in words, and in the table of refreshes
  const char *word, *cost, *goods;
  int keeper;  // a picture; 0: the layout's
};
const ShopKind* shopKind(int type);  // nullptr for none of them

// Prices are rounded down to whole coins. This is both what is shown and what is paid.
inline constexpr int kFullPrice = 100;
inline int priceAt(int price, int percent) { return int(int64_t(price) * percent / 100); }
// A shop's answer gives the price in tenths; 1 or nothing means the full price.
inline int percentOf(int tenths) { return tenths > 1 ? tenths * 10 : kFullPrice; }
