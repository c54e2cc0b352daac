// A screen's key is the name of the screen, its layout and its class. It stands in the keys.h of its room. Rows and
// other pieces have none: they name their layout themselves.
#pragma once
#include "pch.h"

using Key = std::string_view;

// What lies above what, among the screens and loose nodes of gameUI().
inline constexpr int kUIDepth_above = INT_MIN;  // above the screen whose tap opens it: at its depth, or low
inline constexpr int kUIDepth_bg = -10;         // the fight's toolbar
inline constexpr int kUIDepth_low = 0;          // pages, most panels, simple alerts
inline constexpr int kUIDepth_mid = 20;
inline constexpr int kUIDepth_high = 40;    // busy masks, the loading screen, the story box
inline constexpr int kUIDepth_alert = 100;  // the scrolling notices
inline constexpr int kUIDepth_guide = 200;
inline constexpr int kUIDepth_highAlert = 250;  // level-up; the new-system banner and the spotlight just above
inline constexpr int kUIDepth_notice = 300;     // also toasts
inline constexpr int kUIDepth_question = 400;   // what must be answered first: the connection is lost
