// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_PvphighestPanel = "PvphighestPanel";
inline constexpr Key kCCB_PvpPreFightPanel = "PvpPreFightPanel";
inline constexpr Key kCCB_PvpZhenrongPanel = "PvpZhenrongPanel";
inline constexpr Key kCCB_RankingListPanel = "RankingListPanel";
inline constexpr Key kCCB_ZhanbaoPanel = "ZhanbaoPanel";
