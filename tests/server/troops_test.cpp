/*
 * Drills soldiers, forms troops around a general, studies technologies and revives a fallen
 * general. Most tests send a request, move the clock past the time it takes and read the result
 * from barracks() or techs(). Soldiers have to be finished before a troop can use them, and a
 * troop must be at home before it can be changed. Its id depends on its general, so it has to be
 * read again after each change.
 */
#include "equip.pb.h"
#include "fixture.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

struct TroopsTest : PracticeTest {
  TroopsTest() {
    useWorld();
    line = play();
    for (auto* one :
         std::initializer_list<const char*>{"level 40", "guild 海鸥夜班", "country 1", "crew 10000010 10000016",
                                            "train", "set coin 100000", "set diamond 500", "grant 10410009 1000"})
      server->command(one);
  }
  ProduceQueryResultMessage barracks() {
    line = play();  // what was pushed before lies in the other's way
    return line->ask<ProduceQueryResultMessage>(ProduceQueryRequestMessage());
  }
  TechQueryResultMessage techs() { return line->ask<TechQueryResultMessage>(TechQueryRequestMessage()); }
  // The kind is a card id and a grade, joined by an underscore: "10000032_1" is the same soldier
  // one grade better.
  static ProduceRequestMessage soldiers(const std::string& kind, int count) {
    ProduceRequestMessage asked;
    asked.set_id(kind);
    asked.set_num(count);
    return asked;
  }
  // With an fID an existing troop is changed; without one the field stays unset and a new troop is
  // made. Each pair is a card's uid and its place.
  MakeFormationRequestMessage troop(std::vector<std::pair<std::string, int>> places, const std::string& fID = "") {
    MakeFormationRequestMessage asked;
    if (!fID.empty()) asked.set_fid(fID);
    for (auto& [card, place] : places) {
      asked.add_carduid(card);
      asked.add_cardpos(place);
    }
    return asked;
  }
  // Gives an empty string if the hero isn't in the bag.
  std::string uidOf(int hero) {
    const auto bag = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage());
    for (auto& card : bag.cards())
      if (card.cardid() == hero) return card.carduid();
    return "";
  }
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  std::unique_ptr<Line> line;
};

TEST_F(TroopsTest, SoldiersTakeTimeWhichDiamondsHalve) {
  EXPECT_FALSE(refused(soldiers("10000032_1", 1)).empty()) << "not learnt yet";
  EXPECT_FALSE(refused(soldiers("10000032_0", 21)).empty()) << "too many at once";
  EXPECT_FALSE(refused(soldiers("10000032_0", -5)).empty());
  line->ask<ProduceResultMessage>(soldiers("10000032_0", 10));
  auto now = barracks();
  EXPECT_EQ(now.produceone().num(), 10);
  // Each soldier takes 120 seconds, so ten take 1200. The lower bound allows for the seconds that
  // the test itself needs.
  EXPECT_THAT(now.produceone().resttime(), AllOf(Gt(1190), Le(1200)));
  EXPECT_EQ(now.soliders_size(), 0);
  ProduceTimeReduceRequestMessage hurry;
  hurry.set_index(1);
  line->ask<ProduceTimeReduceResultMessage>(hurry);
  EXPECT_THAT(barracks().produceone().resttime(), Le(600));
  // Index 1 was the soldiers in production. Nothing runs under index 2, so there is no time to
  // halve.
  hurry.set_index(2);
  EXPECT_EQ(refused(hurry), "当前没有生产任务!");
  // At most 600 seconds were left, so one more ends the whole batch. The soldiers then appear as
  // free ones and the production is empty, shown by card id 0.
  server->command("clock +601");
  now = barracks();
  EXPECT_EQ(now.soliders_size(), 10);
  EXPECT_EQ(now.produceone().cardid(), 0);
}

