// The notices that scroll across the screen, whatever is open. Whoever adds one to dataCenter().notifications() calls
// this. During a fight and on the loading screen they wait until the next one is added.
#pragma once
#include "pch.h"

void showNotices();
std::string drawTip();  // one of the game's own; "": there is none

struct NoticeRun {
  std::string text, color;  // six digits
  bool operator==(const NoticeRun&) const = default;
};
// "[color=8e0922]text[/color][color=46230d]more[/color]" with nothing between its runs; nothing for a broken one.
std::optional<std::vector<NoticeRun>> readNotice(std::string_view text);
