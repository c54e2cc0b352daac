// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_DrawCardAwardPanel = "DrawCardAwardPanel";
inline constexpr Key kCCB_DrawCardAwardPeoPanel = "DrawCardAwardPeoPanel";
inline constexpr Key kCCB_DrawCardBigPanel = "DrawCardBigPanel";
inline constexpr Key kCCB_DrawCardEffectPanel = "DrawCardEffectPanel";
