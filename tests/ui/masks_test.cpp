// What covers the screen while the player waits, on a stepped clock.
#include "account.pb.h"
#include "fixture.h"
#include "loading_panel.h"
#include "masks.h"
#include "ui_keys.h"

namespace {

struct Masks : GameTest {
  // Looks for the outlet of the waiting text. A mask can block taps before this is visible, so the
  // tests ask seen() and blocked() separately.
  bool seen() const { return shown("descTTF"); }
};

TEST_F(Masks, ARequestBlocksAtOnceAndShowsAfterHalfASecond) {
  ASSERT_TRUE(connect());
  client.send(VersionRequestMessage{});
  EXPECT_TRUE(blocked());
  pass(0.4);
  EXPECT_FALSE(seen());
  // The mask's timer must survive this. The second request comes 0.4 seconds after the first and
  // must not start the half second again: 0.2 later the mask is to be seen.
  tickHandler().clear();  // a page closes meanwhile
  client.send(VersionRequestMessage{});
  pass(0.2);
  EXPECT_TRUE(seen());
  pass(11);  // nobody answers
  EXPECT_FALSE(seen());
  EXPECT_FALSE(blocked());
}

TEST_F(Masks, TheDotsCount) {
  SmallLoading2::show();
  std::vector<std::string> texts;
  for (int i = 0; i < 4; ++i) {
    pass(1);
    texts.push_back(text("descTTF"));
  }
  // After three dots the count begins again at one.
  EXPECT_THAT(texts, testing::ElementsAre("连接中.", "连接中..", "连接中...", "连接中."));
}

TEST_F(Masks, EachHasItsOwnEnd) {
  SmallLoading2::show();
  pass(3);
  // Removed after three seconds. The mask shown next must run its own full time and not end when
  // this one would have.
  SmallLoading2::remove();
  EXPECT_FALSE(blocked());
  SmallLoading2::show();
  pass(10);
  // Showing it again at ten seconds doesn't extend it: it is still there at 14.5 and gone at 15.5,
  // counted from its first show.
  SmallLoading2::show();  // the same one, no longer than before
  tickHandler().clear();
  pass(4.5);  // the first one would have ended
  EXPECT_TRUE(blocked());
  pass(1);
  EXPECT_FALSE(blocked());

  SmallLoading::show();
  pass(39);
  EXPECT_TRUE(blocked());
  pass(1.5);
  EXPECT_FALSE(blocked());

  SmallLoading3::show();
  SmallLoading3::remove();
  // The removal still under way must not take the new mask with it.
  SmallLoading3::show();  // while the first is on its way out
  pass(59);
  EXPECT_TRUE(blocked());
  pass(1.5);
  EXPECT_FALSE(blocked());
  SmallLoading3::show();
  client.closeSocket();  // what it waits for can't come any more
  pass(0.1);
  EXPECT_FALSE(blocked());
}

TEST_F(Masks, ARequestOfAClosedScreenIsNotWaitedFor) {
  screen<Screen>("Asking", "<layout/>");
  // The game isn't connected, so the request has to wait. Once its screen is gone the callback
  // must not run, and the mask has no reason to stay.
  gameUI().add("Asking").request([] { FAIL() << "sent for nobody"; });
  EXPECT_TRUE(blocked());
  gameUI().removeNow("Asking");
  pass(0.3);
  EXPECT_FALSE(blocked());
}

TEST_F(Masks, ARequestIsCoveredUntilItsAnswerThoughNobodyHearsIt) {
  ASSERT_TRUE(connect());
  client.wonder(PingMessage{}, {});  // nobody waits for this one
  // Takes the ping off the line, so that the next message read below is the screen's request and
  // its number fits the answer.
  next();
  screen<Screen>("Asking", "<layout/>");
  auto& asking = gameUI().add("Asking");
  asking.request(VersionRequestMessage());
  EXPECT_TRUE(blocked());
  pass(1);
  EXPECT_TRUE(blocked());
  peer.tell(VersionResultMessage{}, int(next().sid));
  EXPECT_TRUE(until([] { return !gameUI().get(kCCB_SmallLoading2); }));
  EXPECT_FALSE(blocked());
}

TEST_F(Masks, TheLoadingScreenFollowsTheLoader) {
  // No panel is open yet, so this call must simply do nothing.
  LoadingPanel::setText1("nobody listens");
  table("systemTips", "{}");
  LoadingPanel::show("加载中");
  // With no tips in the table, a built-in one is shown.
  EXPECT_EQ(text("tipsNod"), "金币不足的小伙伴请快快参加保卫公主活动，会有惊喜哦！");
  auto left = [&](const std::string& text) { return shown(text)->screenBox().x; };
  assetHandler().loadingPanel.setText2("(50%)");
  assetHandler().loadingPanel.setProgress(0.5);
  EXPECT_EQ(dynamic_cast<Bar*>(shown("progressSpr"))->percent(), 50);
  const auto box = shown("(50%)")->screenBox();
  // On a screen 640 wide, the pair is centred when its left edge and its right edge add up to 640.
  EXPECT_NEAR(left("加载中") + box.right(), 640, 1);  // the pair is centred
  EXPECT_NEAR(shown("加载中")->screenBox().right(), box.x, 0.1);
  assetHandler().loadingPanel.remove();
  pass(0.1);
  EXPECT_FALSE(shown("加载中"));
}

}  // namespace
