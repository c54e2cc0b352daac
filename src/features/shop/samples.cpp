#include "samples.h"

#include "buy_panels.h"
#include "client.h"
#include "RechargeWebViewPanel.h"
#include "shop.pb.h"
#include "ShopClr.h"

namespace {

const Sample shop{kCCB_Shop, [] {
  gameUI().add(kCCB_Shop);
  room<ShopClr>().shopQuery(TYPE_NORMAL);
  scheduler().after(0.5, [] {                      // the page itself is to be seen
    if (GameUI::exists()) gameUI().remove(kCCB_SalePursesPanel);
  });
}};
const Sample thing{kCCB_BuyGoodsPanel, [] {
  gameUI().openOrGet<BuyGoodsPanel>().show({.type = TYPE_NORMAL, .goods = config().shopInfo()[1], .percent = 80});
}};
const Sample gear{kCCB_BuyEquipPanel, [] {
  gameUI().openOrGet<BuyEquipPanel>().show({.type = TYPE_HEISHI, .goods = config().shopHeishi()[7]});
}};

}  // namespace