TEST_F(TroopsTest, ATroopHasAGeneralAndSoldiersOfItsOwn) {
  line->ask<ProduceResultMessage>(soldiers("10000032_0", 4));
  // Four soldiers at 120 seconds each are ready after 480.
  server->command("clock +481");
  const auto free = barracks().soliders();
  const std::string one = free[0].carduid(), two = free[1].carduid(), three = free[2].carduid(),
                    four = free[3].carduid();
  const std::string general = uidOf(10000010), other = uidOf(10000016);
  EXPECT_FALSE(refused(troop({{one, 1}, {two, 2}, {three, 3}})).empty()) << "nobody leads it";
  EXPECT_FALSE(refused(troop({{general, 5}, {one, 1}, {one, 2}})).empty()) << "in two places";
  // One soldier beside the general isn't enough, while two are, as the next request shows.
  EXPECT_FALSE(refused(troop({{general, 5}, {one, 1}})).empty()) << "too few";
  line->ask<MakeFormationResultMessage>(troop({{general, 5}, {one, 1}, {two, 2}}));
  const auto made = barracks().zhenrongs(0).fid();
  // The id is made of the general's uid and his card id. Whoever holds on to it loses the troop
  // once another general takes over.
  EXPECT_EQ(made, general + "_10000010");
  EXPECT_FALSE(refused(troop({{general, 5}, {three, 1}, {four, 2}})).empty()) << "he leads one already";
  EXPECT_FALSE(refused(troop({{other, 5}, {one, 1}, {three, 2}})).empty()) << "a soldier of another troop";

  // The id in the request names the troop as it was. Its first soldier goes free, the second
  // stays, the third joins, and the new general gives it a new id.
  line->ask<MakeFormationResultMessage>(troop({{other, 5}, {two, 1}, {three, 2}}, made));
  const auto now = barracks();
  ASSERT_EQ(now.zhenrongs_size(), 1);
  const auto changed = now.zhenrongs(0).fid();
  EXPECT_EQ(changed, other + "_10000016");
  EXPECT_EQ(now.soliders(0).fid(), "");
  EXPECT_EQ(now.soliders(1).fid(), changed);

  FormationToHallRequestMessage away;
  // In the guild's hall the troop is out of his hands: he can't change it until he has called it
  // back, which state 4 confirms.
  away.add_formations(changed);
  line->ask<FormationToHallResultMessage>(away);
  EXPECT_FALSE(refused(troop({{other, 5}, {two, 1}, {one, 2}}, changed)).empty()) << "it isn't at home";
  BackFormationRequestMessage back;
  back.set_fid(changed);
  line->ask<BackFormationResultMessage>(back);
  EXPECT_EQ(barracks().zhenrongs(0).state(), 4);
  const auto hall = line->ask<HallQueryResultMessage>(HallQueryRequestMessage());
  EXPECT_THAT(hall.zhenrongs(), Each(Property(&netmessage::guozhan_pb::HallZhenrongItem::fid, Ne(changed))));
}

TEST_F(TroopsTest, WhatTheGeneralWearsCounts) {
  line->ask<ProduceResultMessage>(soldiers("10000032_0", 2));
  server->command("clock +241");
  const auto home = barracks();
  const std::string general = uidOf(10000010);
  line->ask<MakeFormationResultMessage>(
      troop({{general, 5}, {home.soliders(0).carduid(), 1}, {home.soliders(1).carduid(), 2}}));
  // The same request is sent before and after the sword is put on, so the only change between the
  // two strengths is what the general wears.
  CheckZhenrongQueryRequestMessage look;
  look.set_fid(barracks().zhenrongs(0).fid());
  const auto bare = line->ask<CheckZhenrongQueryResultMessage>(look).zhanli();

  server->command("grant 10110091");
  EquipPutOnRequestMessage sword;
  sword.set_carduid(general);
  sword.set_topos(1);
  // He had no need of equipment until now, so the granted sword is taken as the first in the bag.
  sword.set_equipuid(line->ask<EquipBagQueryResultMessage>(EquipBagQueryRequestMessage()).equips(0).equipuid());
  line->ask<EquipPutOnResultMessage>(sword);
  EXPECT_GE(line->ask<CheckZhenrongQueryResultMessage>(look).zhanli(), bare + 150);
}

TEST_F(TroopsTest, ATechnologyIsLearntAndBringsBetterSoldiers) {
  TechLevelUpRequestMessage learn;
  learn.set_techid(1);
  line->ask<TechLevelUpResultMessage>(learn);
  EXPECT_EQ(refused(learn), "该科技正在升级!");
  EXPECT_EQ(techs().techone().id(), 1);
  // The study ends while the server is about to stop, so the new one has to find it finished in
  // what was stored.
  server->command("clock +901");
  restart();
  line = play();
  const auto now = techs();
  EXPECT_EQ(now.techone().id(), 0);
  ASSERT_EQ(now.techs_size(), 1);
  EXPECT_EQ(now.techs(0).level(), 1);
  // Learning replaces the grade: 0 could be drilled before and is refused now, while 1, refused
  // without the technology, is accepted.
  EXPECT_FALSE(refused(soldiers("10000032_0", 1)).empty()) << "only the best are drilled";
  line->ask<ProduceResultMessage>(soldiers("10000032_1", 1));
}

TEST_F(TroopsTest, AFallenGeneralIsBroughtBackForDiamonds) {
  // The first command gives the general a troop and the second has him fall with it, so his
  // soldiers must be gone as well.
  server->command("troop 10000010");
  server->command("fallen 10000010");
  const auto now = barracks();
  ASSERT_EQ(now.deadcards_size(), 1);
  EXPECT_GT(now.deadcards(0).resttime(), 0);
  EXPECT_EQ(now.soliders_size(), 0);
  CardReviveRequestMessage revive;
  revive.set_carduid(now.deadcards(0).carduid());
  line->ask<CardReviveResultMessage>(revive);
  EXPECT_EQ(barracks().deadcards_size(), 0);
  EXPECT_EQ(barracks().revivecount(), 1);
  // The same uid again: reviving is refused for a general who isn't among the fallen, so diamonds
  // aren't spent twice.
  EXPECT_FALSE(refused(revive).empty()) << "he is well";
}

}  // namespace
