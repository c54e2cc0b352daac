// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_RobAwardDialog = "RobAwardDialog";
inline constexpr Key kCCB_RobLogPanel = "RobLogPanel";
inline constexpr Key kCCB_RobRobotDialog = "RobRobotDialog";
