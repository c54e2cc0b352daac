// What screens and lists cost, with generous margins: in processor time, since other programs may run beside the tests.
#include <gmock/gmock.h>

#include "chat/keys.h"
#include "cost.h"
#include "events/RechargeActivityItem.h"
#include "events/keys.h"
#include "frame.h"
#include "gonghui.pb.h"
#include "guild/keys.h"
#include "guild_dungeon/keys.h"
#include "huodong.pb.h"
#include "lineup/LineupPanel.h"
#include "lineup/keys.h"
#include "messages.h"
#include "tasks/keys.h"
#include "whole_game.h"
#include "talk.pb.h"
#include "task.pb.h"
#include "ui_keys.h"

namespace {

// Counts the node itself and everything below it, so a node without children gives 1.
size_t nodesIn(const Node& node) {
  size_t count = 1;
  for (auto& child : node.children()) count += nodesIn(*child);
  return count;
}

// Holds a whole game for each test, so a bag lengthened in one test does not reach the next.
// Opening includes one drawing, so what a test measures through open covers both building and
// painting.
class Costs : public testing::Test {
 protected:
  WholeGame stage{{640, 960}};
  void open(Key key) {
    gameUI().add(key);
    stage.draw();
  }
  // The old screen goes at once, so that every measured run builds a new one.
  void reopen(Key key) {
    gameUI().removeNow(key);
    open(key);
  }
  // Of one frame of a list at 6000 units a second.
  double flung() {
    auto& list = dynamic_cast<ListView&>(*gameUI().container().find("listNod"));
    constexpr int frames = 60;
    // Stands outside the measured function, so each of its runs scrolls on from where the last one
    // stopped.
    float at = 0;
    return cost([&] {
             for (int i = 0; i < frames; ++i) {
               // A hundred units a frame, starting over at the end: with a longest offset of 250
               // the list goes to 100, 200 and then 50. The list must be longer than its window,
               // since fmod by 0 gives no number.
               list.setOffset(at = std::fmod(at + 100, list.maxOffset()));
               stage.draw();
             }
           }) /
           frames;
  }
};

TEST_F(Costs, AScreenOf150NodesOpensWithinAFrame) {
  const Key key = "CatalogueIcons";
  // The first opening is not measured, so that what is loaded only once does not count.
  open(key);
  ASSERT_GT(nodesIn(gameUI().get(key)->node()), 150u);
  // 33 milliseconds are one frame at 30 a second. kSlower widens the limit tenfold under the
  // address sanitizer.
  EXPECT_LT(cost([&] { reopen(key); }), 33 * kSlower);
}

TEST_F(Costs, AListOf1000RowsOpensWithinTwo) {
  // A reference, so the bag itself grows. Each step appends the entry 40 before the end, which
  // repeats the last forty over and over. The bag must hold at least 40 to begin with, or the
  // index would wrap around.
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 1000) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  EXPECT_LT(cost([&] { reopen("ExampleHeroesPanel"); }), 66 * kSlower);
}

TEST_F(Costs, ABagOf500PiecesIsListedWithinAFrame) {
  auto& pieces = dataCenter().beibaoData();
  while (pieces.size() < 500) pieces.push_back(pieces[pieces.size() - 40]);
  open("BeibaoItem");
  EXPECT_LT(cost([&] {  // without its first drawing, which reads the painted ground
              gameUI().removeNow("BeibaoItem");
              gameUI().add("BeibaoItem");
            }),
            33 * kSlower);
  EXPECT_LT(flung(), 8 * kSlower);
}

TEST_F(Costs, ABagOf300HeroesIsListedWithinAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 300) heroes.push_back(heroes[heroes.size() - 40]);
  open("KapaiBeibaoItem");
  EXPECT_LT(cost([&] {
              gameUI().removeNow("KapaiBeibaoItem");
              gameUI().add("KapaiBeibaoItem");
            }),
            33 * kSlower);
  EXPECT_LT(flung(), 8 * kSlower);
}

TEST_F(Costs, AHeroDraggedOnTheBoardFollowsTheFinger) {
  Sample::open(kCCB_LineupPanel);
  stage.draw();
  // Gives the middle of a place on the screen, since touches are told in screen coordinates.
  const auto middle = [](const char* place) {
    const auto box = gameUI().container().find(place)->screenBox();
    return Point{box.x + box.width / 2, box.y + box.height / 2};
  };
  const Point from = middle("item1Nod"), to = middle("item6Nod");
  constexpr int frames = 30;
  EXPECT_LT(cost([&] {
              stage.director.touches.began(from);
              // Counts from 1, so that the last step lands exactly on the target; step 15 of 30 is
              // halfway.
              for (int i = 1; i <= frames; ++i) {
                stage.director.touches.moved(
                    {from.x + (to.x - from.x) * float(i) / frames, from.y + (to.y - from.y) * float(i) / frames});
                stage.draw();
              }
              stage.director.touches.ended(to);
            }) / frames,
            8 * kSlower);
  // With the name gone from the first place, the touches did take hold of the hero and did not
  // merely pass over the board.
  EXPECT_FALSE(findShown("item1Nod.nameBTF"));
}

