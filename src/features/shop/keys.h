// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_BuyEquipPanel = "BuyEquipPanel";
inline constexpr Key kCCB_BuyGoodsPanel = "BuyGoodsPanel";
inline constexpr Key kCCB_DialogPanel = "DialogPanel";
inline constexpr Key kCCB_RechargePanel = "RechargePanel";
inline constexpr Key kCCB_Shop = "Shop";
inline constexpr Key kCCB_VipPrivilegePanel = "VipPrivilegePanel";
