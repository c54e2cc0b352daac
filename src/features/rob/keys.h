// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_RobAwardDialog = "RobAwardDialog";
inline constexpr Key kCCB_RobItem = "RobItem";
inline constexpr Key kCCB_RobLogPanel = "RobLogPanel";
inline constexpr Key kCCB_RobRobotDialog = "RobRobotDialog";
