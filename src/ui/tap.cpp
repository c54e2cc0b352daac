#include "tap.h"

#include "action.h"
#include "sound_handler.h"

void onTap(Node& node, std::function<void()> fn, float reach) {
  node.onTouch({.began = [](Point) { return touches().takeTap(); },
                .ended =
                    [fn = std::move(fn), reach](Point) {
                      if (touches().travelled() <= reach) fn();
                    },
                .cancelled = [](Point) {},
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
