// What the VIP levels bring.
#pragma once
#include "config.h"
#include "views.h"

struct VipTiers {
  Row now, next;  // rows of vipInfoConfig; no `next` on the highest level
};
VipTiers vipTiers(int charged);  // by the diamonds bought so far
std::vector<AwardView> vipGift(int level);
int highestVip();
