// The heroes' bag, their pages, and where they can be found.
#include "fixture.h"

#include "cardpro.pb.h"
#include "draws/arrival.h"
#include "draws/keys.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "gear/gear_slots.h"
#include "gear/PeopleInfoPanel.h"
#include "gear/SuipianDialogPanel.h"
#include "heroes/keys.h"
#include "lineup/LineupPanel.h"
#include "heroes/raise.h"
#include "zhenrong.pb.h"

namespace {

struct HeroesTest : RoomTest {
  CardBag heroes;
  Bag<OneCardSuipianItem> heaps;
  HeroesTest() {
    connect();
    heroes.loaded = heaps.loaded = true;
  }
  ~HeroesTest() override { gameUI().clear(true); }  // as the game does: a closing page tells the tutorial
  OneCardItem& hero(int id, int level, int color = 4) {
    auto& card = *heroes.emplace_back(std::make_shared<OneCardItem>());
    card.set_carduid(fmt::format("c:{}", id));
    card.set_cardid(id);
    card.set_cardname(fmt::format("英雄{}", id % 100));
    card.set_cardlevel(level);
    card.set_colorid(color);
    card.set_raceid(1);
    return card;
  }
  void heap(int id, int count) {
    auto& one = *heaps.emplace_back(std::make_shared<OneCardSuipianItem>());
    one.set_cardsuipianid(id);
    one.set_number(count);
  }
  void fill() {
    dataCenter().setCardBagData(heroes);
    dataCenter().setCardDebrisData(heaps);
  }
};

TEST_F(HeroesTest, TheBagBeginsWithWhomThePlayerCanCompose) {
  table(
      "cardInfo",
      R"({"10000001":{"id":10000001,"cardName":"甲","colorID":2,"star":1,"raceID":1,"typeID":1,"resourceID":"x","suipianID":10500001},
                        "10000002":{"id":10000002,"cardName":"乙","colorID":2,"star":1,"raceID":1,"typeID":1,"resourceID":"x","suipianID":10500002},
                        "10000003":{"id":10000003,"cardName":"丙","colorID":2,"star":1,"raceID":1,"typeID":1,"resourceID":"x","suipianID":10500003},
                        "10000004":{"id":10000004,"cardName":"丁","colorID":2,"star":1,"raceID":1,"typeID":1,"resourceID":"x","suipianID":10500004}})");
  table("cardSuipian",
        R"({"10500001":{"id":10500001,"name":"a","show":1},"10500002":{"id":10500002,"name":"乙碎片","show":1},
                           "10500003":{"id":10500003,"name":"丙碎片","show":1},
    "10500004":{"id":10500004,"name":"d","show":0}})");
  table("cardSuipianFenjie", R"({"2":{"composeNum":20}})");
  hero(10000001, 5);
  heap(10500002, 19);
  heap(10500003, 20);
  heap(10500004, 99);
  fill();
  gameUI().add(kCCB_KapaiBeibaoItem);
  const auto all = text("listNod");
  EXPECT_LT(all.find("丙碎片"), all.find("英雄1"));
  EXPECT_LT(all.find("英雄1"), all.find("未召唤"));
  EXPECT_LT(all.find("未召唤"), all.find("乙碎片"));
  EXPECT_EQ(all.find("丁"), all.npos);  // not listed

  tap("可合成");
  tap("确定");
  pass(0.2);
  EXPECT_EQ(sent<CardSuipianBuildRequestMessage>()->cardsuipianid(), 10500003);
  CardBagFlushMessage push;  // his record may come first
  push.mutable_cards()->set_carduid("new");
  push.mutable_cards()->set_cardid(10000003);
  hear(push);
  EXPECT_FALSE(gameUI().get(kCCB_DrawCardAwardPeoPanel));  // not before the server has said yes
  answer(CardSuipianBuildResultMessage());
  EXPECT_TRUE(gameUI().get(kCCB_DrawCardAwardPeoPanel));
}

TEST_F(HeroesTest, ThePageFollowsHisRecordAndHisNeighbours) {
  hero(10000005, 9).set_stage(1);
  hero(10000002, 8);
  hero(10000001, 7);
  fill();
  gameUI().add<PeopleInfoPanel>().show({.card = heroes[1], .strongestFirst = true});
  EXPECT_EQ(text("nameBTF") + text("djTTF"), "英雄28");
  CardBagFlushMessage push;
  push.set_mod(2);
  *push.mutable_cards() = *heroes[1];
  push.mutable_cards()->set_cardlevel(6);  // now he is the last
  hear(push);
  EXPECT_EQ(text("nameBTF") + text("djTTF"), "英雄26");
  const auto swipe = [this](float by) {
    director.touches.began({320, 600});
    for (int i = 1; i <= 8; ++i) director.touches.moved({320 + by * float(i) / 8, 600});
    director.touches.ended({320 + by, 600});
    pass(0.5);
  };
  swipe(-200);
  EXPECT_EQ(text("nameBTF"), "英雄2");
  swipe(200);
  EXPECT_EQ(text("nameBTF"), "英雄1");
  EXPECT_EQ(gameUI().get<PeopleInfoPanel>()->cardUID(), "c:10000001");

  gameUI().get<PeopleInfoPanel>()->show({.card = dataCenter().cardBagData().front()});
  swipe(-200);
  EXPECT_EQ(text("nameBTF"), "英雄2") << "as they stand in the bag";
}

