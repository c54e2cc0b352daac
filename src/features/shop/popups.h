// They ask before goods of a shop are bought, and say what these are.
//   gameUI().openOrGet<BuyGoodsPanel>().show({.type = type, .goods = row, .percent = percent});
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "shops.h"
#include "table.h"

struct Ware {
  int type = 0;              // of the shop
  Row goods;                 // from its table
  int percent = kFullPrice;  // of the price
  int price() const { return priceAt(goods.num("needItemNum"), percent); }
};

struct BuyEquipPanel {
  static constexpr auto key = kCCB_BuyEquipPanel;
  virtual void show(const Ware& ware) = 0;

 protected:
  ~BuyEquipPanel() = default;
};

struct BuyGoodsPanel {  // all that is no gear
  static constexpr auto key = kCCB_BuyGoodsPanel;
  virtual void show(const Ware& ware) = 0;

 protected:
  ~BuyGoodsPanel() = default;
};
