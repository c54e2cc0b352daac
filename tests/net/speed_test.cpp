#include <ctime>

#include "account.pb.h"
#include "fight.pb.h"
#include "net_test.h"

// Figures hold for the build that is played.
#ifndef __SANITIZE_ADDRESS__
namespace {

// Of work by this thread alone: the machine may be busy.
template <class F> double milliseconds(F fn) {
  const auto now = [] {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
  };
  const double start = now();
  fn();
  return now() - start;
}

TEST_F(NetTest, TenThousandPushesInASecondDontHoldUpTheFrame) {
  ASSERT_TRUE(connect());
  struct Ear : Listening {
  } ear;
  int heard = 0;
  ear.on<LoadPlayerResultMessage>([&](auto& m) { heard += m.rolebaseinfo().level() == 60; });
  LoadPlayerResultMessage push;
  push.mutable_rolebaseinfo()->set_level(60);
  push.mutable_rolebaseinfo()->set_playername("船长");
  std::thread server([&] {
    for (int i = 0; i < 10'000; ++i) peer.tell(push);
  });
  double longest = 0, all = 0;
  for (int frame = 0; heard < 10'000 && frame < 1000; ++frame) {
    const double step = milliseconds([&] { director.step(1 / 60.); });
    longest = std::max(longest, step);
    all += step;
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
  }
  server.join();
  RecordProperty("longest_frame_ms", std::to_string(longest));
  EXPECT_EQ(heard, 10'000);
  EXPECT_LT(longest, 50);
  EXPECT_LT(all, 1000);
}

TEST(Messages, AFightOf240CastsIsReadInAMillisecond) {
  FightRecordResult fight;
  for (int round = 1; round <= 30; ++round) {
    auto* casts = fight.add_hurtround();
    casts->set_round(round);
    for (int cast = 1; cast <= 8; ++cast) {
      auto* detail = casts->add_hurtdetail();
      detail->set_skillid(20000 + cast);
      detail->set_attacker(cast);
      detail->set_currenthp(123456);
      detail->set_currenthplimit(234567);
      for (int target = 1; target <= 3; ++target) {
        auto* hurt = detail->add_hurt();
        hurt->set_attacked(-target);
        hurt->set_currenthp(98765);
        auto* result = hurt->add_hurtresult();
        result->set_hurttype(netmessage::fight_pb::shanghai);
        result->add_hurtvalue(-4321);
      }
    }
  }
  const auto bytes = fight.SerializeAsString();
  double best = 1000;
  for (int i = 0; i < 20; ++i) best = std::min(best, milliseconds([&] { FightRecordResult().ParseFromString(bytes); }));
  RecordProperty("parse_ms", std::to_string(best));
  EXPECT_LT(best, 1);
}

}  // namespace
#endif
