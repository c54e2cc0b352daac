// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_GenghuanPanel = "GenghuanPanel";
inline constexpr Key kCCB_LineupPanel = "LineupPanel";
