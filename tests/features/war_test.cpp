// The country war's pages against a server in the test's hands. Country 1 has the cities 1 and 7.
#include "clock.h"
#include "fixture.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "war/GuozhanClr.h"
#include "war/keys.h"

using namespace testing;

namespace {

struct WarRoom : RoomTest {
  WarRoom() { connect(); }
  // By default country 1 owns cities 1 and 7 and country 2 owns 2 and 9; a city left out of the
  // map is not in the message at all.
  GuozhanQueryResultMessage told(std::map<int, int> owners = {{1, 1}, {7, 1}, {2, 2}, {9, 2}}) {
    GuozhanQueryResultMessage war;
    war.set_type(3);
    war.set_iscreator(true);
    war.mutable_mycountryinfo()->set_countryid(1);
    for (auto [city, country] : owners) {
      auto& one = *war.add_allcitys();
      one.set_cityid(city);
      one.set_countryid(country);
      one.set_state(1);
    }
    return war;
  }
  // The answer follows a request the client has really sent. ASSERT_TRUE leaves only this helper,
  // so a test that fails here still runs on.
  void enter(const GuozhanQueryResultMessage& war) {
    client.send(GuozhanQueryRequestMessage());
    ASSERT_TRUE(sent<GuozhanQueryRequestMessage>());
    answer(war);
  }
  void move(int city, int country, int state = 1) {
    RefreshMapInfoResultMessage push;
    push.mutable_refreshcity()->set_cityid(city);
    push.mutable_refreshcity()->set_countryid(country);
    push.mutable_refreshcity()->set_state(state);
    hear(push);
  }
  CityQueryResultMessage city(int country, int state, int defender = 0, int attacker = 0) {
    CityQueryResultMessage city;
    city.set_cityid(8);
    city.set_countryid(country);
    city.set_state(state);
    city.set_defensecountryid(defender);
    city.set_attackcountryid(attacker);
    return city;
  }
  // Twenty frames of 0.05 seconds make one second, so timers run as in play instead of jumping
  // over it in one step.
  void pass(int seconds) {
    for (int i = 0; i < seconds * 20; ++i) director.step(0.05);
  }
  // Bound before the constructor's body calls connect(), because member initializers run first.
  GuozhanClr& war = room<GuozhanClr>();
};

TEST_F(WarRoom, FogLiesWhereNoOwnCityIsNear) {
  enter(told());
  EXPECT_TRUE(war.isSeen(13)) << "next to 7";
  EXPECT_FALSE(war.isSeen(10));
  // With 13 taken, 10 has an own neighbour and the fog lifts there; once 13 falls again below, 1
  // is the only own city left and 10 is hidden.
  move(13, 1);
  EXPECT_TRUE(war.isSeen(10));
  move(7, 2);
  EXPECT_TRUE(war.isSeen(7)) << "still next to 1 and 13";
  EXPECT_TRUE(war.isSeen(1)) << "one's own";
  move(13, 2);
  EXPECT_FALSE(war.isSeen(10));
  war.visit(10);
  EXPECT_TRUE(shown("太远太朦胧，不是临城，看不清楚！"));
}

TEST_F(WarRoom, BeforeItOpensThePlayerCanStillLeave) {
  auto clock = std::make_shared<TestClock>();
  setWallClock(clock);
  auto war = told();
  war.set_openresettime(3);
  enter(war);
  EXPECT_TRUE(shown("国战即将开启:00:00:03"));
  tap("kejiMBn");
  EXPECT_TRUE(isSilent()) << "the chart's own buttons lie in the shade";
  tap("shouyeMBn");
  director.step(0.1);
  ASSERT_FALSE(gameUI().get(kCCB_GuozhanMapItem));

  enter(war);
  // The wall clock is moved to the opening by hand, then a second of frames lets the page notice
  // it.
  clock->time += 3;
  pass(1);
  tap("kejiMBn");
  EXPECT_TRUE(sent<TechQueryRequestMessage>());
  // Takes the test's clock out again, so it isn't left behind for later tests.
  setWallClock(nullptr);
}

// On a chart that is larger than ours the outermost city is still reached.
TEST_F(WarRoom, CitiesStandAroundTheMiddleOfTheChart) {
  table("cityConfig", R"({
    "1": {"cityId": 1, "name": "中", "type": 1, "posX": 0, "posY": 0, "neighborCityId": "2"},
    "2": {"cityId": 2, "name": "远", "type": 2, "posX": -900, "posY": 500, "neighborCityId": "1"}})");
  enter(told());
  const auto middle = [this](const char* what) {
    const Rect box = shown(what)->screenBox();
    return Point{box.x + box.width / 2, box.y + box.height / 2};
  };
  EXPECT_EQ(middle("city1"), middle("centerMapSpr"));
  EXPECT_EQ(middle("city1"), (Point{320, 480})) << "the capital is in view";
  // The table's y grows upwards and the screen's downwards: posY 500 stands 500 above the capital.
  EXPECT_EQ(middle("city2") - middle("city1"), (Point{-900, -500}));
  // City 2 starts at (320 - 900, 480 - 500) = (-580, -20). Each drag is worth 400 both ways; all
  // four without a stop would carry it to (1020, 1580), beyond the window checked below, so the
  // chart has to halt at its edge.
  for (int i = 0; i < 4; ++i) {
    director.touches.began({100, 300});
    director.touches.moved({500, 700});
    director.touches.ended({500, 700});
  }
  EXPECT_TRUE((Rect{0, 114, 640, 700}.contains(middle("city2"))));
}

