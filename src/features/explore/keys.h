// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ExploreFubenInfoPanel = "ExploreFubenInfoPanel";
inline constexpr Key kCCB_ExploreFubenItem = "ExploreFubenItem";
inline constexpr Key kCCB_ExploreListItem = "ExploreListItem";
inline constexpr Key kCCB_GhFubenListItem = "GhFubenListItem";
inline constexpr Key kCCB_ThreeStarRankPanel = "ThreeStarRankPanel";
inline constexpr Key kCCB_WorldBossPanel = "WorldBossPanel";
inline constexpr Key kCCB_WorldBossRankPanel = "WorldBossRankPanel";
