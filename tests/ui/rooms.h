// Keys of screens above this floor: its tests put up screens of their own under these names.
#pragma once
#include "key.h"

inline constexpr Key kCCB_ChatPanel = "ChatPanel";
inline constexpr Key kCCB_DrawCardItem = "DrawCardItem";
inline constexpr Key kCCB_GuozhanMapItem = "GuozhanMapItem";
inline constexpr Key kCCB_KapaiBeibaoItem = "KapaiBeibaoItem";
inline constexpr Key kCCB_LoadingYunPanel = "LoadingYunPanel";
inline constexpr Key kCCB_MailPanel = "MailPanel";
inline constexpr Key kCCB_PropPanel = "PropPanel";
inline constexpr Key kCCB_ProtectPrincessPanel = "ProtectPrincessPanel";
inline constexpr Key kCCB_PvpItem = "PvpItem";
inline constexpr Key kCCB_ServerPanel = "ServerPanel";
inline constexpr Key kCCB_TaskItem = "TaskItem";
inline constexpr Key kCCB_TechItem = "TechItem";
