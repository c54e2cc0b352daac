// What the game scene announces when the app goes to the background and comes back.
#pragma once

namespace CommonEvent {
inline constexpr auto ON_ENTER_BACKGROUND = "ON_ENTER_BACKGROUND";
inline constexpr auto ON_ENTER_FOREGROUND = "ON_ENTER_FORGROUND";
}  // namespace CommonEvent
