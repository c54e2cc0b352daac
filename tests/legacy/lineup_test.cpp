// The older line-up screens, what feeding a hero would bring, and the first chapter's tall map.
#include "../features/fixture.h"
#include "ChangeShapePanel.h"
#include "PPLineupPanel.h"
#include "arena.pb.h"
#include "cardpro.pb.h"
#include "equip.pb.h"
#include "fight.pb.h"
#include "curtain.h"
#include "fb.pb.h"
#include "feeding.h"
#include "gear/SelectequipPanel.h"
#include "gear/EquipInfoPanel.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "zhenrong.pb.h"

using namespace legacy;

namespace {

// Eight heroes, the weakest first; the first three stand in the stages' line-up.
class OldLineups : public RoomTest {
 protected:
  OldLineups() {
    CardBag bag;
    bag.loaded = true;
    // The number i serves as uid, as the end of the card id and as the attack, so a line-up can be
    // read off as digits. Place 0 means the hero stands in no line-up.
    for (int i = 1; i <= 8; ++i) {
      auto card = std::make_shared<OneCardItem>();
      card->set_carduid(std::to_string(i));
      card->set_cardid(10000000 + i);
      card->set_cardlevel(10);
      card->set_colorid(2);
      card->mutable_fightdatainfo()->set_gongjili(i);
      setPlaceIn(*card, kCardPos_FB_GJ, i <= 3 ? i : 0);
      bag.push_back(card);
    }
    dataCenter().setCardBagData(bag);
    connect();
  }
  // One character per place, with a dot for an empty one, so gaps and order can be compared as
  // text.
  std::string board() {
    std::string all;
    for (auto& card : lineupOf(kCardPos_FB_GJ).places) all += card ? card->carduid() : ".";
    return all;
  }
  // Numbers begin at 1 and the bag at 0. Hero 0 would reach past the bag, so callers must stay
  // within 1 to 8.
  Hero hero(int number) { return dataCenter().cardBagData()[size_t(number - 1)]; }
  // Measured anew at each call, since nodes move as heroes change places. The node has to be on
  // screen, or there is no box to read.
  Point middle(const std::string& name) {
    const Rect box = shown(name)->screenBox();
    return {box.x + box.width / 2, box.y + box.height / 2};
  }
  // Plays a whole touch from node to node. The short step afterwards lets the panel act on it
  // before the board is read.
  void drag(const std::string& from, const std::string& to) {
    director.touches.began(middle(from));
    director.touches.moved(middle(to));
    director.touches.ended(middle(to));
    director.step(0.05);
  }
  void closeBox() {
    tap("确定");
    pass(0.5);
  }
  // Hero 1 is wounded at 50 of 100 and hero 8 is dead at 0 of 100. Hero 1 stands in the line-up
  // and hero 8 doesn't, so both kinds are at hand.
  PPLineupPanel::Siege siege(int potions) {
    PPLineupPanel::Siege siege{.curGate = 4, .jiaxueCount = potions};
    for (auto [uid, hp] : {std::pair("1", 50), std::pair("8", 0)}) {
      auto& record = siege.selfCardRecord.emplace_back();
      record.set_carduid(uid);
      record.set_hp(hp);
      record.set_hplimit(100);
    }
    return siege;
  }
};

TEST_F(OldLineups, HeroesComeAndGoOneByOne) {
  toggleInLineup(kCardPos_FB_GJ, hero(5));
  EXPECT_EQ(board(), "1235..");
  // Taking out a hero leaves his place empty, and the others don't close up. Newcomers take the
  // first gap: 2 returns to the second place, then 4 and 6 fill the fifth and sixth.
  toggleInLineup(kCardPos_FB_GJ, hero(2));
  EXPECT_EQ(board(), "1.35..");
  for (int i : {2, 4, 6}) toggleInLineup(kCardPos_FB_GJ, hero(i));
  EXPECT_EQ(board(), "123546");
  // All six places are taken, so the seventh hero is refused and the board stays as it was.
  toggleInLineup(kCardPos_FB_GJ, hero(7));
  EXPECT_TRUE(shown("亲，你不能这样！！！！阵容已满"));
  closeBox();
  // Heroes leave in turn until one remains. The call for 6 is refused, because a line-up may not
  // be emptied.
  for (int i : {1, 2, 3, 4, 5, 6}) toggleInLineup(kCardPos_FB_GJ, hero(i));
  EXPECT_EQ(board(), ".....6");
  EXPECT_TRUE(shown("下阵了你就没牌了，2货！"));
}

TEST_F(OldLineups, GearGoesToAFreePlace) {
  constexpr int kSword = 10110041;
  auto worn = barePiece(kSword, 1);
  worn->set_onwhichcard("1");
  worn->set_pos(1);
  dataCenter().beibaoData().loaded = true;
  dataCenter().beibaoData().push_back(worn);
  // Hero 1 already wears a sword in that place and gets the message; hero 2 is free and gets the
  // list of gear. Hero 1 must come first, or the list opened for hero 2 would still be up when its
  // absence is checked.
  for (int wearer : {1, 2}) {
    chooseGear(hero(wearer), 1);
    EXPECT_EQ(shown("装备满啦") != nullptr, wearer == 1);
    EXPECT_EQ(gameUI().get<SelectequipPanel>() != nullptr, wearer == 2);
    if (wearer == 1) closeBox();
  }
}

TEST_F(OldLineups, AnyHeroesMayFightForARecord) {
  // Both sides are given by card id and not by the uid of an owned card.
  fightRecordRequest({10000001, 10000002}, {10000003});
  const auto fight = sent<FightRecordRequest>();
  ASSERT_TRUE(fight);
  EXPECT_EQ(fight->selfcardids_size(), 2);
  EXPECT_EQ(fight->othercardids(0), 10000003);
}

TEST_F(OldLineups, TheBoardsHeroesChangePlacesByDragging) {
  gameUI().openOrGet<ChangeShapePanel>().setInfo({.fbID = 10700003}, kCardPos_FB_GJ);
  // The nodes need a step to be laid out before their places on screen can be measured.
  director.step(0.05);
  // Onto an empty place the hero simply moves, leaving his own empty. The second drag ends on a
  // taken place, so 1 and 2 change places: .231.. becomes .132..
  drag("item1Nod", "item4Nod");
  EXPECT_EQ(board(), ".231..");
  drag("item4Nod", "item2Nod");
  EXPECT_EQ(board(), ".132..");
  tap("挑战");
  const auto fight = sent<FBStartFightRequestMessage>();
  ASSERT_TRUE(fight);
  EXPECT_EQ(fight->fbid(), 10700003);
  EXPECT_EQ(battleHandler().mode(), kBattle_Stage);
}

TEST_F(OldLineups, TheArenasDefenceHasNoFight) {
  // The same panel serves both arena line-ups. For defence it shows no button to fight, and for
  // attack the player's uid goes into the request.
  gameUI().openOrGet<ChangeShapePanel>().setInfo({.playerUID = "77"}, kCardPos_Pvp_FS);
  EXPECT_FALSE(shown("挑战"));
  gameUI().openOrGet<ChangeShapePanel>().setInfo({.playerUID = "77"}, kCardPos_Pvp_GJ);
  // The fixture fills only the stages' line-up, so the arena's first place is empty and a tap
  // there offers heroes.
  tap("peo1Nod");  // nobody: the heroes to choose from
  EXPECT_TRUE(gameUI().get(kCCB_GenghuanPanel));
  gameUI().removeNow(kCCB_GenghuanPanel);
  tap("挑战");
  EXPECT_EQ(sent<ArenaStartFightRequestMessage>()->playeruid(), "77");
}

TEST_F(OldLineups, TheSiegeHealsWithPotions) {
  gameUI().openOrGet<PPLineupPanel>().setInfo(kCardPos_FB_GJ, siege(1));
  director.step(0.05);
  EXPECT_TRUE(shown("已阵亡"));
  // The labels to tap for healing appear after switching to recovery. One potion is enough for the
  // wounded hero 1, and the request names him by uid.
  tap("恢复");
  director.step(0.05);
  tap("点击回血");
  const auto heal = sent<ProtectUseRequestMessage>();
  ASSERT_TRUE(heal);
  EXPECT_EQ(heal->type(), 1);
  EXPECT_EQ(heal->carduid(), "1");
}

TEST_F(OldLineups, TheDeadStayDeadWithoutPotions) {
  gameUI().openOrGet<PPLineupPanel>().setInfo(kCardPos_FB_GJ, siege(1));
  director.step(0.05);
  // Tapping the dead hero 8 doesn't bring him into the line-up, although three places are free.
  tap("已阵亡");
  EXPECT_EQ(board(), "123...");
  tap("恢复");
  director.step(0.05);
  // The one potion that covers healing in the test before doesn't cover a revival, so the player
  // is told he lacks the item.
  tap("点击复活");
  EXPECT_TRUE(shown("道具不足"));
}

TEST_F(OldLineups, TheSiegeBeginsOnceTheLineupIsKept) {
  gameUI().openOrGet<PPLineupPanel>().setInfo(kCardPos_FB_GJ, siege(0));
  director.step(0.05);
  // The start takes two steps: the line-up of three goes to the server first, and the fight is
  // asked for after its answer. Sent together, the fight could begin with an old line-up.
  tap("开战");
  const auto lineup = sent<ZhenrongAdjustRequestMessage>();
  ASSERT_TRUE(lineup);
  EXPECT_EQ(lineup->carduid_size(), 3);
  answer(ZhenrongAdjustResultMessage());
  EXPECT_EQ(sent<ProtectStartFightRequestMessage>()->gate(), 4);
  EXPECT_EQ(battleHandler().mode(), kBattle_PP);
}

// Adds small tables with round numbers to the eight heroes, so that the gains and costs of feeding
// can be worked out by hand.
struct Raising : OldLineups {
  Raising() {
    Bag<OneCardSuipianItem> none;
    // Marks the bag as received though it holds nothing, so the heroes have no pieces at all.
    none.loaded = true;
    dataCenter().setCardDebrisData(none);
    // The exp values are totals from the first level on: level 3 starts at 30 and level 4 at 60.
    // Level 10 heads the rows, so their order here is no guide to the levels.
    table("cardShengjiConfig",
          R"({"10":{"level":10,"exp":100},"1":{"level":1,"exp":0},"2":{"level":2,"exp":10},"3":{"level":3,"exp":30},
    "4":{"level":4,"exp":60}})");
    // The key joins the colour, 2 for the fixture's heroes, and the type. With factor 0 their
    // level adds nothing and each is worth 20.
    table("cardShengjiExpConfig", R"({"2_1":{"basicExp":20,"factor":0}})");
    table("cardShengjiCoinConfig", R"({"factor":3})");
    std::string cards;
    for (int i = 1; i <= 8; ++i)
      cards += fmt::format("{}\"{}\":{{\"cardType\":1,\"ratio\":0,\"typeID\":1}}", i > 1 ? "," : "", 10000000 + i);
    table("cardInfo", "{" + cards + "}");
    table("cardInitRatio", R"({"1":{"hp":2,"attack":1}})");
    table("cardStageUpConfig", R"({"0":{"needCardSuipianNum":10,"coin":500,"levelLimit":10}})");
  }
};

