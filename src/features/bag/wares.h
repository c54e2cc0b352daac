// What the bag's page lists: the entries of each tab, in their order, and what a sale pays for them.
#pragma once
#include "bag.h"

// Gear that nobody wears. `filter` is a place in kFilters: 1 for all, 9 for bound gear.
inline constexpr const char* kFilters[] = {"",     "全部", "武器", "防具", "饰品",
                                           "战靴", "背饰", "晶石", "时装", "已绑定"};
Records<EquipItem> spareGear(int filter = 1);
Records<EquipItem> sparePets();
Records<ItemInfo> things();
Records<EquipSuipian> fragments();

// What can be sold.
Records<EquipItem> gearForSale();  // the dearest first
Records<EquipItem> petsForSale();
Records<ItemInfo> thingsForSale();

// The price of the whole heap in tenths of a gold coin. A sale adds them up and pays the whole coins.
inline constexpr int kTenths = 10;
int64_t priceOf(const EquipItem& piece);
int64_t priceOf(const ItemInfo& item);
int64_t priceOf(const EquipSuipian& fragment);

int gearOfFragment(int fragmentId);
