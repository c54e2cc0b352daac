// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_CardLevelUpPanel = "CardLevelUpPanel";
inline constexpr Key kCCB_CardTalentPanel = "CardTalentPanel";
inline constexpr Key kCCB_HeroShowPanel = "HeroShowPanel";
inline constexpr Key kCCB_KapaiBeibaoItem = "KapaiBeibaoItem";
inline constexpr Key kCCB_ShengPinPanel = "ShengPinPanel";
inline constexpr Key kCCB_SoliderShowPanel = "SoliderShowPanel";
inline constexpr Key kCCB_ZhenrongItem = "ZhenrongItem";
