// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ExploreFubenInfoPanel = "ExploreFubenInfoPanel";
inline constexpr Key kCCB_ThreeStarRankPanel = "ThreeStarRankPanel";
inline constexpr Key kCCB_WorldBossPanel = "WorldBossPanel";
inline constexpr Key kCCB_WorldBossRankPanel = "WorldBossRankPanel";
