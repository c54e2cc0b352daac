#include "cardpro.pb.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "fixture.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

struct BagServerTest : PracticeTest {
  std::unique_ptr<Line> line;
  std::string hero;

  BagServerTest() {
    useWorld();
    line = play();
    hero = card().carduid();
  }
  OneCardItem card() { return line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage{}).cards(0); }
  auto pieces() { return line->ask<EquipBagQueryResultMessage>(EquipBagQueryRequestMessage{}).equips(); }
  std::string uidOf(int id) {
    for (auto& piece : pieces())
      if (piece.equipid() == id) return piece.equipuid();
    const auto things = line->ask<ItemBagQueryResultMessage>(ItemBagQueryRequestMessage{});
    for (auto& item : things.items())
      if (item.itemid() == id) return item.itemuid();
    return "none";
  }
  int64_t gold() { return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage{}).rolebaseinfo().coin(); }
  std::string refusal(const google::protobuf::Message& asked) {
    line->send(asked);
    return line->await<ErrorMessage>().msg();
  }
  EquipPutOnRequestMessage putOn(int id, int place) {
    EquipPutOnRequestMessage request;
    request.set_carduid(hero);
    request.set_equipuid(uidOf(id));
    request.set_topos(place);
    return request;
  }
};

TEST_F(BagServerTest, WhatAHeroWearsCountsInItsFights) {
  for (auto* given : {"grant 10110041 1", "grant 10110061 1", "grant 10110042 1"}) server->command(given);
  const auto bare = card().fightdatainfo().gongjili();
  line->ask<EquipPutOnResultMessage>(putOn(10110041, 1));
  const auto armed = card().fightdatainfo().gongjili();
  EXPECT_GT(armed, bare);
  EXPECT_FALSE(refusal(putOn(10110042, 1)).empty()) << "armour is no weapon";
  EXPECT_EQ(line->await<EquipBagFlushMessage>().equip().onwhichcard(), "") << "the client wears it already";

  line->ask<EquipPutOnResultMessage>(putOn(10110061, 1));  // the better one takes its place, and binds
  EXPECT_GT(card().fightdatainfo().gongjili(), armed);
  EquipPutOffRequestMessage off;
  off.set_carduid(hero);
  off.set_equipuid(uidOf(10110061));
  EXPECT_EQ(line->ask<EquipPutOffResultMessage>(off).state(), 0);
  EXPECT_EQ(card().fightdatainfo().gongjili(), bare);
  for (auto& piece : pieces()) {
    EXPECT_EQ(piece.onwhichcard(), "");
    EXPECT_EQ(piece.bindcarduid(), piece.equipid() == 10110061 ? hero : "");
  }
  EquipDismissBindRequestMessage unbind;
  unbind.set_equipuid(off.equipuid());
  EXPECT_FALSE(refusal(unbind).empty()) << "it takes a pair of scissors";
  line->ask<ItemBuyJiebanglingResultMessage>(ItemBuyJiebanglingRequestMessage{});
  line->ask<EquipDismissBindResultMessage>(unbind);
  for (auto& piece : pieces()) EXPECT_EQ(piece.bindcarduid(), "");
}

TEST_F(BagServerTest, ASalePaysAllOrNothing) {
  server->command("grant 10110011 2");
  server->command("grant 10110061 1");
  EquipSellRequestMessage sale;
  for (auto& piece : pieces()) sale.add_equips(piece.equipuid());
  const auto before = gold();
  EXPECT_FALSE(refusal(sale).empty()) << "the purple one isn't for sale";
  EXPECT_EQ(pieces().size(), 3);
  sale.mutable_equips()->RemoveLast();
  sale.add_equips(sale.equips(0));  // named twice, sold once
  line->ask<EquipSellResultMessage>(sale);
  EXPECT_EQ(gold(), before + 400);
  EXPECT_EQ(pieces().size(), 1);

  server->command("grant 10110011 1");
  server->command("level 9");
  EquipLevelUpRequestMessage stronger;
  stronger.set_equipuid(uidOf(10110011));
  for (int i = 0; i < 2; ++i) line->ask<EquipLevelUpResultMessage>(stronger);
  const auto strengthened = gold();
  server->command("grant 10160003 1");
  StoneToEquipRequestMessage inlay;
  inlay.set_equipuid(stronger.equipuid());
  inlay.set_stoneuid(uidOf(10160003));
  line->ask<StoneToEquipResultMessage>(inlay);
  EXPECT_EQ(uidOf(10160003), "none");
  sale.clear_equips();
  sale.add_equips(stronger.equipuid());
  line->ask<EquipSellResultMessage>(sale);
  EXPECT_EQ(gold(), strengthened + 370) << "as the client foretells";
  EXPECT_NE(uidOf(10160003), "none") << "the gem isn't sold with it";
}

