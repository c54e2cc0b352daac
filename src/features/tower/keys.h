// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_DMAddPDPanel = "DMAddPDPanel";
inline constexpr Key kCCB_DMElitPanel = "DMElitPanel";
inline constexpr Key kCCB_DMElitShopPanel = "DMElitShopPanel";
inline constexpr Key kCCB_DMGetRewardPanel = "DMGetRewardPanel";
inline constexpr Key kCCB_DMPersonalDetailsPanel = "DMPersonalDetailsPanel";
inline constexpr Key kCCB_DMRankingListPanel = "DMRankingListPanel";
inline constexpr Key kCCB_DMRewardPanel = "DMRewardPanel";
inline constexpr Key kCCB_DMSaodangPanel = "DMSaodangPanel";
inline constexpr Key kCCB_DMSelectDifficultyPanel = "DMSelectDifficultyPanel";
inline constexpr Key kCCB_DragonMineItem = "DragonMineItem";
