// The keys of this room's screens, but for those that a lower floor knows, too.
#pragma once
#include "key.h"

inline constexpr Key kCCB_HeroShowPanel = "HeroShowPanel";
inline constexpr Key kCCB_PeopleInfoPanel = "PeopleInfoPanel";
inline constexpr Key kCCB_SoliderShowPanel = "SoliderShowPanel";
inline constexpr Key kCCB_SuipianDialogPanel = "SuipianDialogPanel";