TEST_F(Raising, WhatAHeroIsWorthAsAMeal) {
  // Takes the place of the fixture's table. Each level above the first adds the factor: level 3 is
  // worth 100 + 2 × 12.5 = 125. Colour 5 has no row and id 0 no card, so both are worth 0.
  table("cardShengjiExpConfig", R"({"4_1": {"basicExp": 100, "factor": 12.5}})");
  const struct {
    int id, level, color;
    double worth;
  } cases[] = {{10000001, 1, 4, 100}, {10000001, 3, 4, 125}, {10000001, 3, 5, 0}, {0, 3, 4, 0}};
  for (auto& c : cases) {
    OneCardItem card;
    card.set_cardid(c.id);
    card.set_cardlevel(c.level);
    card.set_colorid(c.color);
    EXPECT_EQ(getCardEatExp(card), c.worth) << c.id << " " << c.level << " " << c.color;
  }
}

TEST_F(OldLineups, TheWeakestAttackComesFirst) {
  Records<OneCardItem> cards;
  // Two heroes share an attack of 50. The tie goes to "10" before "9", as text would sort and
  // numbers wouldn't, so the order doesn't hang on how they came in.
  for (auto [uid, attack] : {std::pair("9", 50), {"10", 50}, {"3", 40}}) {
    cards.push_back(std::make_shared<OneCardItem>());
    cards.back()->set_carduid(uid);
    cards.back()->mutable_fightdatainfo()->set_gongjili(attack);
  }
  rangeDataByZhanLi(cards);
  std::string order;
  for (auto& card : cards) order += card->carduid() + " ";
  EXPECT_EQ(order, "3 10 9 ");
}

