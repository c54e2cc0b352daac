// Fights as the practice server computes them, played on a stepped clock.
#pragma once
#include "../ui/fixture.h"
#include "battle_handler.h"
#include "card.h"
#include "fight.pb.h"
#include "field.h"
#include "instant_cast.h"
#include "server/fight.h"
#include "server/goods.h"
#include "server/world.h"
#include "zhenrong.pb.h"

class BattleTest : public GameTest {
 protected:
  BattleHandler battleHandler_;
  std::vector<std::string> events;

  BattleTest() {
    battleHandler_.trace = [this](const std::string& event) { events.push_back(event); };
  }

  // The server's side: a player with a crew, and what the crew's fights bring.
  struct Server {
    std::filesystem::path root = std::filesystem::path(FIXTURES).parent_path().parent_path();
    PracticeOptions options{.data = root / "server", .tables = files().content() / "config", .log = [](auto&) {}};
    practice::World world{options};
    practice::Player player{world, 1};
    explicit Server(const std::vector<int>& heroes) {
      auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
      for (int i = 0; i < int(heroes.size()); ++i) {
        *cards.Add() = practice::makeCard(player, heroes[size_t(i)], 5);
        cards[i].set_cardpos(0, i + 1);
      }
    }
    std::shared_ptr<FightRecordResult> fight(const std::vector<practice::Enemy>& enemies, bool goesOn = false) {
      return std::make_shared<FightRecordResult>(practice::makeFight(player, 1, enemies, 30, goesOn));
    }
  };

  void pass(double seconds) {
    for (int n = int(std::lround(seconds * 30)); n > 0; --n) director.step(1.0 / 30);
  }
};
