/*
 * Reads the VIP levels and their gifts straight from the config tables on each call.
 */
#include "vip_levels.h"

VipTiers vipTiers(int charged) {
  const Row levels = config().table("vipInfoConfig");
  VipTiers tiers;
  // This needs rows in rising order of chargeMin. With thresholds of 0, 60 and 300, a charge of 60
  // gives the second row as now and the third as next.
  for (int i = 0; levels[i]; ++i) {
    if (levels[i].num("chargeMin") > charged) {
      tiers.next = levels[i];
      return tiers;
    }
    tiers.now = levels[i];
  }
  return tiers;
}

std::vector<AwardView> vipGift(int level) {
  constexpr int kVipPacks = 2002;
  for (const Row run : config().rechargeActivityConfig()[kVipPacks].rows("child"))
    for (const Row pack : run.rows("items"))
      if (pack.num("limit") == level) return awardViews(pack.rows("awards"));
  return {};
}

int highestVip() {
  int highest = 0;
  for (const Row level : config().table("vipInfoConfig")) highest = std::max(highest, level.num("vip"));
  return highest;
}
