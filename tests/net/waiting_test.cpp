#include "account.pb.h"
#include "message_blocker.h"
#include "net_test.h"
#include "x_time.h"

namespace {

struct Waiting : NetTest {
  void SetUp() override { ASSERT_TRUE(connect()); }
  struct Ear : Listening {} ear;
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
  answer(0);   // a push
  answer(2);
  EXPECT_TRUE(masked);
  answer(1);
  EXPECT_FALSE(masked);
  pass(12);
  EXPECT_FALSE(masked);
}

TEST_F(Waiting, AllWaitsEndTogetherTenSecondsAfterTheNewest) {
  int resumed = 0;
  client.screens.resumeFightButton = [&] { ++resumed; };
  ask();
  pass(8);
  ask();
  pass(9.9);
  EXPECT_TRUE(masked);
  pass(1.7);
  EXPECT_FALSE(masked);
  EXPECT_EQ(resumed, 1);

  ask();       // a late answer to the others is not one to this
  answer(1);
  EXPECT_TRUE(masked);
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

TEST_F(Waiting, WithoutAnybodyToHearTheAnswerTheWaitLasts) {
  ask();
  peer.tell(PlayerLevelUpResultMessage{}, 1);
  answer(0);   // a push behind it
  pass(9);
  EXPECT_TRUE(masked);
  pass(3);
  EXPECT_FALSE(masked);
}

struct Heartbeat : NetTest {
  struct Ear : Listening {} ear;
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
  EXPECT_EQ(pings(60), 0);
  answer();
  EXPECT_EQ(pings(1), 1);    // none has left by the clock yet
  answer();
  EXPECT_EQ(pings(28), 0);
  EXPECT_EQ(pings(3), 1);
  answer();
  answer();                  // two answers, still one timer
  EXPECT_EQ(pings(32), 1);
  answer();
  xTime().cleanPingHandler();
  EXPECT_EQ(pings(60), 0);
}

}  // namespace
