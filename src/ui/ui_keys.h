// The keys of this floor's screens, and of those above that it and the channels know by name.
#pragma once
#include "key.h"

inline constexpr Key kCCB_LevelUpPanel = "LevelUpPanel";
inline constexpr Key kCCB_LoadGamePanel = "LoadGamePanel";
inline constexpr Key kCCB_LoadingPanel = "LoadingPanel";
inline constexpr Key kCCB_MainPanel = "MainPanel";
inline constexpr Key kCCB_NotificationPanel = "NotificationPanel";
inline constexpr Key kCCB_PvpShuomingPanel = "PvpShuomingPanel";
inline constexpr Key kCCB_RechargeWebViewPanel = "RechargeWebViewPanel";
inline constexpr Key kCCB_ShuomingPanel = "ShuomingPanel";
inline constexpr Key kCCB_SmallLoading = "SmallLoading";
inline constexpr Key kCCB_SmallLoading2 = "SmallLoading2";
inline constexpr Key kCCB_SmallLoading3 = "SmallLoading3";
inline constexpr Key kCCB_StrategyPanel = "StrategyPanel";
inline constexpr Key kCCB_SystemSetPanel = "SystemSetPanel";
