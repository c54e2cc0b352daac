#include "task_icon.h"

#include "frames.h"

void showTaskIcon(Piece& cell, Node& holder, const std::string& icon, IconFrom from) {
  constexpr float room = 90;
  auto picture = std::make_shared<Sprite>("null.png");
  if (!icon.empty()) {
    const bool own = from == IconFrom::task || !frames().has(icon + ".png");
    if (own) cell.sheet("task/" + icon + ".plist");
    picture->setFrame(own ? "rw_" + icon + ".png" : icon + ".png");
  }
  showIcon(holder, {.node = picture, .name = ""}, std::min(1.f, room / std::max(picture->width(), picture->height())));
}