TEST_F(HeroesTest, WhatAViewHides) {
  hero(10000005, 9);
  fill();
  for (auto [view, seen] :
       std::vector<std::pair<HeroView, std::string>>{{HeroView::own, "jhMBn tfMBn getSpMBn zdlBTF "},
                                                     {HeroView::justGot, "getSpMBn zdlBTF "},
                                                     {HeroView::notOwned, "tfMBn "},
                                                     {HeroView::others, "zdlBTF "},
                                                     {HeroView::catalogue, "jhMBn tfMBn getSpMBn zdlBTF "}}) {
    gameUI().openOrGet<PeopleInfoPanel>().show({.card = heroes[0], .view = view});
    std::string found;
    for (auto* name : {"jhMBn", "tfMBn", "getSpMBn", "zdlBTF"})
      if (shown(name)) found += std::string(name) + " ";
    EXPECT_EQ(found, seen) << int(view);
  }
}

TEST_F(HeroesTest, AnotherPlayersHeroComesWithHisGear) {
  CheckPlayerCardWithEquipResultMessage his;
  *his.mutable_card() = hero(10000005, 40);
  auto& boots = *his.add_equips();
  boots.set_equipid(10110014);
  boots.set_equippos(4);
  boots.set_equiplevel(12);
  boots.set_stoneid(10190003);
  hear(his);
  EXPECT_EQ(text("itemName4TTF"), config().equipConfig()[10110014].text("equipName"));
  EXPECT_EQ(text("itemName1TTF"), "");
  tap("item4Nod");
  EXPECT_TRUE(shown("stoneSpr"));  // the gem that he has set in them
}

TEST_F(HeroesTest, PlacesTakeWhatTheHeroCanWear) {
  table("cardInfo", R"({"1":{"equipNum":0},"2":{"equipNum":1},"3":{"equipNum":3}})");
  const auto types = [](int id) {
    std::string all;
    for (int slot = 0; slot <= 11; ++slot) all += fmt::format("{} ", slotType(id, slot));
    return all;
  };
  EXPECT_EQ(types(1), "0 2 3 3 4 5 6 7 8 9 10 0 ");
  EXPECT_EQ(types(2), "0 1 2 3 4 5 6 7 8 9 10 0 ");
  EXPECT_EQ(types(3), "0 1 1 1 4 5 6 7 8 9 10 0 ");
}

TEST_F(HeroesTest, AStageLeadsThereWhileItCanBeFought) {
  table("itemDrop",
        R"({"10500013":{"dropInfo":[{"dropType":1,"dropDetail":"7"}]},
    "10500014":{"dropInfo":[{"dropType":1,"dropDetail":"9"}]}})");
  table("fbInfo", R"({"7":{"fbID":7,"fbName":"码头","fbType":0,"showMonsterID":10001001,"mapID":3,"nextFBID":8},
                      "9":{"fbID":9,"fbName":"灯塔","fbType":2,"showMonsterID":10001001,"mapID":3,"nextFBID":10}})");
  const auto count = [this](int item, const std::map<int, int>& done) {  // by stage: those that are open
    auto map = std::make_shared<FBMapInfo>();
    for (auto [id, times] : done) {
      auto& stage = *map->add_fbitem();
      stage.set_fbid(id);
      stage.set_done(times);
    }
    dataCenter().setFbMapInfo({{3, map}});
    gameUI().openOrGet<SuipianDialogPanel>().show(item);
    return shown("goMBn") ? text("countBTF") : "closed";
  };
  EXPECT_EQ(count(10500013, {}), "closed");
  EXPECT_EQ(count(10500013, {{7, 0}}), "(0/1)");
  EXPECT_EQ(count(10500013, {{7, 1}, {8, 0}}), "closed");  // won, and the way goes on
  EXPECT_EQ(count(10500014, {{9, 3}, {10, 0}}), "(3/5)");
}

TEST_F(HeroesTest, AHeroWhomNoTableKnowsDoesNoHarm) {
  auto& card = hero(10099999, 5);
  card.set_stage(5);
  card.set_talenta(1);
  card.set_talentb(2);
  card.set_talentc(3);
  card.set_raceid(99);
  for (int place : {7, -3, 1}) card.add_cardpos(place);
  hero(0, -5, 99);
  heap(10599999, 5);
  heap(0, -1);
  fill();
  gameUI().add(kCCB_KapaiBeibaoItem);
  tap("spMBn");
  gameUI().add(kCCB_HeroShowPanel);
  for (auto& each : heroes) {
    gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_FB_GJ});
    gameUI().openOrGet<PeopleInfoPanel>().show({.card = each});
    openLevelUp(each);
    openRise(each);
    openTalents(each);
    gameUI().openOrGet<SuipianDialogPanel>().show(each->cardid());
    showArrival({.id = each->cardid()});
    pass(0.3);
    gameUI().removeAllUIAndOpen();
  }
}
}  // namespace