TEST_F(Costs, AFairOf20EventsAnd200TasksOpensAndTurnsWithinTwo) {
  constexpr int events = 20, tasks = 10, first = 3000;
  // Joins rows with commas and without one at the end, as JSON demands; a count of 0 gives an
  // empty string.
  const auto list = [](int count, const auto& row) {
    std::string all;
    for (int i = 0; i < count; ++i) all += (i ? "," : "") + row(i);
    return all;
  };
  const auto task = [&](int event, int i) {
    const auto awards = list(4, [&](int j) {
      // Goes round forty item ids: event 3, task 4, award 2 give 36 and so 10000037. The doubled
      // braces are how fmt writes a single one.
      return fmt::format(R"({{"itemID":{},"itemNum":2,"itemColor":0}})", 10000001 + (event * tasks + i + j) % 40);
    });
    return fmt::format(R"({{"limit":{},"desc":"打赢5个关卡","args":5,"awards":[{}]}})", i, awards);
  };
  const auto table = list(events, [&](int event) {
    return fmt::format(R"("{0}":{{"id":{0},"name":"冲级奖励","resourceID":"event_level","pos":1,"type":1,"content":"",
        "child":{{"1":{{"section":1,"starTime":"","endTime":"","items":[{1}]}}}}}})",
                       first + event, list(tasks, [&](int i) { return task(event, i); }));
  });
  files().makeFolder("upd/config");
  files().write("upd/config/rechargeActivityConfig.json", "{" + table + "}");
  RechargeAcitvityQueryResultMessage told;
  for (int id = first; id < first + events; ++id) told.mutable_open()->append(fmt::format("{}:::1_", id));
  // The fair is not added by hand: the encoded message passes through the client as if it came
  // from the server, and that opens the screen.
  const auto openFair = [&] {
    gameUI().removeNow(kCCB_RechargeActivityItem);
    client().receive(encodeFrame(messageId(told), 0, told.SerializeAsString()));
    stage.draw();
  };
  // A first opening outside the measurement, as in the other tests.
  openFair();
  EXPECT_LT(cost(openFair), 66 * kSlower);
  auto* fair = gameUI().get<RechargeActivityItem>();
  ASSERT_TRUE(fair);
  int id = first;
  EXPECT_LT(cost([&] {
              // Each run turns to another event. The five runs of cost reach 3001 to 3005, well
              // within the twenty that exist.
              fair->changeIndexByID(++id);
              stage.draw();
            }),
            66 * kSlower);
}

TEST_F(Costs, AFlungListTakesHalfAFrame) {
  auto& heroes = dataCenter().cardBagData();
  while (heroes.size() < 500) heroes.push_back(heroes[heroes.size() - 40]);
  open("ExampleHeroesPanel");
  EXPECT_LT(flung(), 8 * kSlower);
}

// People and errands of a long life in the game.
TalkResultMessage talk(int lines) {
  TalkResultMessage talk;
  for (int i = 0; i < lines; ++i) {
    auto& line = *talk.add_msgitem();
    line.set_type(1);
    // Every third line, from the first on, has the same sender; the others each have their own.
    line.set_fromplayeruid(std::to_string(i % 3 ? 2000000 + i : 1000001));
    line.set_fromplayername("第七灯塔的船长");
    line.set_headid(10000001 + i % 40);
    // Every fifth line is a long one, so the rows are not all alike.
    line.set_msg(i % 5 ? "谁看见我的锅？炉子还在。" : "请问船怎么掉头？急，前面是礁石。我已经喊了三遍，礁石没有让开。");
  }
  return talk;
}
FriendsQueryResultMessage friends(int count) {
  FriendsQueryResultMessage friends;
  for (int i = 0; i < count; ++i) {
    auto& mate = *friends.add_frieds();
    mate.set_playeruid(std::to_string(i));
    mate.set_playername("第七灯塔的船长");
    mate.set_playerlevel(i);
    mate.set_headid(10000001 + i % 40);
  }
  return friends;
}
TaskQueryResultMessage tasks(int count) {
  TaskQueryResultMessage told;
  // The ids go from 2 to 22 and then start over, so a long list repeats 21 tasks.
  for (int i = 0; i < count; ++i) told.add_dailytasks()->set_id(2 + i % 21);
  return told;
}

