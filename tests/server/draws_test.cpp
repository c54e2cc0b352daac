// The two chests: what they cost, when they cost nothing, and what is sure to come.
#include "fixture.h"

#include "account.pb.h"
#include "huodong.pb.h"
#include "server/tables.h"
#include "zhenrong.pb.h"

namespace {

struct Chests : PracticeTest {
  Chests() { useWorld(); }
};

TEST_F(Chests, AreFreeOnceAndThenHaveTheirPrice) {
  auto line = play();
  auto token = line->ask<ChoukaDaojuChooseResultMessage>(ChoukaDaojuChooseRequestMessage{});
  EXPECT_EQ(token.item().itemid() / 100000, 100);  // the first is a hero
  EXPECT_GT(token.daojucdtime(), 86'390'000);
  EXPECT_TRUE(line->ask<ErrorMessage>(ChoukaDaojuChooseRequestMessage{}).has_msg());
  server->command("grant 10300003 1");
  EXPECT_TRUE(line->ask<ChoukaDaojuChooseResultMessage>(ChoukaDaojuChooseRequestMessage{}).has_item());
  EXPECT_TRUE(line->ask<ErrorMessage>(ChoukaDaojuChooseRequestMessage{}).has_msg());

  const auto diamonds = [&] {
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage{}).rolebaseinfo().diamond();
  };
  const int before = diamonds();
  EXPECT_EQ(line->ask<ChoukaDiamondChooseResultMessage>(ChoukaDiamondChooseRequestMessage{}).remaincount(), 9);
  EXPECT_EQ(diamonds(), before);
  EXPECT_EQ(line->ask<ChoukaDiamondChooseResultMessage>(ChoukaDiamondChooseRequestMessage{}).remaincount(), 8);
  EXPECT_EQ(diamonds(), before - 288);
}

TEST_F(Chests, NineBoughtDrawsMakeTheTenthABest) {
  auto line = play();
  server->command("grant 10410001 100000");
  line->ask<ChoukaDiamondChooseResultMessage>(ChoukaDiamondChooseRequestMessage{});
  practice::Tables tables{practiceTables()};
  for (int round = 0; round < 5; ++round) {
    const auto ten = line->ask<ChoukaDiamondChooseTenResultMessage>(ChoukaDiamondChooseTenRequestMessage{});
    ASSERT_EQ(ten.item_size(), 10);
    EXPECT_EQ(tables.row("cardInfo", ten.item(9).itemid()).num("star"), 5);
    EXPECT_EQ(line->ask<ChoukaQueryResultMessage>(ChoukaQueryRequestMessage{}).remaincount(), 9);
  }
}

TEST_F(Chests, ALineupHoldsWhomTheLevelAllows) {
  auto line = play();
  for (int id : {10000010, 10000020, 10000030}) server->command(fmt::format("grant {}", id));
  const auto cards = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage{}).cards();
  const auto ask = [&](std::vector<int> places, int type) {
    ZhenrongAdjustRequestMessage lineup;
    lineup.set_type(type);
    for (size_t i = 0; i < places.size(); ++i) {
      lineup.add_carduid(cards[int(i)].carduid());
      lineup.add_cardpos(places[i]);
    }
    return lineup;
  };
  for (int type = 0; type < 19; ++type)
    EXPECT_EQ(line->ask<ZhenrongAdjustResultMessage>(ask({2, 6, 1}, type)).state(), 0) << type;
  for (auto& wrong : {ask({1, 2, 3, 4}, 0), ask({1, 1}, 0), ask({7}, 0), ask({1}, 19)})
    EXPECT_TRUE(line->ask<ErrorMessage>(wrong).has_msg());
  const auto kept = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage{}).cards(1);
  EXPECT_THAT(kept.cardpos(), testing::Each(6));
}

}  // namespace
