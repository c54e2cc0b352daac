// Texts that explain the game.
#pragma once
#include "list.h"

// The rules of a feature, in a box of their own.
namespace ShuomingPanel {
void show(const std::string& text);
}
void showRules(std::string_view feature);  // as the table of rules has them: "arena"

// A long text in a scroller, in place of the one before, from its beginning.
void showText(ScrollView& view, const std::string& text);
