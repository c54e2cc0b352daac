// The keys of this room's screens, but for those that a lower room or floor calls: they stand there.
#pragma once
#include "key.h"

inline constexpr Key kCCB_DrawCardAwardPanel = "DrawCardAwardPanel";
inline constexpr Key kCCB_DrawCardAwardPeoPanel = "DrawCardAwardPeoPanel";
inline constexpr Key kCCB_DrawCardBigPanel = "DrawCardBigPanel";
inline constexpr Key kCCB_DrawCardEffectPanel = "DrawCardEffectPanel";
inline constexpr Key kCCB_DrawCardItem = "DrawCardItem";
inline constexpr Key kCCB_SevenDayAwardPanel = "SevenDayAwardPanel";
