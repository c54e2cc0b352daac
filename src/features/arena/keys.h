// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_PvpItem = "PvpItem";
inline constexpr Key kCCB_PvpPreFightPanel = "PvpPreFightPanel";
inline constexpr Key kCCB_PvpZhenrongPanel = "PvpZhenrongPanel";
inline constexpr Key kCCB_PvphighestPanel = "PvphighestPanel";
inline constexpr Key kCCB_RankingListPanel = "RankingListPanel";
inline constexpr Key kCCB_ZhanbaoPanel = "ZhanbaoPanel";
