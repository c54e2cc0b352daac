// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_LoginAlertPanel = "LoginAlertPanel";
inline constexpr Key kCCB_LoginPanel = "LoginPanel";
inline constexpr Key kCCB_SelectNamePanel = "SelectNamePanel";
inline constexpr Key kCCB_SelectPlayerPanel = "SelectPlayerPanel";
inline constexpr Key kCCB_ServerPanel = "ServerPanel";
