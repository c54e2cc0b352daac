// Letters, tasks and achievements as the server keeps them.
#include "fixture.h"

#include "account.pb.h"
#include "arena.pb.h"
#include "mail.pb.h"
#include "task.pb.h"
#include "vip.pb.h"

namespace {

struct Errands : PracticeTest {
  std::unique_ptr<Line> line;
  Errands() {
    useWorld();
    line = play();
  }
  std::string refused(const Message& asked) {
    line->send(asked);
    return line->await<ErrorMessage>().msg();
  }
  RoleBaseInfo role() { return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo(); }
  auto letters() { return line->ask<MailResultMessage>(MailRequestMessage()).mailitems(); }
  TaskStruct task(int id) {
    const auto all = line->ask<TaskQueryResultMessage>(TaskQueryRequestMessage());
    for (auto& task : all.dailytasks())
      if (task.id() == id) return task;
    return {};
  }
  static TaskDrawRequestMessage take(int list, int id) {
    TaskDrawRequestMessage take;
    take.set_type(list);
    take.set_id(id);
    return take;
  }
};

TEST_F(Errands, ALettersGiftsAreTakenOnceAndItsWordsStay) {
  ASSERT_EQ(letters().size(), 1);  // the welcome
  MailDrawRequestMessage take;
  take.set_id(std::to_string(letters()[0].timestamp()));
  const int before = role().diamond();
  line->ask<MailDrawResultMessage>(take);
  EXPECT_EQ(role().diamond(), before + 100);
  EXPECT_EQ(refused(take), "附件已经领取过了");
  EXPECT_TRUE(letters()[0].readtime() && letters()[0].mailaward().empty());
  server->command("letter 新的 10410001 5");
  server->command("letter 更新的");
  EXPECT_EQ(letters()[0].title(), "更新的");
  EXPECT_GT(letters()[0].timestamp(), letters()[1].timestamp());
  for (int day = 0; day < 8; ++day) server->command("day +1");
  ASSERT_EQ(letters().size(), 2);  // gifts wait: this one, and what a week on board has earned
  for (int i = 0; i < 40; ++i) server->command("letter 空的");
  const auto left = letters();
  ASSERT_EQ(left.size(), 30);  // as many as the client shows
  EXPECT_EQ(left[29].title(), "新的");
}

TEST_F(Errands, TheArenaPaysByLetter) {
  server->command("level 60");
  ArenaStartFightRequestMessage fight;
  fight.set_playeruid(line->ask<ArenaQueryResultMessage>(ArenaQueryRequestMessage()).playersimpleinfo(0).playeruid());
  line->ask<ArenaFightOverResultMessage>(fight);
  const int coins = role().shengwang();
  server->command("day +1");
  const auto prize = letters()[0];
  EXPECT_EQ(prize.sendertype(), netmessage::mail_pb::arenaSender);
  ASSERT_EQ(prize.mailaward_size(), 1);
  EXPECT_EQ(role().shengwang(), coins);
  MailDrawRequestMessage take;
  take.set_id(std::to_string(prize.timestamp()));
  line->ask<MailDrawResultMessage>(take);
  EXPECT_EQ(role().shengwang(), coins + prize.mailaward(0).itemnum());
}

TEST_F(Errands, ATaskCountsWhatWasDoneTodayAndPaysOnce) {
  EXPECT_EQ(task(15).state(), 0);
  EXPECT_EQ(refused(take(1, 15)), "现在还不能领取");
  EXPECT_EQ(refused(take(3, 15)), "没有这个任务");
  server->command("set diamond 5000");
  VipBuyTiliCoinRequest gold;
  gold.set_type(2);
  line->ask<VipBuyTiliCoinResult>(gold);
  EXPECT_EQ(task(15).state(), 1);
  EXPECT_EQ(line->ask<TaskDrawResultMessage>(take(1, 15)).id(), 15);
  EXPECT_EQ(task(15).state(), 2);
  EXPECT_EQ(refused(take(1, 15)), "现在还不能领取");
  server->command("day +1");
  EXPECT_EQ(task(15).state(), 0);
}

TEST_F(Errands, ATaskIsOfferedOnceItsRoomIsOpen) {
  server->command("level 13");
  EXPECT_EQ(task(10).id(), 0) << "to rob somebody";
  server->command("level 14");
  EXPECT_EQ(task(10).id(), 10);
}

TEST_F(Errands, AnAchievementIsKept) {
  ChengjiuDrawRequestMessage take;
  take.set_type(1);
  take.set_id("101");
  EXPECT_EQ(refused(take), "现在还不能领取");
  server->command("level 10");
  const int before = role().diamond();
  line->ask<ChengjiuDrawResultMessage>(take);
  EXPECT_EQ(role().diamond(), before + 50);
  restart();
  line = play();
  EXPECT_EQ(refused(take), "现在还不能领取");
}

}  // namespace
