// Fights as the practice server computes them, played on a stepped clock.
#pragma once
#include "../ui/fixture.h"
#include "account.pb.h"
#include "battle_handler.h"
#include "card.h"
#include "fight.pb.h"
#include "field.h"
#include "instant_cast.h"
#include "server/fight.h"
#include "server/goods.h"
#include "server/world.h"
#include "zhenrong.pb.h"

// The server's side: a player with a crew, and what becomes of it.
struct Crew {
  PracticeOptions options;
  practice::World world{options};
  practice::Player player{world, 1};

  explicit Crew(const std::vector<int>& heroes, int quality = 5, int level = 20) {
    auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
    for (int i = 0; i < int(heroes.size()); ++i) {
      *cards.Add() = practice::makeCard(player, heroes[size_t(i)], quality, level);
      cards[i].set_cardpos(0, i + 1);
    }
  }
  std::shared_ptr<FightRecordResult> meets(const std::vector<practice::Stranger>& enemies, bool goesOn = false) {
    if (!goesOn) practice::heal(player, "waves");
    return std::make_shared<FightRecordResult>(practice::makeFight(player, 1, enemies, {.crew = "waves"}));
  }
  Records<FightRecordResult> fightsIn(int stage, int waves) {
    Records<FightRecordResult> records;
    for (int wave = 1; wave <= waves; ++wave)
      records.push_back(meets(practice::enemiesOf(player, world.tables.row("fbInfo", stage), wave), wave > 1));
    return records;
  }
};

class BattleTest : public GameTest {
 protected:
  std::vector<std::string> events;
  BattleHandler& battleHandler_ = battleHandler();
  const std::vector<int> everyKind{10000005, 10000029, 10000057,
                                   10000047, 10000031, 10000003};  // of skill, and two lives

  BattleTest() : GameTest(made<BattleHandler>) {
    for (auto* folder : {"upd", "upd/layouts", "upd/config"}) files().makeFolder(folder);
    battleHandler_.trace = [this](const std::string& event) { events.push_back(event); };
  }
  ~BattleTest() override { battleHandler_.trace = {}; }  // it ends after this
  void pass(double seconds) {
    for (int n = int(std::lround(seconds * 30)); n > 0; --n) director.step(1.0 / 30);
  }
  int count(std::string_view beginning) const {
    return int(std::ranges::count_if(events, [&](auto& event) { return event.starts_with(beginning); }));
  }
  bool ended() const { return !battleHandler().isInBattle() || battleHandler().isOver(); }
  void player(int level, int vip) {
    RoleBaseInfo role;
    role.set_level(level);
    role.set_vip(vip);
    dataCenter().setRoleBaseInfo(role);
  }

  void receive(const Message& message) {
    client.receive(encodeFrame(messageId(message), 0, message.SerializeAsString()));
  }
  // The answer to the next request of this kind, if there is a server; else it comes by itself.
  template <class Request, class M> void answer(M message) {
    int sid = 0;
    while (!client.awaited().empty() && !sid)
      if (const auto wire = next(); wire.id == messageId<Request>()) sid = int(wire.sid);
    if (sid) setHeadSid(message, sid);
    receive(message);
  }
  // Live, as the server tells it: how it ended, then the records, each wave's when it is asked for.
  void begin(const FightArgs& fight, const Records<FightRecordResult>& waves, bool tellsEnd = true) {
    events.clear();
    waves_ = waves;
    given_ = 1;
    if (fight.report) {
      battleHandler().last = std::make_shared<Fight>(Fight{fight, waves});
      return battleHandler().playReplay();
    }
    battleHandler().begin(fight, FightRecordRequest());
    if (const auto outcome = createMessageById(fightMode(fight.mode).outcome); outcome && tellsEnd) {
      setHeadSid(*outcome, 0);  // an empty message can't travel
      receive(*outcome);
      director.step(0);  // a busy machine may take one message a frame
    }
    answer<FightRecordRequest>(*waves.front());
    director.step(1.0 / 30);
  }
  void begin(int id, const Records<FightRecordResult>& waves) {
    begin(id > 0 ? FightArgs{.stage = id} : FightArgs{.mode = id}, waves);
  }
  void toTheEnd() {
    for (int frames = 0; !ended() && frames < 30 * 600; ++frames) {
      if (count("request") == given_ && given_ < int(waves_.size())) receive(*waves_[size_t(given_++)]);
      if (frames % 300 == 0) hearServer();
      director.step(1.0 / 30);
    }
    EXPECT_TRUE(ended());
  }
  void hearServer() {  // he is there, though he doesn't answer all that he is asked
    VersionResultMessage word;
    setHeadSid(word, 0);
    receive(word);
  }

 private:
  Records<FightRecordResult> waves_;
  int given_ = 0;
};
