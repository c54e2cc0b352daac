// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_GhFubenInfoPanel = "GhFubenInfoPanel";
inline constexpr Key kCCB_GhFubenListItem = "GhFubenListItem";
inline constexpr Key kCCB_GhFubenRankPanel = "GhFubenRankPanel";
inline constexpr Key kCCB_GhServerFubenRankPanel = "GhServerFubenRankPanel";
