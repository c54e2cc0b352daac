// The pages where a player waits: for boxes, ships, his next fight.
#include <gmock/gmock.h>

#include "arena.pb.h"
#include "arena/keys.h"
#include "clock.h"
#include "escort/EscortClr.h"
#include "lineup/lineups.h"
#include "lineup_types.h"
#include "navigation.pb.h"
#include "protect.pb.h"
#include "protect/keys.h"
#include "rob.pb.h"
#include "rob/keys.h"
#include "server.h"

namespace {

// Needs no arguments, so ask<SomeRequest> fits the plain function pointer in Hub.
template <class Request> void ask() { client().send(Request()); }

// The player's clock and the server's go together.
struct Watch : Clock {
  // Adds the server's shift to the real time, so raising world.clockShift moves both clocks. It
  // keeps a reference to the world and must not be used after the server is gone.
  explicit Watch(practice::World& world) : world(world) {}
  int64_t now() const override { return Clock::now() + world.clockShift; }
  practice::World& world;
};

struct Hub {
  Key key;
  void (*open)();
};
void PrintTo(const Hub& hub, std::ostream* out) { *out << hub.key; }

class Hubs : public testing::TestWithParam<Hub> {
 protected:
  WholeGame stage{{640, 960}};
  Server server;

  Hubs() {
    randomSource().seed(1);  // other tips would come and go at other moments
    setWallClock(std::make_shared<Watch>(server.world));
    server.command("level", "45");
    server.command("crew", "10000010 10000016 10000003 10000038 10000020 10000050");
    server.command("train");
    int place = 0;
    // The first six cards take places 1 to 6 in each of the four lineups; further cards are left
    // alone. This is done on the server's side, so tell() has to follow.
    for (auto& card : *server.player.of<CardBagQueryResultMessage>().mutable_cards())
      if (++place <= 6)
        for (int lineup : {kCardPos_Pvp_FS, kCardPos_Rob_FS, kCardPos_Nv_40, kCardPos_Nv_45})
          setPlaceIn(card, lineup, place);
    server.tell();
  }
  // This runs before the members are destroyed, so the clock is taken away while its world still
  // exists.
  ~Hubs() override { setWallClock(nullptr); }

  // One second is four frames of 0.25 and then a step of the shift, so an hour is 14400 frames.
  void wait(int seconds) {
    for (; seconds > 0; --seconds, ++server.world.clockShift)
      for (int frame = 0; frame < 4; ++frame) stage.director.step(0.25);
  }

  // The least of a minute: effects and notices come and go.
  Director::Counts load() {
    // All counts come from the one moment with the fewest nodes; they aren't the least of each
    // count on its own.
    auto least = stage.director.counts();
    for (int second = 0; second < 60; ++second) {
      wait(1);
      if (const auto now = stage.director.counts(); now.nodes < least.nodes) least = now;
    }
    return least;
  }
};

// Enters the page twice, stays for an hour and measures, then enters it anew and measures again.
// Whatever piles up while the page stays open makes the old counts exceed the new ones.
TEST_P(Hubs, AreAsLightAfterAnHourAsAnew) {
  const auto& [key, open] = GetParam();
  const auto enter = [&, open = open, key = key] {
    gameUI().removeAllUIAndOpen();
    stage.pass(1);
    open();
    stage.pass(1);
    // This leaves only the lambda, not the test, so the page is checked for again after the hour.
    ASSERT_TRUE(gameUI().get(key));
  };
  enter();
  enter();  // what greets the player once is gone
  wait(3600);
  ASSERT_TRUE(gameUI().get(key));
  const auto old = load();
  const size_t memory = takenMemory();
  enter();
  auto anew = load();
  // Up to three more visits may raise the allowed number of textures, and only that one; nodes,
  // timers and handlers are still held against the first new visit.
  for (int others = 0; others < 3 && old.textures > anew.textures; ++others) {  // people whose faces share other sheets
    enter();
    anew.textures = std::max(anew.textures, load().textures);
  }
  EXPECT_LE(old.nodes, anew.nodes);
  EXPECT_LE(old.timers, anew.timers);
  EXPECT_LE(old.handlers, anew.handlers);
  EXPECT_LE(old.textures, anew.textures);
  // Memory may differ by 16 << 10, or 16384, in the unit of takenMemory(), as it never repeats
  // exactly.
  EXPECT_LE(memory, takenMemory() + (16 << 10));
}

INSTANTIATE_TEST_SUITE_P(All, Hubs,
                         testing::Values(Hub{kCCB_PvpItem, ask<ArenaQueryRequestMessage>},
                                         Hub{kCCB_ProtectPrincessPanel, ask<ProtectQueryRequestMessage>},
                                         Hub{kCCB_RobItem, ask<RobQueryRequestMessage>},
                                         Hub{kItem_Navigation, [] { room<EscortClr>().queryNavDataAndOpenPanel(); }},
                                         Hub{kItem_NavigationLine,
                                             [] {
                                               // The first call finds no sea, so it asks for one
                                               // and sends two ships. Later calls find it and just
                                               // show the first route, so that re-entering the page
                                               // doesn't start more ships.
                                               if (!room<EscortClr>().sea()) {
                                                 ask<NavQueryRequestMessage>();
                                                 for (int ships = 0; ships < 2; ++ships)
                                                   ask<NavHusongStartRequestMessage>();
                                               } else room<EscortClr>().showRoute(room<EscortClr>().routes().front());
                                             }}),
                         [](auto& info) { return std::string(info.param.key); });

}  // namespace
