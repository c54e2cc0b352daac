// The country war in the long run, and at its largest.
#include <gmock/gmock.h>

#include "clock.h"
#include "cost.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "sight.h"
#include "server.h"
#include "server/days.h"
#include "ui_keys.h"
#include "war/GuozhanClr.h"
#include "war/keys.h"

namespace {

constexpr int kSaltFlat = 8, kBarrels = 7;  // next to the capital: a wild city and one of the same country

struct War : testing::Test {
  WholeGame stage{{640, 960}};
  Server server;
  std::shared_ptr<TestClock> clock = std::make_shared<TestClock>();

  War() {
    clock->time = timeOf(2025, 6, 15, 9);  // far from a season's end
    server.world.clockShift = clock->time - machineTime();
    setWallClock(clock);
    server.command("level", "40");
    server.command("guild", "海鸥夜班");
    server.command("country", "1");
    client().send(GuozhanQueryRequestMessage());
    stage.pass(1);
    gameUI().removeNow(kCCB_LevelUpPanel);
  }
  ~War() override { setWallClock(nullptr); }
  // `late`: the server's clock stands, so that the client's run out before it.
  void second(bool late = false) {
    const int before = server.asked;
    ++clock->time;
    server.world.clockShift += !late;
    practice::moveOn(server.player);
    server.send(server.player.takePushes());
    stage.pass(1);
    if (clock->time % 3600 == 0) return;  // with each hour, whatever is open asks anew
    lately.push_back(server.asked - before);
    if (lately.size() > 10) lately.pop_front();
    busiest = std::max(busiest, std::accumulate(lately.begin(), lately.end(), 0));
  }
  // Looks at a city, its siege and a round of it, each for a while.
  void lookAround(int minute) {
    if (minute % 10 == 0)
      server.command("siege", fmt::format("{} {}", kSaltFlat, room<GuozhanClr>().isMine(kSaltFlat) ? 4 : 1));
    room<GuozhanClr>().visit(minute % 10 ? kSaltFlat : kBarrels);
    for (int i = 0; i < 50; ++i) {
      second(minute % 7 == 3);
      if (auto* report = i == 20 ? findShown("xiangqingMBn") : nullptr) {
        ++watched;
        dynamic_cast<Button&>(*report).tap();
      }
    }
    for (Key key : {kCCB_GuozhanZhanbaoPanel, kCCB_CityItem})
      if (gameUI().get(key)) gameUI().remove(key);
    for (int i = 0; i < 10; ++i) second();
  }
  Director::Counts countsAtRest() {  // after the next of the tips that scroll by
    while (!gameUI().get(kCCB_NotificationPanel)) stage.pass(0.1);
    while (gameUI().get(kCCB_NotificationPanel)) stage.pass(0.1);
    stage.pass(1);
    return stage.director.counts();
  }
  std::deque<int> lately;  // requests in each of the last ten seconds
  int busiest = 0;         // the most of them
  int watched = 0;         // rounds
};

TEST_F(War, AnHourLeavesThingsWhereTheyWere) {
  for (int minute = 0; minute < 20; ++minute) lookAround(minute);
  const auto before = countsAtRest();
  const size_t memory = takenMemory();
  for (int minute = 0; minute < 60; ++minute) lookAround(minute);
  EXPECT_EQ(countsAtRest(), before);
  EXPECT_LT(takenMemory(), memory + (32 << 10)) << "with what the server keeps of the sieges";
  EXPECT_GT(watched, 5);
  EXPECT_LE(busiest, 10) << "one a second, at most";
}

template <class M> void tell(WholeGame& stage, const M& message) {
  client().receive(encodeFrame(messageId(message), 0, message.SerializeAsString()));
  stage.pass(0.5);
}

// A country war of a hundred cities, a third of them besieged, half of them in the fog.
GuozhanQueryResultMessage largeWar() {
  std::string table;
  GuozhanQueryResultMessage war;
  war.mutable_head()->set_sid(1);  // an answer: it opens the chart
  war.set_type(3);
  war.mutable_mycountryinfo()->set_countryid(1);
  for (int id = 1; id <= 100; ++id) {
    table += fmt::format(
        R"({}"{}": {{"cityId": {}, "name": "城{}", "type": {}, "posX": {}, "posY": {}, "neighborCityId": "{}"}})",
        id > 1 ? "," : "{", id, id, id, id > 6 ? 2 : 1, (id - 1) % 10 * 220 - 990, (id - 1) / 10 * 186 - 837,
        id % 10 ? id + 1 : id - 9);
    auto& city = *war.add_allcitys();
    city.set_cityid(id);
    city.set_countryid(id % 3 ? id % 6 + 1 : 1);
    city.set_state(id % 3 ? 1 : 3);
  }
  files().makeFolder("upd/config");
  files().write("upd/config/cityConfig.json", table + "}");
  return war;
}

TEST(WarCosts, AChartOf100CitiesIsMovedInAFrame) {  // in half of one, when nobody else works here
  WholeGame stage({640, 960});
  tell(stage, largeWar());
  stage.draw();
  auto* map = gameUI().get(kCCB_GuozhanMapItem);
  ASSERT_TRUE(map);
  ASSERT_EQ(map->ui.get<Node>("citiesNod").children().size(), 100u);
  constexpr int frames = 60;
  EXPECT_LT(cost([&] {
              for (int i = 0; i < frames; ++i) {
                map->ui.get<Node>("centerNod").setPosition(float(600 - i * 8), float(300 + i));
                stage.draw();
              }
            }),
            16 * frames * kSlower);
}

TEST(WarCosts, ASiegeOf200DuelsDropsNoFrame) {
  WholeGame stage({640, 960});
  tell(stage, largeWar());
  ZhanbaoDetailQueryResultMessage round;
  for (int i = 1; i <= 200; ++i) {
    const auto id = std::to_string(i);
    for (auto* troop : {round.add_attack(), round.add_defense()}) {
      troop->set_fid(id);
      troop->set_name(id);
      troop->set_cardid(10000001 + i % 40);
    }
    auto& duel = *round.add_rounds();
    duel.set_index(i);
    duel.set_attackfid(id);
    duel.set_defensefid(id);
    duel.set_isattackwin(i % 2);
  }
  const auto watch = [&](int duels) {  // the longest frame of the quickest duel
    tell(stage, round);
    stage.draw();
    EXPECT_TRUE(gameUI().get(kCCB_GuozhanZhanbaoPanel));
    double least = HUGE_VAL;
    for (; duels; --duels) {
      double longest = 0;
      for (int frame = 0; frame < 32; ++frame) {
        const auto start = std::clock();
        stage.director.step(0.25);
        stage.draw();
        longest = std::max(longest, double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
      }
      least = std::min(least, longest);
    }
    gameUI().remove(kCCB_GuozhanZhanbaoPanel);
    stage.pass(10);
    return least;
  };
  watch(1);
  const auto before = stage.director.counts();
  EXPECT_LT(watch(12), 33 * kSlower);
  EXPECT_EQ(stage.director.counts(), before);
}

}  // namespace
