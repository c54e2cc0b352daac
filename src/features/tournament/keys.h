// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_FERankingListPanel = "FERankingListPanel";
inline constexpr Key kCCB_FESaiChangPanel = "FESaiChangPanel";
inline constexpr Key kCCB_FestivalPanel = "FestivalPanel";
inline constexpr Key kCCB_FestivalStakeChildPanel = "FestivalStakeChildPanel";
inline constexpr Key kCCB_FestivalStakePanel = "FestivalStakePanel";
inline constexpr Key kCCB_GFERankingListPanel = "GFERankingListPanel";
inline constexpr Key kCCB_GFESaiChangPanel = "GFESaiChangPanel";
inline constexpr Key kCCB_GFestivalPanel = "GFestivalPanel";
inline constexpr Key kCCB_GFestivalStakePanel = "GFestivalStakePanel";
