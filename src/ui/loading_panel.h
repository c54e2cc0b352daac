// The loading screen: a bar, two texts in one line, and a tip. All but show() do nothing while it is closed.
#pragma once
#include "pch.h"

// What players are told when the tables have no tip for them.
inline constexpr auto kUsualTip = "[color=FFFFFF]金币不足的小伙伴请快快参加保卫公主活动，会有惊喜哦！[/color]";

namespace LoadingPanel {
void show(const std::string& text);
void setText1(const std::string& text);
void setText2(const std::string& text);  // usually the percentage
void setProgress(double fraction);       // 0 to 1
void remove();
}  // namespace LoadingPanel
