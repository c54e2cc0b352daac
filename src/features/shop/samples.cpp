#include "samples.h"

#include "config.h"
#include "popups.h"
#include "data_center.h"
#include "item.pb.h"
#include "keys.h"
#include "shop.pb.h"
#include "ShopClr.h"

namespace {

// Every kind of goods: for sale, sold, and to be had only once.
const Sample shop(kCCB_Shop, [] {
  dataCenter().baoguoData().clear();  // no purses: the page itself is to be seen
  ShopQueryResultMessage stock;
  stock.set_type(TYPE_NORMAL);
  stock.set_args(8);
  for (int id : {1, 2, 3, 11, 8, 6, 7, 5, 9, 10, 4, 12}) stock.add_shopitems()->set_id(id);
  stock.mutable_shopitems(5)->set_state(1);
  Sample::hear(stock);
});
const Sample thing(kCCB_BuyGoodsPanel, [] {
  gameUI().openOrGet<BuyGoodsPanel>().show(
      {.type = TYPE_NORMAL, .goods = config().table("shopNormal")[1], .percent = 80});
});
const Sample gear(kCCB_BuyEquipPanel, [] {
  gameUI().openOrGet<BuyEquipPanel>().show({.type = TYPE_HEISHI, .goods = config().table("shopHeishi")[7]});
});

}  // namespace
