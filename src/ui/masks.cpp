/*
 * Three waiting masks share one layout and its moving dots, and each has a timer that closes it if
 * nothing else does. The one for requests blocks touches while still unseen. The short one counts
 * how often it was asked for, so that the answers to an earlier wait don't end a later one.
 * Piece::request() puts this together: mask, work, then removal with the answers.
 */
#include "masks.h"

#include "game_ui.h"
#include "touch_priority.h"
#include "ui_keys.h"

namespace {

constexpr auto kLayout = "SmallLoading";

void startMoving(Screen& mask) {
  mask.ui.run("turnTL");
  // The count lives in the lambda and runs 1, 2, 3, 1; the first text is set after one second.
  mask.every(1, [label = &mask.ui.get<Label>("descTTF"), dots = 0]() mutable {
    dots = dots % 3 + 1;
    label->setText("连接中" + std::string(size_t(dots), '.'));
  });
}

class RequestMask : public Screen {
 public:
  static constexpr auto key = kCCB_SmallLoading;
  static constexpr auto layout = kLayout;
  explicit RequestMask(Layout& l) : Screen(l) {
    startMoving(*this);
    node().onTouch({.began = [](Point) { return true; }, .priority = kUITouchPriority_LoadingMask, .veil = true});
    node().setVisible(false);
    after(
        0.5, [this] { node().setVisible(true); }, Pace::player);
    after(
        40, [this] { close(); }, Pace::player);  // the client and web requests give up before
  }
  // Does nothing, so a call from outside can't show the mask before its half second is over. The
  // constructor sets the node itself.
  void setVisible(bool) override {}  // it decides itself when it is seen
  bool closesAtOnce() const override { return true; }
};

class WaitMask : public BasePanel {
 public:
  WaitMask(Layout& l, double longest) : BasePanel(l) {
    layerTouch()->setOpacity(0);
    layerTouch()->touchHandler()->veil = true;
    startMoving(*this);
    after(
        longest, [this] { close(); }, Pace::player);
  }
};

class ShortWait : public WaitMask {
 public:
  static constexpr auto key = kCCB_SmallLoading2;
  static constexpr auto layout = kLayout;
  explicit ShortWait(Layout& l) : WaitMask(l, SmallLoading2::kLongest) {}
  bool closesAtOnce() const override { return true; }
  int shown = 0;                         // how often it was asked for
  // Taken once, when the mask is made. Another show() on the open mask raises the count above but
  // leaves this number.
  const int before = client().latest();  // other requests, for which nobody waits under it
};

class LongWait : public WaitMask {
 public:
  static constexpr auto key = kCCB_SmallLoading3;
  static constexpr auto layout = kLayout;
  explicit LongWait(Layout& l) : WaitMask(l, 60) {
    keep(client().cut.connect([this] { close(); }));
  }
};

const RegisterScreen<RequestMask> request;
const RegisterScreen<ShortWait> shortWait;
const RegisterScreen<LongWait> longWait;

}  // namespace

void SmallLoading::show() { gameUI().openOrGet<RequestMask>(kUIDepth_high); }
void SmallLoading::remove() { gameUI().remove(kCCB_SmallLoading); }
void SmallLoading2::show() { ++gameUI().openOrGet<ShortWait>(kUIDepth_high).shown; }
void SmallLoading2::removeWhenAnswered() {
  auto* mask = gameUI().get<ShortWait>();
  if (!mask) return;
  // Suppose the count is 1 here. If show() comes again before the answers, it is 2, the comparison
  // fails and the mask stays for the later wait. The lambda holds a bare pointer, hence
  // whileAlive().
  client().whenAnswered(mask->whileAlive([mask, then = mask->shown] {
    if (mask->shown == then) mask->close();
  }),
                        mask->before);
}
void SmallLoading2::remove() { gameUI().remove(kCCB_SmallLoading2); }
void SmallLoading3::show() { gameUI().openOrGet(kCCB_SmallLoading3, kUIDepth_high); }
void SmallLoading3::remove() { gameUI().remove(kCCB_SmallLoading3); }

// The mask is up before the work starts 0.2 seconds later. The removal must be asked for after
// fn(), since it covers what has been sent by then.
void Piece::request(std::function<void()> fn) {
  SmallLoading2::show();
  scheduler().after(0.2, [fn = answering(std::move(fn))]() mutable {
    fn();
    SmallLoading2::removeWhenAnswered();
  });
}
