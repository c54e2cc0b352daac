// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_BuyEquipPanel = "BuyEquipPanel";
inline constexpr Key kCCB_BuyGoodsPanel = "BuyGoodsPanel";
inline constexpr Key kCCB_Shop = "Shop";
inline constexpr Key kCCB_VipPrivilegePanel = "VipPrivilegePanel";
