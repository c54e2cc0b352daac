// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_CaptainAwakenItem = "CaptainAwakenItem";
inline constexpr Key kCCB_ChoiceSkillDetailsPanel = "ChoiceSkillDetailsPanel";
inline constexpr Key kCCB_ChoiceSkillPanel = "ChoiceSkillPanel";
inline constexpr Key kCCB_StageUpPanel = "StageUpPanel";
