#include "rewards.h"

#include "account.pb.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "list.h"
#include "result.h"
#include "ui_keys.h"

namespace {

struct Rewards : GameTest {
  const std::vector<AwardView> three{{10410001, 250}, {10410002, 1}, {10410003, 3}};
};

TEST_F(Rewards, StandAboutTheMiddle) {
  auto& holder = gameUI().container().add<Node>(Size{500, 150});
  showRewards(holder, {{10410001}});
  const auto entries = showRewards(holder, three, {.names = true});  // in place of the first
  ASSERT_EQ(holder.children().size(), 3u);
  EXPECT_EQ(entries[0]->x(), 140);
  EXPECT_EQ(entries[2]->x(), 360);
  EXPECT_TRUE(shown("x250"));
  EXPECT_FALSE(shown("x1"));
  EXPECT_TRUE(shown("钻石"));
}

TEST_F(Rewards, ScrollWhenTheyAreMany) {
  auto& scroll = gameUI().container().add<ScrollView>(Size{300, 150}, false);
  showRewards(scroll, std::vector<AwardView>(10, {10410001, 5}));
  EXPECT_EQ(scroll.maxOffset(), 800);
  EXPECT_EQ(scroll.content().children().front()->x(), 55);
  showRewards(scroll, three, {.step = 60});
  EXPECT_EQ(scroll.maxOffset(), 0);
}

TEST_F(Rewards, TakeSeveralLinesOrShrink) {
  const struct {
    Size room;
    size_t count;
    float scale;
    int lines;
  } cases[] = {{{330, 150}, 3, 1, 1}, {{330, 230}, 5, 1, 2}, {{330, 110}, 5, 0.6f, 1}, {{240, 350}, 6, 1, 3}};
  for (auto& [room, count, scale, lines] : cases) {
    auto& holder = gameUI().container().add<Node>(room);
    const auto entries = showRewards(holder, std::vector<AwardView>(count, {10410001, 5}));
    std::set<float> heights;
    for (auto& entry : entries) heights.insert(entry->y());
    EXPECT_NEAR(entries[0]->scale(), scale, 0.01) << room.width << " " << count;
    EXPECT_EQ(int(heights.size()), lines) << room.width << " " << count;
    EXPECT_GE(entries[0]->x(), 50 * scale);
  }
}

TEST_F(Rewards, InSmallNeverGrowTooSmallToRead) {
  const std::vector<AwardView> awards{{10410001, 20}, {10410002, 5000}, {10300005, 3}, {10110081, 1}};
  const auto seen = [&](Size room) {
    auto& holder = gameUI().container().add<Node>(room);
    showRewardLine(holder, awards);
    const Node& all = *holder.children().back();
    EXPECT_GE(all.scale(), 0.79f);
    return all.children().size();
  };
  EXPECT_EQ(seen({400, 30}), 4u);
  EXPECT_EQ(seen({220, 70}), 4u);  // in two lines
  EXPECT_EQ(seen({200, 30}), 2u);
  EXPECT_TRUE(shown("…"));
}

TEST_F(Rewards, InSmallFitIntoARow) {
  auto& holder = gameUI().container().add<Node>(Size{400, 30});
  showRewardLine(holder, {{10410001, 20}});
  showRewardLine(holder, {{10410002, 5000}, {10300005, 3}, {10000002, 1}, {10110081, 1}});  // in place of the first
  EXPECT_FALSE(shown("x 20"));
  EXPECT_TRUE(shown("x 5000"));
  const auto hero = "x 1英雄:" + config().cardinfo()[10000002].text("cardName");
  EXPECT_LE(shown(hero)->screenBox().right(), holder.screenBox().right());
  showRewardLine(holder, {{10300005, 3}, {10410002, 7}}, {.names = true, .column = true});
  const auto thing = config().wupingConfig()[10300005].text("itemName") + " x 3";
  EXPECT_GT(shown(thing)->screenBox().y, shown("x 7")->screenBox().y);
}

TEST_F(Rewards, OfMessagesAndTables) {
  google::protobuf::RepeatedPtrField<netmessage::ghfb_pb::AwardItem> items;
  auto& item = *items.Add();
  item.set_itemid(10300001);
  item.set_itemnum(7);
  item.set_itemcolor(4);
  table("dailyTask", R"({"1": {"awards": [{"itemID": 10410001, "itemNum": 20}]}})");
  const auto won = awardViews(items), due = awardViews(config().dailyTask()[1].rows("awards"));
  ASSERT_EQ(won.size() + due.size(), 2u);
  EXPECT_EQ(std::tuple(won[0].id, won[0].num, won[0].color), std::tuple(10300001, 7, 4));
  EXPECT_EQ(std::tuple(due[0].id, due[0].num, due[0].color), std::tuple(10410001, 20, 0));
}

TEST_F(Rewards, AreDrawnFromTableRows) {
  table("shopNormal", R"({"1": {"cardID": 10000002, "cardColor": 4}, "2": {"equipID": 10110011}})");
  const auto sold = CardView::of(config().shopInfo()[1]), own = CardView::of(config().cardinfo()[10000002]);
  EXPECT_EQ(std::pair(sold.id, sold.color), std::pair(10000002, 4));
  EXPECT_EQ(std::pair(own.id, own.color), std::pair(10000002, config().cardinfo()[10000002].num("colorID")));
  EXPECT_EQ(EquipView::of(config().shopInfo()[2]).id, 10110011);
  EXPECT_EQ(EquipView::of(config().equipConfig()[10110011]).id, 10110011);
}

TEST_F(Rewards, DropsAreTheFirstFourWithoutPackages) {
  std::vector<int> ids;
  for (auto& drop : drops({{10410001}, {10800001}, {10300001}, {10110011}, {10300002}})) ids.push_back(drop.id);
  EXPECT_EQ(ids, (std::vector{10410001, 10300001, 10110011}));
}

// A result as a fight mode makes it.
struct Result : ResultScreen {
  static constexpr Key key = "ResultPanel";
  explicit Result(Layout& layout) : ResultScreen(layout, {.popsIn = true, .leaves = 0.2}) {}
  void setData(const FightEnd& end) override {
    show(end, {.won = end.ownAlive,
               .stars = 3,
               .awards = std::vector<AwardView>(6, {10410001, 5}),
               .level = level,
               .exp = 90,
               .texts = {{"goldBTF", 12}}});
  }
  int level = 0;
};

struct Results : GameTest {
  std::vector<std::string> did;
  FightDoor before = fightDoor();
  Results() {
    table("playerLevelUp", R"({"4": {"exp": 100}, "5": {"exp": 300}})");
    player(4, 50);
    screenClasses()[Result::key] = {Result::key, [](Layout& l) { return std::make_shared<Result>(l); }};
    auto note = [this](const char* what) { return [this, what] { did.push_back(what); }; };
    fightDoor() = {
        .quit = note("quit"), .replay = note("replay"), .statistics = note("statistics"), .home = note("home")};
  }
  ~Results() override { fightDoor() = before; }
  void player(int level, int exp) {
    RoleBaseInfo role;
    role.set_level(level);
    role.set_exp(exp);
    dataCenter().setRoleBaseInfo(role);
  }
  Result& end(bool won) {
    auto& result = gameUI().add<Result>();
    result.setData({.result = std::make_shared<RoleBaseInfo>(), .ownAlive = won});
    return result;
  }
};

TEST_F(Results, OfAWonFight) {
  auto& result = end(true);
  EXPECT_EQ(result.find("awardScr")->children().size(), 1u);
  pass(2);
  EXPECT_TRUE(shown("light1Spr"));
  EXPECT_TRUE(shown("50/200"));
  EXPECT_TRUE(shown("12"));
  EXPECT_EQ(result.ui.get<Bar>("progressSpr").percent(), 25);
  tap("数据");
  tap("回放");
  EXPECT_EQ(did, (std::vector<std::string>{"statistics", "replay"}));
}

TEST_F(Results, ShowTheLevelAfterTheFight) {
  auto& result = gameUI().add<Result>();
  player(3, 10);  // the player's own data come later
  result.level = 4;
  result.setData({.ownAlive = true});
  EXPECT_TRUE(shown("90/200"));
}

TEST_F(Results, LeadToTheServersAnswerOrHome) {
  bool answers = true;
  fightDoor().ask = [&] {
    did.push_back("ask");
    return std::exchange(answers, false);
  };
  end(true);
  pass(3);
  tap("确定");
  tap("确定");  // acts once
  pass(4);
  EXPECT_EQ(did, (std::vector<std::string>{"ask"}));
  tap("确定");  // no answer came
  pass(0.1);
  EXPECT_EQ(did.back(), "ask");
  pass(0.3);
  EXPECT_EQ(did.back(), "home");
  EXPECT_FALSE(gameUI().get<Result>());
}

TEST_F(Results, TheHighestLevelLeadsNowhere) {
  player(5, 1200);
  auto& result = end(true);
  EXPECT_TRUE(result.find<Label>("currentexpTTF")->text() == "1200");
  EXPECT_EQ(result.ui.get<Bar>("progressSpr").percent(), 100);
}

TEST_F(Results, OfALostFight) {
  end(false);
  EXPECT_TRUE(shown("失败"));
  EXPECT_FALSE(shown("回放"));
  EXPECT_FALSE(shown("50/200"));
  fightDoor().isReport = [] { return true; };
  returnToHub(Result::key, kCCB_StrategyPanel, kCCB_ShuomingPanel);
  pass(0.1);
  EXPECT_FALSE(gameUI().get<Result>());
  EXPECT_TRUE(gameUI().get(kCCB_StrategyPanel));
  EXPECT_TRUE(gameUI().get(kCCB_ShuomingPanel)) << "the list of reports";
  EXPECT_EQ(did, (std::vector<std::string>{"quit"}));
}

}  // namespace