TEST_F(WarRoom, AnswersOpenNothingOnceTheMapIsLeft) {
  hear(city(1111, 1));
  EXPECT_FALSE(gameUI().get(kCCB_CityItem));
  enter(told());
  hear(city(1111, 1));
  EXPECT_TRUE(gameUI().get(kCCB_CityItem));
}

TEST_F(WarRoom, WhatAPageHasAskedDoesntBringItBack) {
  enter(told());
  hear(city(1111, 1));
  for (int i = 0; i < 2; ++i) war.query(1111, 8, false);  // as the page does when a clock has run out
  ASSERT_TRUE(sent<CityQueryRequestMessage>());
  gameUI().remove(kCCB_CityItem);
  // One answer for each of the two questions. While the page closes it may still be registered and
  // then only has to be invisible; at() is reached only if get() found it.
  for (double later : {0., 0.1}) {  // while it closes, and afterwards
    director.step(later);
    answer(city(1111, 1));
    EXPECT_FALSE(gameUI().get(kCCB_CityItem) && at(kCCB_CityItem).node().visible());
  }
  // A visit is the player's own wish, so its answer does open the page again.
  war.visit(8);
  director.step(0.1);
  answer(city(1111, 1));
  EXPECT_TRUE(gameUI().get(kCCB_CityItem));
}

TEST_F(WarRoom, AConquestChangesTheMapAndTheServerTellsTheYield) {
  auto war = told();
  war.set_foodyield(240);
  enter(war);
  EXPECT_EQ(text("yieldTTF"), "240/小时");
  // The push changes an owner but carries no yield, and the client doesn't ask for one; the new
  // figure arrives when the server sends the whole map state.
  move(8, 1);
  EXPECT_TRUE(isSilent());
  war.set_foodyield(360);
  hear(war);
  EXPECT_EQ(text("yieldTTF"), "360/小时");
  gameUI().removeAllUIAndOpen();
  director.step(0.1);
  hear(war);
  EXPECT_FALSE(gameUI().get(kCCB_GuozhanMapItem)) << "the player has left it";
}

