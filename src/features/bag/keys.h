// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_BeibaoItem = "BeibaoItem";
inline constexpr Key kCCB_ChoiceBoxPanel = "ChoiceBoxPanel";
inline constexpr Key kCCB_FilterPanel = "FilterPanel";
inline constexpr Key kCCB_PrayAwardPanel = "PrayAwardPanel";
inline constexpr Key kCCB_PrayConfirmPanel = "PrayConfirmPanel";
inline constexpr Key kCCB_PrayItem = "PrayItem";
inline constexpr Key kCCB_PropPanel = "PropPanel";
inline constexpr Key kCCB_SalePursesPanel = "SalePursesPanel";
inline constexpr Key kCCB_UseAllGoldBoxAndTreasurePanel = "UseAllGoldBoxAndTreasurePanel";
