// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_GhFubenInfoPanel = "GhFubenInfoPanel";
inline constexpr Key kCCB_GhFubenItem = "GhFubenItem";
inline constexpr Key kCCB_GhFubenRankPanel = "GhFubenRankPanel";
inline constexpr Key kCCB_GhServerFubenRankPanel = "GhServerFubenRankPanel";
inline constexpr Key kCCB_HaveGonghuiItem = "HaveGonghuiItem";
