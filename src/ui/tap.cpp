#include "tap.h"

#include "action.h"
#include "sound_handler.h"

void onTap(Node& node, std::function<void()> fn, const TapRule& rule) {
  auto held = [down = std::make_shared<bool>(false), fn = rule.held](bool on) {
    if (std::exchange(*down, on) != on && fn) fn(on);
  };
  node.onTouch({.began =
                    [=](Point) {
                      if (!touches().takeTap()) return false;
                      held(true);
                      if (rule.atOnce) fn();
                      return true;
                    },
                .moved =
                    [=](Point) {
                      if (touches().travelled() > rule.reach) held(false);
                    },
                .ended =
                    [=, &node](Point p) {
                      held(false);
                      const bool left = rule.inside && !node.screenBox().contains(p);
                      if (!rule.atOnce && touches().travelled() <= rule.reach && !left) fn();
                    },
                .cancelled = [=](Point) { held(false); },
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
