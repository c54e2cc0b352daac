#include "tap.h"

#include "action.h"
#include "sound_handler.h"

void onTap(Node& node, std::function<void()> fn, const TapRule& rule) {
  struct Finger {
    Point start;
    bool moved = false;
  };
  auto finger = std::make_shared<Finger>();
  node.onTouch({.began = [=](Point p) {
                  *finger = {p};
                  if (rule.held) rule.held(true);
                  if (rule.atOnce) fn();
                  return true;
                },
                .moved = [=](Point p) {
                  const Point way = p - finger->start;
                  if (finger->moved || std::max(std::abs(way.x), std::abs(way.y)) <= rule.reach) return;
                  finger->moved = true;
                  if (rule.held) rule.held(false);
                },
                .ended = [=, &node](Point p) {
                  if (rule.held && !finger->moved) rule.held(false);
                  const bool left = rule.inside && !node.screenBox().contains(p);
                  if (!rule.atOnce && !finger->moved && !left) fn();
                },
                .swallow = false});
}

void onPop(Button& button, std::function<void()> fn) {
  button.onTap([&button, fn = std::move(fn), busy = std::make_shared<bool>(false)] {
    if (std::exchange(*busy, true)) return;
    soundHandler().playUISound("ui_bt_normal");
    const float scale = button.scale();
    button.run(act::sequence(act::scaleTo(0.05, scale * 1.1f), act::scaleTo(0.05, scale), act::call([fn, busy] {
                               *busy = false;
                               fn();
                             })));
  });
}
