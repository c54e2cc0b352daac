// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_CaptainAwakenItem = "CaptainAwakenItem";
inline constexpr Key kCCB_CardLevelUpPanel = "CardLevelUpPanel";
inline constexpr Key kCCB_CardTalentPanel = "CardTalentPanel";
inline constexpr Key kCCB_ChoiceSkillDetailsPanel = "ChoiceSkillDetailsPanel";
inline constexpr Key kCCB_ChoiceSkillPanel = "ChoiceSkillPanel";
inline constexpr Key kCCB_ShengPinPanel = "ShengPinPanel";
inline constexpr Key kCCB_StageUpPanel = "StageUpPanel";