TEST_F(Raising, WhatHeEatsIsCounted) {
  OneCardItem hero;
  hero.set_cardlevel(2);
  hero.set_exp(5);
  const struct { int meals, level; } cases[] = {{0, 2}, {1, 3}, {2, 3}, {3, 4}};  // 15, 35, 55 and 75 in all
  for (auto& c : cases) {
    Records<OneCardItem> food;
    // The local hero hides the fixture's method of the same name, hence this->. Every meal brings
    // 20 exp at 3 coins a point, which makes the 60 coins checked below.
    for (int i = 0; i < c.meals; ++i) food.push_back(this->hero(4 + i));
    const Feeding after = feedingOf(hero, food);
    EXPECT_EQ(after.level, c.level) << c.meals;
    EXPECT_EQ(after.coins, c.meals * 60);
  }
  // Of eight heroes, 1 to 3 are in the line-up and 4 is the one being fed, which leaves 5 to 8.
  EXPECT_EQ(fillAtOnce(dataCenter().cardBagData(), this->hero(4)).size(), 4u);  // not those of the line-up, nor himself
}

TEST_F(Raising, NobodyIsEatenAnyMore) {
  gameUI().openOrGet<ShengjiItem>().setData(hero(4), ShengjiItem::From::lineup);
  tap("一键放入");
  // Four heroes at 20 each. The chooser opened next starts with the same four already counted.
  EXPECT_EQ(text("gainTTF"), "80");
  tap("food1MBn");
  director.step(0.05);
  EXPECT_EQ(text("countTTF"), "4");
  tap("确定");
  pass(0.2);
  // The choice is emptied and nothing goes to the server, so the heroes put in stay in the bag.
  tap("升级");
  EXPECT_EQ(text("gainTTF"), "0");
  EXPECT_TRUE(isSilent());
}

