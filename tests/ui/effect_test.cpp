// Decorative animations: how long they last, and that nothing of them stays.
#include "fixture.h"

namespace {

struct Effects : GameTest {
  static constexpr auto sheet = "ui_effect/ui_liangdian/ui_liangdian.plist";  // 8 frames
  std::shared_ptr<Node> parent = std::make_shared<Node>();
  int passes = 0;
  Effects() { gameUI().addChild(parent); }
  std::shared_ptr<UIEffect> play(EffectOptions options) {
    // A test that brings its own callback takes over the end of each pass, and passes then counts
    // only what that callback adds.
    if (!options.over) options.over = [this] { ++passes; };
    return UIEffect::play(options.kind == EffectOptions::frames ? "ui_liangdian" : "baoxianghuangdong", *parent, {},
                          options);
  }
};

TEST_F(Effects, OneThatPlaysOnceGoesByItself) {
  play({});
  // The eight frames are still playing at 0.7 seconds and over by 0.9.
  pass(0.7);
  EXPECT_EQ(parent->children().size(), 1u);
  pass(0.2);
  EXPECT_EQ(passes, 1);
  EXPECT_TRUE(parent->children().empty());
  // The sheet is let go some time after its last effect, not at once.
  pass(3);
  EXPECT_FALSE(sheetRegistry().isRegistered(sheet));
}

TEST_F(Effects, ALoopingOneStaysUntilItIsStopped) {
  auto effect = play({.loop = true});
  pass(2.5);
  // At about 0.8 seconds a pass, the third ends near 2.4.
  EXPECT_EQ(passes, 3);
  effect->stop();
  effect->stop();
  // Once stopped, an effect can't be revived, and a second stop does no harm.
  effect->playAgain();
  pass(1);
  EXPECT_EQ(passes, 3);
  EXPECT_TRUE(parent->children().empty());
}

TEST_F(Effects, ItsEndMayStopIt) {
  for (auto kind : {EffectOptions::frames, EffectOptions::skeletal}) {
    std::shared_ptr<UIEffect> effect;
    // Stopping from within the callback may let go of the callback itself. Reading name after
    // stop() shows that what it captured is still alive, and the 100 shows that it ran just once
    // although the effect loops.
    const std::string name(100, 'x');  // held by the callback alone
    effect = play({.kind = kind, .loop = true, .over = [&, name] {
                     effect->stop();
                     passes += int(name.size());
                   }});
    pass(10);
    EXPECT_EQ(std::exchange(passes, 0), 100);
  }
}

TEST_F(Effects, ItEndsWithWhatItLiesOn) {
  pass(0.1);
  const auto before = director.counts();
  for (auto kind : {EffectOptions::frames, EffectOptions::skeletal}) {
    play({.kind = kind, .loop = true});
    // Nobody calls stop() here: taking the node away has to end the effect and return the
    // director's counts to what they were before.
    parent->removeAllChildren();
    pass(3.1);
    EXPECT_EQ(director.counts(), before);
  }
  EXPECT_FALSE(sheetRegistry().isRegistered(sheet));
}

}  // namespace
