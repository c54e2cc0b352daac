// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ChangeNamePanel = "ChangeNamePanel";
inline constexpr Key kCCB_ExchangePanel = "ExchangePanel";
inline constexpr Key kCCB_ExchangeSuccessPanel = "ExchangeSuccessPanel";
inline constexpr Key kCCB_NewSystemOpen = "NewSystemOpen";
inline constexpr Key kCCB_NoticePanel = "NoticePanel";
inline constexpr Key kCCB_PersonInfoPanel = "PersonInfoPanel";
inline constexpr Key kCCB_PlayerHeadPanel = "PlayerHeadPanel";