TEST_F(Raising, TheOldStageUpAsksForCoinsAndALevel) {
  gameUI().openOrGet<JinJiePanel>().setData(hero(4));
  // The hero is at the required level of 10 but there are no coins. With 500 the same tap sends
  // the request, even though the bag of pieces is empty and the table names ten.
  tap("jhMBn");
  EXPECT_TRUE(shown("不能升阶！"));
  closeBox();
  role.set_coin(500);
  dataCenter().setRoleBaseInfo(role);
  tap("jhMBn");
  EXPECT_EQ(sent<CardStageUpRequestMessage>()->carduid(), "4");
}

TEST_F(OldLineups, TheTallMapGivesOnlyFullChests) {
  // A lambda so that the map can be opened twice. The panel asks for its data when added and has
  // to be answered before it is used.
  const auto open = [this] {
    gameUI().add(kCCB_FubenPanel);
    ASSERT_TRUE(sent<FBInfoRequestMessage>());
    answer(FBInfoResultMessage());
  };
  open();
  tap("item2MBn");
  EXPECT_TRUE(shown("不能领取"));
  closeBox();
  auto map = std::make_shared<FBMapInfo>();
  map->set_mapid(10900001);
  // One state for each chest in order. The second is 1 and can be drawn, and the request counts
  // from 1, hence stage 2.
  for (int state : {0, 1, 0}) map->add_complete(state);
  dataCenter().fbMapInfo()[10900001] = map;
  // Closed and opened again, so that the panel is built from the new map data.
  gameUI().removeNow(kCCB_FubenPanel);
  open();
  tap("item2MBn");
  EXPECT_EQ(sent<FBDrawCompleteAwardRequestMessage>()->stage(), 2);
}

TEST_F(OldLineups, CloudsCloseAndOpen) {
  auto& clouds = gameUI().openOrGet<LoadingYunPanel>();
  pass(0.4);
  EXPECT_FALSE(blocked());
  bool met = false;
  // The callback must not run at once. It comes within 0.3 seconds, and opening the clouds
  // afterwards also removes their panel.
  gameUI().openOrGet<LineupPanel>().show({.fight = [&] { met = true; }});
  EXPECT_FALSE(met);
  pass(0.3);
  EXPECT_TRUE(met);
  clouds.playOpenAni();
  pass(0.8);
  EXPECT_FALSE(gameUI().get(kCCB_LoadingYunPanel));
}

}  // namespace