TEST_F(WarRoom, TheCityPageOffersWhatCanBeDone) {
  enter(told());
  // Seen from country 1. In state 3 a fight between 2 and 3 gives it no button, while one with 1
  // attacking offers to reinforce. An empty action means a hidden button.
  const struct {
    int country, state, defender, attacker;
    const char* action;
    bool withdraws;
  } cases[] = {
      {1, 1, 0, 0, "防守增兵", true},  {1111, 1, 0, 0, "点火开战", false},
      {1, 2, 1, 2, "防守增兵", false}, {2, 2, 2, 1, "进攻增兵", false},
      {2, 3, 2, 3, "", false},         {2, 3, 2, 1, "进攻增兵", false},
      {1, 4, 0, 0, "防守增兵", true},  {2, 4, 0, 0, "", false},
      {2, 1, 0, 0, "点火开战", false},
  };
  for (auto& one : cases) {
    hear(city(one.country, one.state, one.defender, one.attacker));
    EXPECT_EQ(shown("caozuoBTF") ? text("caozuoBTF") : "", one.action) << one.country << " in state " << one.state;
    EXPECT_EQ(shown("backMBn") != nullptr, one.withdraws) << one.country << " in state " << one.state;
  }
  auto capital = city(2, 1);
  capital.set_cityid(2);
  hear(capital);
  EXPECT_EQ(text("caozuoBTF"), "点火开战") << "whether it may be lit is the server's business";
}

TEST_F(WarRoom, NobodySetsFireToAProtectedCity) {
  enter(told());
  auto safe = city(2, 1);
  safe.set_protecttime(60);
  hear(safe);
  tap("caozuoMBn");
  EXPECT_TRUE(shown("该城市在保护中!"));
}

TEST_F(WarRoom, TheComingRoundCountsDownWhatTheLastReportTells) {
  enter(told());
  hear(city(2, 2, 2, 1));
  ZhanbaoQueryResultMessage reports;
  // Reports come out of order. Expected are the 80 seconds of round 2, 00:01:20, neither the 20 of
  // round 1 nor the 50 of round 3, whose type is 1.
  for (auto [number, type, seconds] : {std::tuple{3, 1, 50}, {1, 0, 20}, {2, 0, 80}}) {
    auto& round = *reports.add_roundzhanbao();
    round.set_round(number);
    round.set_type(type);
    round.set_fighttime(seconds);
  }
  hear(reports);
  director.step(0.1);
  EXPECT_TRUE(shown("00:01:20"));
}

TEST_F(WarRoom, ASiegeIsPlayedDuelByDuel) {
  table("guozhanGeneralConfig", R"({"fightTime":3})");
  enter(told());
  hear(city(1111, 3, 1111, 1));
  ZhanbaoDetailQueryResultMessage round;
  round.set_round(1);
  round.set_totalattaknums(9);
  round.set_totaldefensenums(8);
  for (auto* id : {"1_10000010", "2_10000010"}) round.add_attack()->set_fid(id);
  for (auto* id : {"NPC_1_1", "NPC_1_2"}) round.add_defense()->set_fid(id);
  // The second duel names a defender who is not among the round's troops, and the replay has to
  // get past him.
  const struct {
    const char *attack, *defence;
  } duels[] = {{"1_10000010", "NPC_1_1"}, {"1_10000010", "nobody knows him"}, {"1_10000010", "NPC_1_2"}};
  for (int i = 3; i >= 1; --i) {  // in any order
    auto& duel = *round.add_rounds();
    duel.set_index(i);
    duel.set_attackfid(duels[i - 1].attack);
    duel.set_defensefid(duels[i - 1].defence);
    duel.set_isattackwin(true);
  }
  hear(round);
  EXPECT_EQ(text("army1BTF"), "2/9队");
  pass(1);
  EXPECT_EQ(text("timeBTF"), "00:00:04");
  EXPECT_FALSE(shown("lose2Nod"));
  pass(3);
  EXPECT_EQ(text("timeBTF"), "00:00:01");
  EXPECT_TRUE(shown("lose2Nod"));
  EXPECT_EQ(text("army2BTF"), "2/8队");
  // Both listed defenders lose, so their count falls from 2 to 1 and then to 0; the unknown one
  // takes nothing off it.
  pass(1);
  EXPECT_EQ(text("army2BTF"), "1/2队");
  pass(10);
  EXPECT_EQ(text("army2BTF"), "0/2队");
  pass(1);
  EXPECT_TRUE(shown("战斗已结束!"));
}

}  // namespace
