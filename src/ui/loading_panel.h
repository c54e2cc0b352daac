// The loading screen: a bar, two texts in one line, and a tip. All but show() do nothing while it is closed.
#pragma once
#include "pch.h"

namespace LoadingPanel {
void show(const std::string& text);
void setText1(const std::string& text);
void setText2(const std::string& text);  // usually the percentage
void setProgress(double fraction);       // 0 to 1
void remove();
}  // namespace LoadingPanel
