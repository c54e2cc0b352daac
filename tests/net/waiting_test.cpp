#include "account.pb.h"
#include "message_blocker.h"
#include "net_test.h"
#include "x_time.h"

namespace {

struct Waiting : NetTest {
  void SetUp() override { ASSERT_TRUE(connect()); }
  struct Ear : Listening {
  } ear;
  int answers = 0;
  void ask() {
    client.send(LoadPlayerRequestMessage{});
    asked = next();
  }
  void answer(int sid) {
    const int before = answers;
    peer.tell(LoadPlayerResultMessage{}, sid);
    ASSERT_TRUE(until([&] { return answers > before; }));
  }
  Waiting() {
    ear.on<LoadPlayerResultMessage>([this] { ++answers; });
  }
  WireMessage asked;
};

TEST_F(Waiting, TheAnswerWithItsNumberEndsTheWait) {
  ask();
  ask();
  answer(0);  // a push
  answer(2);
  EXPECT_TRUE(masked);
  answer(1);
  EXPECT_FALSE(masked);
  pass(12);
  EXPECT_FALSE(masked);
}

TEST_F(Waiting, TheMaskGoesTenSecondsAfterTheNewest) {
  ask();
  pass(8);
  ask();
  pass(9.9);
  EXPECT_TRUE(masked);
  pass(1.7);
  EXPECT_FALSE(masked);

  ask();  // a late answer to the others is not one to this
  answer(1);
  EXPECT_TRUE(masked);
}

// A page may ask for news every few seconds.
TEST_F(Waiting, OneLostAnswerKeepsNobodyWaitingWhileOthersCome) {
  ask();
  for (int sid = 2; sid < 6; ++sid) {
    pass(4);
    ask();
    answer(sid);
    EXPECT_EQ(masked, sid < 4);
  }
}

TEST_F(Waiting, ARequestDuringAFightIsNeverWaitedFor) {
  fighting = true;
  ask();
  EXPECT_FALSE(masked);
  answer(1);
  fighting = false;
  ask();
  EXPECT_TRUE(masked);
}

TEST_F(Waiting, AnAnswerThatNobodyHearsOrUnderstandsEndsTheWaitToo) {
  for (auto& frame :
       {encodeFrame(messageId<PlayerLevelUpResultMessage>(), 1, "\x0a\x02\x08\x01"),
        encodeFrame(messageId<PlayerLevelUpResultMessage>(), 2, "\xff\xff"), encodeFrame(0x17770001, 3, "?")}) {
    ask();
    EXPECT_TRUE(masked);
    peer.send(frame);
    answer(0);  // a push behind it
    EXPECT_FALSE(masked);
  }
}

TEST_F(Waiting, OneMaskCoversWhatAnAnswerLeadsTo) {
  std::vector<bool> masks;
  client.screens.showWaiting = [&](bool on) { masks.push_back(on); };
  Ear follower;
  follower.on<LoadPlayerResultMessage>([this](auto& player) {
    if (headSid(player) == 1) client.send(LoadPlayerRequestMessage{});
  });
  ask();
  answer(1);
  answer(2);
  EXPECT_THAT(masks, testing::ElementsAre(true, true, false));
}

TEST_F(Waiting, WhoeverWaitsForAnswersHearsWhenNoneCanComeAnyMore) {
  std::vector<std::string> ended;
  const auto wait = [&](const char* name) { client.whenAnswered([&ended, name] { ended.push_back(name); }); };
  wait("nothing asked");
  ask();
  wait("first");
  ask();
  wait("both");
  answer(2);
  EXPECT_THAT(ended, testing::ElementsAre("nothing asked"));
  answer(1);
  EXPECT_THAT(ended, testing::ElementsAre("nothing asked", "first", "both"));
  ended.clear();
  fighting = true;  // not covered, but waited for all the same
  ask();
  wait("in a fight");
  EXPECT_FALSE(masked);
  EXPECT_THAT(ended, testing::IsEmpty());
  client.closeSocket();
  EXPECT_THAT(ended, testing::ElementsAre("in a fight"));
}

struct Heartbeat : NetTest {
  struct Ear : Listening {
  } ear;
  int answers = 0;
  void SetUp() override {
    ear.on<PingResultMessage>([this] { ++answers; });
    ASSERT_TRUE(connect());
  }
  // The pings that arrive while the game's clocks advance.
  int pings(double seconds) {
    pass(seconds);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    int count = 0;
    for (; auto message = peer.next(); ++count) EXPECT_EQ(message->id, messageId<PingMessage>());
    return count;
  }
  void answer() {
    const int before = answers;
    peer.tell(PingResultMessage{}, 1);
    ASSERT_TRUE(until([&] { return answers > before; }));
  }
};

TEST_F(Heartbeat, APingLeavesEveryThirtySecondsAndNeverBeforeTheLastAnswer) {
  xTime().updatePingInterval(XTime::DEFAULT_PING_INTERVAL);
  EXPECT_EQ(pings(0), 1);
  EXPECT_FALSE(masked) << "nobody has tapped";
  EXPECT_EQ(pings(9.5), 0);
  answer();
  EXPECT_EQ(pings(1), 1);  // none has left by the clock yet
  answer();
  EXPECT_EQ(pings(28), 0);
  EXPECT_EQ(pings(3), 1);
  answer();
  answer();  // two answers, still one timer
  EXPECT_EQ(pings(32), 1);
  answer();
  xTime().cleanPingHandler();
  EXPECT_EQ(pings(60), 0);
}

}  // namespace
