// The keys of the fight's screens, and of the results that it ends on.
#pragma once
#include "key.h"

inline constexpr Key kCCB_DMBossResultPanel = "DMBossResultPanel";
inline constexpr Key kCCB_DMResultPanel = "DMResultPanel";
inline constexpr Key kCCB_ExploreResultPanel = "ExploreResultPanel";
inline constexpr Key kCCB_FightToolbar = "FightToolbar";
inline constexpr Key kCCB_GhFubenResult = "GhFubenResult";
inline constexpr Key kCCB_GhPvpResultPanel = "GhPvpResultPanel";
inline constexpr Key kCCB_NewbieGuidePanel = "NewbieGuidePanel";
inline constexpr Key kCCB_ProtectResultPanel = "ProtectResultPanel";
inline constexpr Key kCCB_PvpResultPanel = "PvpResultPanel";
inline constexpr Key kCCB_ResultPanel = "ResultPanel";
inline constexpr Key kCCB_RobResultPanel = "RobResultPanel";
inline constexpr Key kCCB_SettlementPanel = "SettlementPanel";
inline constexpr Key kCCB_WorldBossResult = "WorldBossResult";
