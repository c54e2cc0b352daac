// Tasks, achievements and letters on the screen: their order, one claim for a tap, and where each task leads.
#include "bag/keys.h"
#include "explore/keys.h"
#include "fixture.h"

#include "arena.pb.h"
#include "explore.pb.h"
#include "gonghui.pb.h"
#include "guozhan.pb.h"
#include "heroes/keys.h"
#include "mail.pb.h"
#include "mail/keys.h"
#include "protect.pb.h"
#include "rob.pb.h"
#include "stages/keys.h"
#include "task.pb.h"
#include "tasks/keys.h"
#include "tasks/task_ways.h"
#include "tower/keys.h"

namespace {

struct ErrandsTest : RoomTest {
  ErrandsTest() { connect(); }
  ~ErrandsTest() override { gameUI().clear(true); }
  static std::string textOfBox() {  // all that is written anywhere
    std::string all;
    const std::function<void(const Node&)> read = [&](const Node& node) {
      if (auto* label = dynamic_cast<const Label*>(&node)) all += label->text() + "\n";
      for (auto& child : node.children()) read(*child);
    };
    read(gameUI().container());
    return all;
  }
  void level(int level) {
    role.set_level(level);
    dataCenter().setRoleBaseInfo(role);
  }
};

template <class... Items> TaskQueryResultMessage board(Items... items) {
  TaskQueryResultMessage told;
  for (auto [id, done, state] : {std::array<int, 3>(items)...}) {
    auto& task = *told.add_dailytasks();
    task.set_id(id);
    task.set_done(done);
    task.set_state(state);
  }
  return told;
}
using Task = std::array<int, 3>;

TEST_F(ErrandsTest, WhatCanBeTakenStandsFirstAndIsAskedForOnce) {
  gameUI().add(kCCB_TaskItem);
  ASSERT_TRUE(sent<TaskQueryRequestMessage>());
  answer(board(Task{4, 0, -1}));
  EXPECT_TRUE(shown("限时供应"));
  hear(board(Task{6, 0, -1}));
  EXPECT_FALSE(shown("限时供应")) << "only meals have their hours";
  hear(board(Task{8, 3, 0}, Task{3, 0, 2}, Task{13, 3, 1}, Task{6, 0, -1}, Task{9999, 0, 1}));
  float above = 1e9f;
  for (auto* name : {"以拳会友", "敲敲打打", "出海十趟", "午饭"}) {
    ASSERT_TRUE(shown(name)) << name;
    EXPECT_LT(shown(name)->screenBox().y, above) << name;
    above = shown(name)->screenBox().y;
  }
  EXPECT_TRUE(shown("限时供应")) << "also when they are over";
  tap("领取");
  for (int i = 0; i < 10; ++i) director.step(0.1);
  const auto take = sent<TaskDrawRequestMessage>();
  ASSERT_TRUE(take);
  EXPECT_EQ(take->id(), 13);
  TaskDrawResultMessage taken;
  taken.set_type(1);
  taken.set_id(13);
  answer(taken);
  EXPECT_TRUE(gameUI().get(kCCB_TaskAwardPanel));
  EXPECT_EQ(next().id, messageId<TaskQueryRequestMessage>());  // neither the row nor the button has asked again
  gameUI().removeNow(kCCB_TaskAwardPanel);
  taken.set_type(1 << 28);  // a newer server's
  hear(taken);
  EXPECT_FALSE(gameUI().get(kCCB_TaskAwardPanel));
}

// Every task with a way, below its level and at the highest.
TEST_F(ErrandsTest, EveryTaskLeadsWhereItSays) {
  struct Way {
    std::function<bool()> leads;
    bool locked = true;  // at level 1
  };
  const auto opens = [](Key key) { return [key] { return bool(gameUI().get(key)); }; };
  const auto asks = [this]<class Request>(Request) { return [this] { return bool(sent<Request>()); }; };
  const auto explores = [this](int system) {
    return [this, system] {
      return sent<ExploreMapQueryRequestMessage>().value_or(ExploreMapQueryRequestMessage()).systemid() == system;
    };
  };
  const Way stages{opens(kCCB_FubenItem), false}, arena{asks(ArenaQueryRequestMessage())},
      raid{asks(RobQueryRequestMessage())};
  const std::map<int, Way> daily{{6, {opens(kCCB_BeibaoItem), false}},
                                 {7, {opens(kCCB_KapaiBeibaoItem), false}},
                                 {8, stages},
                                 {9, stages},
                                 {10, raid},
                                 {11, raid},
                                 {12, {asks(ProtectQueryRequestMessage())}},
                                 {13, arena},
                                 {14, {asks(GHQueryRequestMessage())}},
                                 {15, {[] { return textOfBox().find("金币") != std::string::npos; }, false}},
                                 {16, {opens(kCCB_GhFubenListItem)}},
                                 {17, {explores(1001), false}},
                                 {18, {explores(1002), false}},
                                 {19, {explores(1003), false}},
                                 {20, {explores(1004), false}},
                                 {21, {asks(GuozhanQueryRequestMessage())}},
                                 {22, {opens(kCCB_DragonMineItem)}}};
  const std::map<int, Way> weekly{{2, stages}, {3, arena}};

  role.set_gonghuiid(1);
  for (auto list : {TaskList::daily, TaskList::weekly}) {
    auto& ways = list == TaskList::daily ? daily : weekly;
    for (const Row task : list == TaskList::daily ? config().table("dailyTask") : config().table("weekTask")) {
      const auto go = wayOf(list, task.id());
      ASSERT_EQ(bool(go), ways.contains(task.id())) << task.text("taskName");
      for (int at : {1, 60}) {
        if (!go) continue;
        SCOPED_TRACE(fmt::format("{} at level {}", task.text("taskName"), at));
        gameUI().clear(true);
        pass(1.1);                     // the stages open at most once a second
        hear(VersionResultMessage());  // the server is there, though it answers nothing
        level(at);
        go();
        director.step(0.1);
        auto& way = ways.at(task.id());
        if (way.locked && at == 1) EXPECT_THAT(textOfBox(), testing::HasSubstr("级开启"));
        else EXPECT_TRUE(way.leads());
      }
    }
  }
}

TEST_F(ErrandsTest, ALetterIsReadWhenOpenedAndOnlyGiftsAreClaimed) {
  MailResultMessage box;
  for (int i = 0; i < 31; ++i) {
    auto& letter = *box.add_mailitems();
    letter.set_timestamp(i == 29 ? 1'700'000'000'000 : 1'600'000'000'000 + i);
    letter.set_readtime(0);
    letter.set_title(fmt::format("第{}封", i));
    letter.set_msg("[color=ff0000]不是标记[/color]");
  }
  auto& odd = *box.mutable_mailitems(29)->add_mailaward();
  odd.set_itemid(99999999);
  odd.set_itemnum(1);  // a gift that nobody knows
  gameUI().add(kCCB_MailPanel);
  ASSERT_TRUE(sent<MailRequestMessage>());
  answer(box);
  EXPECT_FALSE(shown("第30封"));
  tap("第29封");
  EXPECT_EQ(sent<MailSetReadRequestMessage>()->id(), "1700000000000");
  answer(MailSetReadResultMessage());
  ASSERT_TRUE(sent<MailRequestMessage>());
  answer(box);
  EXPECT_TRUE(shown("[color=ff0000]不是标记[/color]"));
  tap("领取");
  EXPECT_EQ(sent<MailDrawRequestMessage>()->id(), "1700000000000");
  answer(MailDrawResultMessage());
  answer(box);
  director.step(0.1);
  tap("第28封");
  ASSERT_TRUE(sent<MailSetReadRequestMessage>());
  answer(MailSetReadResultMessage());
  answer(box);
  tap("确定");
  client.send(TaskQueryRequestMessage());
  director.step(0.1);
  for (auto wire = next(); wire.id && wire.id != messageId<TaskQueryRequestMessage>(); wire = next())
    EXPECT_NE(wire.id, messageId<MailDrawRequestMessage>());
}

}  // namespace
