// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ChongzhiPanel = "ChongzhiPanel";
inline constexpr Key kCCB_FubenInfoPanel = "FubenInfoPanel";
inline constexpr Key kCCB_FubenItem = "FubenItem";
inline constexpr Key kCCB_SaodangPanel = "SaodangPanel";
inline constexpr Key kCCB_WorldMapItem = "WorldMapItem";
