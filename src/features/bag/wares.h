// What the bag's page lists: the entries of each tab, in their order, and what a sale pays for them.
#pragma once
#include "bag.h"

// Gear that nobody wears. The filter counts from 1: all, the types 1 to 7, what is bound.
inline constexpr const char* kFilters[] = {"",     "全部", "武器", "防具", "饰品",
                                           "战靴", "背饰", "晶石", "时装", "已绑定"};
Records<EquipItem> spareGear(int filter = 1);
Records<EquipItem> sparePets();
Records<ItemInfo> things();
Records<EquipSuipian> fragments();

// Those that can be sold.
Records<EquipItem> gearForSale();  // the dearest first
Records<EquipItem> petsForSale();
Records<ItemInfo> thingsForSale();

// Of the whole heap, in tenths of a gold coin: a sale pays the whole coins of the sum.
inline constexpr int kTenths = 10;
int64_t priceOf(const EquipItem& piece);
int64_t priceOf(const ItemInfo& item);
int64_t priceOf(const EquipSuipian& fragment);

int gearOfFragment(int fragmentId);
