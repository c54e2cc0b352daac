// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_AddMercenariesDialog = "AddMercenariesDialog";
inline constexpr Key kCCB_GhApplyPanel = "GhApplyPanel";
inline constexpr Key kCCB_GhChangeRemarkDialog = "GhChangeRemarkDialog";
inline constexpr Key kCCB_GhGetSignInAwardDialog = "GhGetSignInAwardDialog";
inline constexpr Key kCCB_GhManageDialog = "GhManageDialog";
inline constexpr Key kCCB_GhMercenariesPanel = "GhMercenariesPanel";
inline constexpr Key kCCB_GhRankPanel = "GhRankPanel";
inline constexpr Key kCCB_GhRecordsPanel = "GhRecordsPanel";
inline constexpr Key kCCB_GhSignInPanel = "GhSignInPanel";
inline constexpr Key kCCB_GonghuiLogoPanel = "GonghuiLogoPanel";
inline constexpr Key kCCB_NoHaveGonghuiItem = "NoHaveGonghuiItem";
