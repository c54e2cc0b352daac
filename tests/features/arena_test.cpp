// The arena's and the princess's screens against a server in the test's hands.
#include "arena.pb.h"
#include "arena/PvpZhenrongPanel.h"
#include "arena/keys.h"
#include "escort/EscortClr.h"
#include "escort/keys.h"
#include "fixture.h"
#include "navigation.pb.h"
#include "protect.pb.h"
#include "protect/ProtectClr.h"

using namespace testing;

namespace {

struct RivalsRoom : RoomTest {
  RivalsRoom() { connect(); }
};

TEST_F(RivalsRoom, TheArenaShowsOneWayOnAtATime) {
  struct Case {
    int left;
    int64_t rest;
    const char* shown;
  };
  gameUI().add(kCCB_PvpItem);
  for (auto& [left, rest, way] :
       {Case{5, 0, "nocdNod"}, Case{5, 90500, "cdNod"}, Case{0, 90500, "buyNod"}, Case{0, 0, "buyNod"}}) {
    ArenaQueryResultMessage now;
    now.set_challengeremain(left);
    now.set_challengetotal(5);
    now.set_cdtime(rest);
    for (int i = 0; i < 5; ++i) now.add_playersimpleinfo()->set_rank(i);  // more than there is room for
    hear(now);
    for (auto* each : {"nocdNod", "cdNod", "buyNod"})
      EXPECT_EQ(shown(each) != nullptr, each == std::string(way)) << left << " " << rest << " " << each;
  }
  hear(ArenaQueryResultMessage());
  EXPECT_TRUE(shown("nobodyNod"));
}

// Whom the arena offers can be fought from his line-up's card as well.
TEST_F(RivalsRoom, ALineupsCardLeadsToItsCaptain) {
  gameUI().add(kCCB_PvpItem);
  ArenaQueryResultMessage now;
  now.set_challengeremain(1);
  now.add_playersimpleinfo()->set_playeruid("rival");
  ASSERT_TRUE(sent<ArenaQueryRequestMessage>());
  answer(now);
  for (auto& [uid, offered] : {std::pair{"stranger", false}, {"rival", true}}) {
    PvpZhenrongPanel::lookUp(uid);
    ASSERT_TRUE(sent<PlayerSimpleInfoQueryRequestMessage>());
    PlayerSimpleInfoQueryResultMessage found;
    found.mutable_playersimpleinfo()->set_playeruid(uid);
    answer(found);
    EXPECT_EQ(at(kCCB_PvpZhenrongPanel).find<Button>("fightMBn")->visible(), offered) << uid;
  }
  tap("fightMBn");
  EXPECT_TRUE(shown("请先设置竞技场防守阵容，再来挑战！"));
}

TEST_F(RivalsRoom, TheRoadMovesOnAsOftenAsChestsAreOpened) {
  role.set_vip(9);
  dataCenter().setRoleBaseInfo(role);
  auto& road = dynamic_cast<ProtectPrincessPanel&>(gameUI().add(kCCB_ProtectPrincessPanel));
  ProtectQueryResultMessage siege;
  siege.set_curgate(13);
  siege.set_gatestate(1);
  for (int wave = 1; wave <= 16; ++wave) siege.add_gateinfo()->set_gateid(wave);
  for (int wave = 13; wave <= 15; ++wave) {
    siege.set_curgate(wave);
    hear(siege);
    road.playAnimation();
    road.playAnimation();  // a second answer changes nothing
    for (int i = 0; i < 25; ++i) director.step(0.1);
    EXPECT_EQ(text("titleBTF"), fmt::format("第{}波敌人即将到来", wave + 1));
  }
  EXPECT_TRUE(shown("wave1Nod"));
  EXPECT_FALSE(shown("wave2Nod"));
  siege.set_curgate(16);
  answer(siege);
  road.playAnimation();
  EXPECT_TRUE(shown("winNod"));
  EXPECT_FALSE(shown("wave1Nod"));
  tap("sweepMBn");
  EXPECT_TRUE(sent<ProtectSweepRequestMessage>()) << "all of them are beaten now";
}

// It tells what the open route shows from now on. The player sails on, even if it names nobody.
TEST_F(RivalsRoom, TheRadarsAnswerIsOfTheOpenRoute) {
  role.set_playeruid("me");
  role.set_coin(500);
  dataCenter().setRoleBaseInfo(role);
  NavQueryResultMessage sea;
  for (auto& [id, route, uid] : {std::tuple{"1", 1, "me"}, {"2", 1, "rival"}, {"3", 2, "me"}, {"4", 2, "rival"}}) {
    auto& convoy = *sea.add_navitems();
    convoy.set_husongid(id);
    convoy.set_routetype(route);
    convoy.set_remainendtime(9'000'000);
    convoy.add_navplayer()->set_playeruid(uid);
  }
  for (int route = 0; route < 3; ++route) sea.add_flushradarremaintime(900'000);
  hear(sea);
  tap("rightMBn");
  ASSERT_TRUE(shown("enemy1Nod"));
  tap("radarMBn");
  ASSERT_EQ(sent<NavFlushRadarRequestMessage>()->routetype(), 2);
  NavFlushRadarResultMessage nobody;
  nobody.set_flushradarneedcoin(700);
  nobody.set_flushradarremaintime(60'000);
  answer(nobody);
  EXPECT_FALSE(shown("enemy1Nod"));
  EXPECT_TRUE(shown("myfleetNod"));
  EXPECT_EQ(text("radarCostTTF"), "700");
  EXPECT_EQ(room<EscortClr>().radarLeft(2), 60);
  tap("leftMBn");
  EXPECT_TRUE(shown("enemy1Nod"));
}

TEST_F(RivalsRoom, OfTwoWhoSailTogetherEachStandsBesideHisOwnHeroes) {
  Convoy convoy;
  convoy.set_husongid("5");
  for (auto& [uid, robbed] : {std::pair{"first", true}, {"second", false}}) {
    auto& one = *convoy.add_navplayer();
    one.set_playeruid(uid);
    one.set_playername(uid);
    one.set_alreadydajiesuccess(robbed);
  }
  openCombat(convoy);
  NavCheckEnemyResultMessage told;
  told.set_husongid("5");
  told.set_playeruid("second");
  told.set_otherplayeruid("first");
  told.add_enemy()->set_cardpos(1);
  told.add_otherenemy()->set_cardpos(1);
  answer(told);
  EXPECT_EQ(text("dnameTTF") + " " + text("anameTTF"), "second first");
  auto& panel = at(kCCB_DoubleCombatPanel);
  EXPECT_TRUE(panel.find<Button>("dfightMBn")->enabled());
  EXPECT_FALSE(panel.find<Button>("afightMBn")->enabled()) << "he has nothing left";
}

}  // namespace
