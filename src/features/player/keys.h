// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ChangeNamePanel = "ChangeNamePanel";
inline constexpr Key kCCB_ExchangePanel = "ExchangePanel";
inline constexpr Key kCCB_ExchangeSuccessPanel = "ExchangeSuccessPanel";
inline constexpr Key kCCB_NoticePanel = "NoticePanel";
inline constexpr Key kCCB_PlayerHeadPanel = "PlayerHeadPanel";
