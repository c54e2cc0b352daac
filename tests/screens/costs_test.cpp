// What screens and lists cost, with generous margins: in processor time, since other programs may run beside the tests.
#include <ctime>
#include <gmock/gmock.h>
#include <malloc.h>

#include "events/RechargeActivityItem.h"
#include "frame.h"
#include "huodong.pb.h"
#include "messages.h"
#include "stage.h"

namespace {

#if defined(__SANITIZE_ADDRESS__)
constexpr double kSlower = 10;
#else
constexpr double kSlower = 1;
#endif

// Milliseconds of the quickest of several runs.
template <class F> double cost(F run) {
  double least = HUGE_VAL;
  for (int i = 0; i < 5; ++i) {
    const auto start = std::clock();
    run();
    least = std::min(least, double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
  }
  return least;
}

size_t nodesIn(const Node& node) {
  size_t count = 1;
  for (auto& child : node.children()) count += nodesIn(*child);
  return count;
}

class Costs : public testing::Test {
 protected:
  Stage stage{{640, 960}};
  void open(Key key) {
    gameUI().add(key);
    stage.draw();
  }
  void reopen(Key key) {
    gameUI().removeNow(key);
    open(key);
  }
  // Of one frame of a list at 6000 units a second.
  double flung() {
    auto& list = dynamic_cast<ListView&>(*gameUI().container().find("listNod"));
    constexpr int frames = 60;
    float at = 0;
    return cost([&] {
      for (int i = 0; i < frames; ++i) {
        list.setOffset(at = std::fmod(at + 100, list.maxOffset()));
        stage.draw();
      }
    }) / frames;
  }
};

TEST_F(Costs, AScreenOf150NodesOpensWithinAFrame) {
  const Key key = "CatalogueIcons";
  open(key);
  ASSERT_GT(nodesIn(gameUI().get(key)->node()), 150u);
  EXPECT_LT(cost([&] { reopen(key); }), 33 * kSlower);
}

TEST_F(Costs, AListOf1000RowsOpensWithinTwo) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 1000) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  EXPECT_LT(cost([&] { reopen("ExampleHeroesPanel"); }), 66 * kSlower);
}

TEST_F(Costs, ABagOf500PiecesIsListedWithinAFrame) {
  auto& pieces = dataCenter().beibaoData();
  while (pieces.size() < 500) pieces.push_back(pieces[pieces.size() - 40]);
  open("BeibaoItem");
  EXPECT_LT(cost([&] {               // without its first drawing, which reads the painted ground
    gameUI().removeNow("BeibaoItem");
    gameUI().add("BeibaoItem");
  }), 33 * kSlower);
  EXPECT_LT(flung(), 8 * kSlower);
}

TEST_F(Costs, ABagOf300HeroesIsListedWithinAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 300) heroes.push_back(heroes[heroes.size() - 40]);
  open("KapaiBeibaoItem");
  EXPECT_LT(cost([&] {
    gameUI().removeNow("KapaiBeibaoItem");
    gameUI().add("KapaiBeibaoItem");
  }), 33 * kSlower);
}

TEST_F(Costs, AFairOf20EventsAnd200TasksOpensAndTurnsWithinTwo) {
  constexpr int events = 20, tasks = 10, first = 3000;
  const auto list = [](int count, const auto& row) {
    std::string all;
    for (int i = 0; i < count; ++i) all += (i ? "," : "") + row(i);
    return all;
  };
  const auto task = [&](int event, int i) {
    const auto awards = list(4, [&](int j) { return fmt::format(R"({{"itemID":{},"itemNum":2,"itemColor":0}})", 10000001 + (event * tasks + i + j) % 40); });
    return fmt::format(R"({{"limit":{},"desc":"打赢5个关卡","args":5,"awards":[{}]}})", i, awards);
  };
  const auto table = list(events, [&](int event) {
    return fmt::format(R"("{0}":{{"id":{0},"name":"冲级奖励","resourceID":"event_level","pos":1,"type":1,"content":"",
        "child":{{"1":{{"section":1,"starTime":"","endTime":"","items":[{1}]}}}}}})", first + event, list(tasks, [&](int i) { return task(event, i); }));
  });
  files().makeFolder("upd/config");
  files().write("upd/config/rechargeActivityConfig.json", "{" + table + "}");
  RechargeAcitvityQueryResultMessage told;
  for (int id = first; id < first + events; ++id) told.mutable_open()->append(fmt::format("{}:::1_", id));
  const auto openFair = [&] {
    gameUI().removeNow(kCCB_RechargeActivityItem);
    client().receive(encodeFrame(messageId(told), 0, told.SerializeAsString()));
    stage.draw();
  };
  openFair();
  EXPECT_LT(cost(openFair), 66 * kSlower);
  auto* fair = gameUI().get<RechargeActivityItem>();
  ASSERT_TRUE(fair);
  int id = first;
  EXPECT_LT(cost([&] {
    fair->changeIndexByID(++id);
    stage.draw();
  }), 66 * kSlower);
}

TEST_F(Costs, AFlungListTakesHalfAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 500) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  EXPECT_LT(flung(), 8 * kSlower);
}

TEST_F(Costs, OpeningAndClosingLeavesNothingBehind) {
  const auto rounds = [&](int count) {
    for (int i = 0; i < count; ++i) {
      for (auto* key : {"ExampleHeroesPanel", "ExampleHeroPanel", "CatalogueIcons"}) open(key);
      gameUI().remove("ExampleHeroesPanel");
      gameUI().removeNow("ExampleHeroPanel");
      gameUI().removeAllUIAndOpen();
      stage.pass(0.1);
    }
  };
  rounds(5);
  const auto before = stage.director.counts();
  const size_t memory = mallinfo2().uordblks;
  rounds(int(200 / kSlower));
  EXPECT_EQ(stage.director.counts(), before);
  EXPECT_LT(mallinfo2().uordblks, memory + (64 << 10));
}

}  // namespace