TEST_F(BagServerTest, BoxesAndPursesAreUsedUp) {
  for (auto* given : {"grant 10300201 1", "grant 10300002 3", "grant 10300051 10"}) server->command(given);
  UseChoiceBoxRequestMessage choice;
  choice.set_itemid(10300201);
  choice.set_choiceitemid(10000010);
  EXPECT_FALSE(refusal(choice).empty()) << "he isn't in the box";
  choice.set_choiceitemid(10000016);
  EXPECT_EQ(line->ask<UseChoiceBoxResultMessage>(choice).itemid(), 10000016);
  EXPECT_FALSE(refusal(choice).empty()) << "there was one box";

  const auto before = gold();
  ItemUseRequestMessage purses;
  purses.add_uid(uidOf(10300002));
  line->ask<ItemUseResultMessage>(purses);
  EXPECT_EQ(gold(), before + 3 * 5000);
  server->command("grant 10300004 2");
  purses.set_uid(0, uidOf(10300004));
  EXPECT_FALSE(refusal(purses).empty()) << "soup is no purse";

  auto opened = line->ask<AllGoldBoxOpenResultMessage>(AllGoldBoxOpenRequestMessage{});
  EXPECT_EQ(opened.items_size(), 10);
  EXPECT_EQ(uidOf(10300051), "none");
}

// The fixtures' tables have a thing with gold and diamonds in it.
TEST_F(PracticeTest, AThingThatHoldsOthersIsOpenedOneByOne) {
  auto line = play();
  const auto role = [&] { return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage{}).rolebaseinfo(); };
  const auto things = [&] { return line->ask<ItemBagQueryResultMessage>(ItemBagQueryRequestMessage{}).items(); };
  server->command("grant 10300901 2");
  const auto before = role();
  ItemUseRequestMessage open;
  open.add_uid(things().at(0).itemuid());
  line->ask<ItemUseResultMessage>(open);
  EXPECT_EQ(line->await<UseAllTreasureResultMessage>().items_size(), 2) << "the player sees what was in it";
  EXPECT_EQ(role().coin(), before.coin() + 500);
  EXPECT_EQ(role().diamond(), before.diamond() + 7);
  EXPECT_EQ(things().at(0).itemnum(), 1);
}

TEST_F(BagServerTest, TheWellPaysForWhatItTakes) {
  server->command("grant 10500016 4");
  server->command("grant 10110091 1");
  server->command("grant 10110041 1");
  const auto prayer = line->ask<PrayQueryResultMessage>(PrayQueryRequestMessage{});
  ASSERT_EQ(prayer.cardsplist_size(), 1);
  PrayExchangeRequestMessage exchange;
  exchange.set_type(1);
  exchange.add_consumeuid("10500016");
  auto got = line->ask<PrayExchangeResultMessage>(exchange);
  EXPECT_EQ(got.getpraycoin(), 4 * 5 * (got.isbaoji() ? 2 : 1));
  EXPECT_FALSE(refusal(exchange).empty()) << "they are gone";
  exchange.set_type(2);
  exchange.set_consumeuid(0, uidOf(10110041));
  EXPECT_FALSE(refusal(exchange).empty()) << "a blue sword";
  exchange.set_consumeuid(0, uidOf(10110091));
  got = line->ask<PrayExchangeResultMessage>(exchange);
  EXPECT_EQ(got.getpraycoin(), 120 * (got.isbaoji() ? 2 : 1));
}

TEST_F(BagServerTest, AResetOfTheWellBringsSomethingElse) {
  for (int day = 0; day < 12; ++day) {
    server->command("day +1");
    const auto today = line->ask<PrayQueryResultMessage>(PrayQueryRequestMessage{});
    const int luck = line->ask<PrayBaojilvResetResultMessage>(PrayBaojilvResetRequestMessage{}).todaypraybaojilv();
    const int rebate =
        line->ask<PrayShopRebateResetResultMessage>(PrayShopRebateResetRequestMessage{}).todayshoprebate();
    EXPECT_THAT(luck, AllOf(Ge(10), Le(50), Ne(today.todaypraybaojilv())));
    EXPECT_THAT(rebate, AllOf(Ge(60), Le(100), Ne(today.todayshoprebate())));
  }
}

TEST_F(BagServerTest, AHeroInAnotherDressIsOwnedAllTheSame) {
  for (auto* given : {"grant 10000016 1", "grant 10170002 1", "grant 10500016 200"}) server->command(given);
  const auto cards = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage{}).cards();
  hero = cards[cards.size() - 1].carduid();
  line->ask<EquipPutOnResultMessage>(putOn(10170002, 7));
  CardSuipianBuildRequestMessage compose;
  compose.set_cardsuipianid(10500016);
  EXPECT_FALSE(refusal(compose).empty()) << "half of the fragments would be lost";
}

TEST_F(BagServerTest, WingsHaveTheirHeroAndLineupsSixPlaces) {
  server->command("grant 10150002 1");
  EXPECT_FALSE(refusal(putOn(10150002, 5)).empty()) << "another's";
  ZhenrongAdjustRequestMessage lineup;
  lineup.set_type(3);
  lineup.set_gyjcardpos(7);
  EXPECT_FALSE(refusal(lineup).empty()) << "a mercenary is one of them";
  lineup.set_gyjcardpos(0);
  lineup.add_cardpos(1);
  EXPECT_FALSE(refusal(lineup).empty()) << "nobody is named, and everybody would stand there";
}

}  // namespace
