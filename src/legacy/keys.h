// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_BlackListPanel = "BlackListPanel";
inline constexpr Key kCCB_ChangeShapePanel = "ChangeShapePanel";
inline constexpr Key kCCB_FriendsPanel = "FriendsPanel";
inline constexpr Key kCCB_FubenPanel = "FubenPanel";
inline constexpr Key kCCB_LoadingYunPanel = "LoadingYunPanel";
inline constexpr Key kCCB_LogoPanel = "LogoPanel";
inline constexpr Key kCCB_NewLoginPanel = "NewLoginPanel";
inline constexpr Key kCCB_PPLineupPanel = "PPLineupPanel";
inline constexpr Key kCCB_ShengjiCardListPanel = "ShengjiCardListPanel";
inline constexpr Key kCCB_ShengJiePanel = "ShengJiePanel";
inline constexpr Key kCCB_StoneRemovePanel = "StoneRemovePanel";
inline constexpr Key kCCB_TroopsItem = "TroopsItem";