GHQueryResultMessage guilds(int count) {
  GHQueryResultMessage told;
  // The listed guilds count from 1, so none of them is the player's own.
  told.mutable_selfghitem()->set_ghid(0);
  for (int i = 1; i <= count; ++i) {
    auto& one = *told.add_ghitems();
    one.set_ghid(i);
    one.set_name("第七灯塔");
    one.set_logo(i % 2 ? 10110021 : 10110032);
    one.set_showmsg("八点打副本，八点半抢宵夜");
  }
  return told;
}
GHQueryResultMessage guildOf(int members) {
  GHQueryResultMessage told;
  told.mutable_selfghitem()->set_ghid(1);
  for (int i = 0; i < members; ++i) {
    auto& one = *told.add_members();
    one.set_playeruid(std::to_string(i));
    one.set_playername("第七灯塔的船长");
    one.set_playerlevel(i);
    one.set_headid(10000001 + i % 40);
  }
  return told;
}

// One case: the screen to open, the name of its list, and what fills it. The filler is a plain
// function pointer, so its lambda cannot capture anything.
struct LongList {
  Key key;
  const char* list;
  void (*fill)();
};
// GoogleTest finds this by its name and argument and prints the key instead of the bytes of the
// struct.
void PrintTo(const LongList& of, std::ostream* out) { *out << of.key; }
class LongLists : public Costs, public testing::WithParamInterface<LongList> {};

TEST_P(LongLists, OpenWithinTwoFramesAndScrollInHalfAFrame) {
  const auto& [key, name, fill] = GetParam();
  // The screen opens before the message comes, so that it is there to hear it; the drawing then
  // counts the filled list.
  const auto openFilled = [&] {
    gameUI().add(key);
    fill();
    stage.draw();
  };
  openFilled();
  const double opening = cost([&] {
    gameUI().removeNow(key);
    openFilled();
  });
  stage.pass(0.2);  // a slow machine hears one message a frame
  auto& list = dynamic_cast<ListView&>(*gameUI().container().find(name));
  // Shows that the message did fill the list. A list that stayed empty would scroll cheaply and
  // prove nothing.
  ASSERT_GT(list.maxOffset(), 2000);
  constexpr int frames = 60;
  float at = 0;
  const double scrolling = cost([&] {
    for (int i = 0; i < frames; ++i) {
      list.setOffset(at = std::fmod(at + 100, list.maxOffset()));
      stage.draw();
    }
  });
  EXPECT_LT(opening, 66 * kSlower);
  // Here the time is that of all 60 frames together, so the limit is 480 milliseconds and not 8.
  EXPECT_LT(scrolling, 8 * frames * kSlower);
}
// The last argument names each test after its key, so the keys must differ and hold only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Errands, LongLists,
                         testing::Values(LongList{kCCB_ChatPanel, "listNod", [] { Sample::hear(talk(500)); }},
                                         LongList{kCCB_FriendItem, "friendsNod", [] { Sample::hear(friends(200)); }},
                                         LongList{kCCB_TaskItem, "listNod", [] { Sample::hear(tasks(100)); }},
                                         LongList{kCCB_NoHaveGonghuiItem, "listNod", [] { Sample::hear(guilds(200)); }},
                                         LongList{kCCB_HaveGonghuiItem, "listNod", [] { Sample::hear(guildOf(50)); }}),
                         [](auto& info) { return std::string(info.param.key); });

TEST_F(Costs, WhatAPageCoversIsNotDrawn) {
  // Counts how often it is drawn, which tells whether the page that holds it was painted.
  struct Probe : Node {
    int drawn = 0;
    void draw(Painter&) override { ++drawn; }
  };
  auto& probe = gameUI().add(kCCB_MainPanel).node().add<Probe>();
  probe.setSize({100, 100});
  open(kCCB_ChatPanel);
  // Reads the count and sets it back to 0, so the check after the next page sees only new
  // drawings. Under the chat the main page is still drawn.
  EXPECT_GT(std::exchange(probe.drawn, 0), 0);
  gameUI().removeAllUIAndOpen(kCCB_FriendItem);
  stage.draw();
  EXPECT_EQ(probe.drawn, 0);
  gameUI().removeAllUIAndOpen();
  stage.draw();
  // The main page was covered and not destroyed: the same probe is drawn again once the cover is
  // gone.
  EXPECT_GT(probe.drawn, 0);
}

// Opens three screens a round and closes them in three ways: one by remove, one at once, and the
// last with everything else. The short pass lets the game run on before the next round.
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
  rounds(10);  // the canvas keeps large pictures from the fifth frame on that shows them
  const auto before = stage.director.counts();
  const size_t taken = takenMemory();
  // 200 rounds, or 20 under the address sanitizer, so that even a small leftover of each round
  // adds up.
  rounds(int(200 / kSlower));
  EXPECT_EQ(stage.director.counts(), before);
  // The counts must match exactly, while memory may grow by less than 4096 in the unit of
  // takenMemory.
  EXPECT_LT(takenMemory(), taken + (4 << 10));
}

}  // namespace
