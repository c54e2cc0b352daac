/*
 * Tells how much of a currency the player holds and, for each shop type, which currency, table
 * names and words belong to it.
 */
#include "shops.h"

#include "account.pb.h"
#include "data_center.h"

std::optional<int64_t> balance(int coin) {
  const auto held = dataCenter().roleBaseInfo();
  // Until the role is known a default message stands in, so the cases below need no null check.
  const auto& role = held ? *held : RoleBaseInfo::default_instance();
  switch (coin) {
    case coin::diamond: return dataCenter().diamond();
    case coin::gold: return dataCenter().gold();
    case coin::arena: return role.shengwang();
    case coin::princess: return role.protectcoin();
    case coin::guild: return role.gonghuicoin();
    case coin::war: return role.guozhancoin();
    case coin::tower: return role.towercoin();
    case coin::pray: return dataCenter().prayCoin();
  }
  return {};
}

const ShopKind* shopKind(int type) {
  // The rows must stay in the order of ShopType, since the type less 1 is the index: TYPE_HEISHI
  // is 4 and finds the fourth row. They are static, so the returned pointer stays valid after the
  // call.
  static constexpr ShopKind kinds[] = {
      {"商店", coin::gold, coin::diamond, "钻石", "needDiamond", "shopNormal", 1},
      {"公主商店", coin::princess, coin::princess, "公主币", "needProtectCoin", "shopProtect", 2},
      {"竞技场商店", coin::arena, coin::arena, "功勋币", "needShengwang", "shopArena", 6},
      {"黑市", coin::diamond, coin::diamond, "钻石", "heishiNeedDiamond", "shopHeishi", 5},
      {"军团商店", coin::guild, coin::guild, "军团币", "needGHCoin", "shopGonghui", 3},
      {"国战商店", coin::war, coin::war, "国战币", "needGuozhanCoin", "shopGuozhan", 4},
      {"宝石商店", coin::diamond, coin::diamond, "钻石", "stoneNeedDiamond", "shopStone", 0},
      {"矿井商店", coin::tower, coin::tower, "矿井币", "towerNeedDiamond", "shopTower", 2},
      {"祈祷商店", coin::pray, coin::pray, "祈祷币", "prayNeedDiamond", "shopPray", 0},
  };
  return type >= TYPE_NORMAL && type <= TYPE_PRAY ? &kinds[type - 1] : nullptr;
}
