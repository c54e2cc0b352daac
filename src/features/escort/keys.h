// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_DoubleCombatPanel = "DoubleCombatPanel";
inline constexpr Key kCCB_MyFleetPanel = "MyFleetPanel";
inline constexpr Key kCCB_NavigationDialogPanel = "NavigationDialogPanel";
inline constexpr Key kCCB_NavigationFightWinPanel = "NavigationFightWinPanel";
inline constexpr Key kCCB_NavigationLogDetailPanel = "NavigationLogDetailPanel";
inline constexpr Key kCCB_NavigationLogPanel = "NavigationLogPanel";
inline constexpr Key kCCB_SingleCombatPanel = "SingleCombatPanel";
