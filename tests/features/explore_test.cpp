// Exploration maps and the world boss, as the player meets them.
#include "fixture.h"

#include "arena/keys.h"
#include "explore.pb.h"
#include "explore/keys.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "lineup/keys.h"
#include "result.h"
#include "sprite.h"

namespace {

struct Explore : RoomTest {
  Explore() {
    role.set_level(20);
    dataCenter().setRoleBaseInfo(role);
    connect();
  }
  ExploreMapQueryResultMessage map(int left, int rest) {
    ExploreMapQueryResultMessage map;
    map.set_systemid(1001);
    map.set_remaincount(left);
    map.set_cdtime(rest);
    return map;
  }
  void tapStage(int n) {
    tap(fmt::format("stage{}", n));
    director.step(0.1);
  }
};

TEST_F(Explore, EveryMapThatIsStillToBeExploredHasItsDot) {
  ExploreQueryResultMessage all;
  for (int system = 1001; system <= 1005; ++system) {
    auto& one = *all.add_explores();
    one.set_id(system);
    one.set_isexplore(system == 1002);
  }
  hear(all);
  director.step(0.1);
  EXPECT_TRUE(shown("lockNod")) << "the last map is for stronger captains";
  const auto rows = dynamic_cast<ListView&>(*shown("listNod")).content().children();
  const auto dots = std::ranges::count_if(rows, [](auto& row) { return row->find("isexploreSpr")->shown(); });
  EXPECT_EQ(dots, 3) << "not the one that is done, nor the boss";
}

TEST_F(Explore, AMapIsRefilledInPlaceAndRefusesForTheFirstReason) {
  hear(map(0, 30));
  director.step(0.1);
  ASSERT_TRUE(gameUI().get(kCCB_ExploreFubenItem));
  EXPECT_FALSE(shown("timeBTF"));  // nothing left today: the rest doesn't matter
  tapStage(1);
  tap("fightMBn");
  EXPECT_TRUE(shown("当前地图次数已用完!"));
  tap("确定");
  gameUI().removeNow(kCCB_ExploreFubenInfoPanel);

  hear(map(2, 3725));
  director.step(0.1);
  EXPECT_EQ(text("timeBTF"), "冷却时间:01时02分05秒");
  EXPECT_EQ(shown("spotsNod")->children().size(), 4u);
  tapStage(1);
  tap("fightMBn");
  EXPECT_TRUE(shown("冷却中........"));
  tap("确定");
  gameUI().removeNow(kCCB_ExploreFubenInfoPanel);

  hear(map(2, 0));
  director.step(0.1);
  role.set_tili(7);
  role.set_remainbuytilicount(0);
  dataCenter().setRoleBaseInfo(role);
  tapStage(1);
  tap("fightMBn");
  EXPECT_TRUE(shown("体力不足,今日体力购买次数已用完!\n（提高VIP等级可增加购买次数）"));
  tap("确定");
  gameUI().removeNow(kCCB_ExploreFubenInfoPanel);
  tapStage(3);  // for captains of level 28
  EXPECT_TRUE(shown("本副本28级开启"));
  EXPECT_FALSE(gameUI().get(kCCB_ExploreFubenInfoPanel));
}

TEST_F(Explore, AWonFightIsReportedOnceHoweverOftenItIsReplayed) {
  auto won = std::make_shared<ExploreStartFightResultMessage>();
  won->set_success(true);
  won->set_systemid(1002);
  won->set_fbid(10710201);
  auto& result = dynamic_cast<FightResult&>(gameUI().add(kCCB_ExploreResultPanel));
  result.setData({.result = won});
  EXPECT_EQ(sent<ExploreFightOverRequestMessage>()->systemid(), 1002);
  result.setData({.result = won, .again = true});
  EXPECT_TRUE(isSilent());
}

struct Boss : Explore {
  WorldBossQueryResultMessage boss;
  Boss() {
    table("buyTiliCoinLimit", R"({"0":{"buyBossLimit":2}})");
    table("buyBoss", R"({"1":{"price":50},"2":{"price":90},"3":{"price":120}})");
    boss.set_fbid(10719001);
    boss.set_currindex(-1);
    boss.set_nowhp(30);
    boss.set_totalhp(120);
  }
};

TEST_F(Boss, SellsFightsUpToTheLimit) {
  gameUI().add(kCCB_WorldBossPanel);
  tap("fightMBn");  // nothing is known yet
  EXPECT_FALSE(gameUI().get(kCCB_LineupPanel));
  boss.set_buycount(1);
  answer(boss);
  director.step(0.1);
  EXPECT_EQ(text("indexBTF"), "无名次");
  EXPECT_EQ(dynamic_cast<Bar*>(shown("hpSpr"))->percent(), 25);
  role.set_diamond(90);
  dataCenter().setRoleBaseInfo(role);
  tap("fightMBn");
  EXPECT_TRUE(shown("是否支付90钻石重置BOSS挑战次数?"));
  tap("确定");
  ASSERT_TRUE(sent<BuyBossRemainCountRequestMessage>());
  BuyBossRemainCountResultMessage bought;
  bought.set_buycount(2);
  bought.set_remaincount(0);
  answer(bought);
  director.step(0.1);
  tap("fightMBn");
  EXPECT_TRUE(shown("今日已经没有购买次数,明天再来吧!"));
  boss.set_totalhp(0);
  hear(boss);
  director.step(0.1);
  EXPECT_EQ(dynamic_cast<Bar*>(shown("hpSpr"))->percent(), 0);
}

TEST_F(Boss, RanksByDamageAndShowsWhoHasNoLineup) {
  gameUI().add(kCCB_WorldBossRankPanel);
  BossRankResultMessage ranking;
  for (auto [rank, name, hurt] : {std::tuple(2, "second", 9), {1, "first", 1000}, {4, "fourth", 5}}) {
    auto& one = *ranking.add_rankitems();
    one.set_rank(rank);
    one.set_playername(name);
    one.set_hurt(hurt);
    one.set_playeruid(name);
  }
  ranking.set_currindex(-1);
  answer(ranking);
  director.step(0.1);
  EXPECT_EQ(text("rankBTF"), "无");
  EXPECT_EQ(text("maxHurtBTF"), "");
  const auto y = [this](const char* name) { return shown(name)->screenBox().y; };
  EXPECT_GT(y("first"), y("second"));
  EXPECT_GT(y("second"), y("fourth"));
  tap("look1MBn");
  director.step(0.1);
  ASSERT_TRUE(gameUI().get(kCCB_PvpPreFightPanel));
  tap("fightMBn");  // only looked at
  director.step(0.1);
  EXPECT_FALSE(gameUI().get(kCCB_PvpPreFightPanel));
}

}  // namespace
