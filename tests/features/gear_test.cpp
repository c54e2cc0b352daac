#include "gear/ChibangEffectPanel.h"
#include "gear/EquipInfoPanel.h"
#include "gear/gains.h"
#include "gear/gear_slots.h"
#include "gear/grow_dialogs.h"
#include "gear/growth.h"
#include "gear/SelectequipPanel.h"

#include <gmock/gmock.h>

#include "equip.pb.h"
#include "fixture.h"
#include "item.pb.h"
#include "zhenrong.pb.h"

namespace {

using testing::ElementsAre;
constexpr int kSword = 10110041, kArmour = 10110042, kRing = 10110043, kPurpleSword = 10110061, kCrystal = 10130003,
              kPet = 10180003, kPurplePet = 10180004, kWings = 10150001, kDress = 10170001, kGem = 10160003,
              kJadeSword = 10120001;

struct GearTest : RoomTest {
  std::shared_ptr<OneCardItem> hero = std::make_shared<OneCardItem>();

  GearTest() {
    connect();
    hero->set_carduid("c:10000010");
    hero->set_cardid(10000010);
    hero->set_cardname("罗兰");
    dataCenter().cardBagData().push_back(hero);
    dataCenter().beibaoData().loaded = true;
  }
  ~GearTest() override { gameUI().clear(true); }
  std::shared_ptr<EquipItem> piece(int id, int level = 1, const std::string& worn = "", const std::string& bound = "") {
    auto piece = barePiece(id, level);
    piece->set_equipuid(fmt::format("e{}", dataCenter().beibaoData().size()));
    piece->set_onwhichcard(worn);
    piece->set_bindcarduid(bound);
    dataCenter().beibaoData().push_back(piece);
    return piece;
  }
  void pass(double seconds) {
    for (double t = 0; t < seconds; t += 0.05) director.step(0.05);
  }
  std::string buttons() {
    std::string all;
    for (const char* text : {"卸下", "更换", "解绑", "强化", "确定", "进阶", "重铸"}) all += shown(text) ? text : "";
    return all;
  }
};

TEST_F(GearTest, OffersWhatCanBeDoneWithAPiece) {
  const std::string me = hero->carduid();
  struct Case {
    int id;
    const char *free, *worn, *bound, *both;
  };
  for (const Case& c :
       {Case{kSword, "强化", "卸下更换强化", "解绑强化", "卸下更换强化"},
        Case{kRing, "", "卸下更换", "解绑", "卸下更换"}, Case{kWings, "强化进阶", "强化进阶", "强化进阶", "强化进阶"},
        Case{kCrystal, "重铸", "卸下更换重铸", "解绑重铸", "卸下更换重铸"},
        Case{kDress, "强化", "卸下强化", "强化", "卸下强化"},
        Case{kPet, "强化进阶", "卸下强化进阶", "强化进阶", "卸下强化进阶"},
        Case{kPurplePet, "强化进阶", "卸下强化进阶", "解绑强化进阶", "卸下强化进阶"},
        Case{kGem, "确定", "确定", "确定", "确定"}}) {
    const auto look = [&](const std::string& worn, const std::string& bound, bool readOnly = false) {
      gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece(c.id, 1, worn, bound), .readOnly = readOnly});
      return buttons();
    };
    EXPECT_EQ(look("", ""), c.free) << c.id;
    EXPECT_EQ(look(me, ""), c.worn) << c.id;
    EXPECT_EQ(look("", me), c.bound) << c.id;
    EXPECT_EQ(look(me, me), c.both) << c.id;
    EXPECT_EQ(look(me, me, true), "确定") << c.id;
  }
}

TEST_F(GearTest, WhoShowsAPieceFollowsTheBag) {
  const auto sword = piece(kSword), wings = piece(kWings, 5);
  gameUI().openOrGet<EquipInfoPanel>().show({.piece = sword});
  EquipBagFlushMessage push;
  push.set_mod(int(BagChange::update));
  *push.mutable_equip() = *sword;
  push.mutable_equip()->set_level(2);
  hear(push);
  EXPECT_EQ(text("levelTTF"), "2/9");
  EquipBagQueryResultMessage all;
  for (int level : {3, 4}) {
    all.clear_equips();
    for (auto& one : {sword, wings}) *all.add_equips() = *one;
    all.mutable_equips(0)->set_level(level);
    hear(all);
    EXPECT_EQ(text("levelTTF"), fmt::format("{}/9", level));
  }
  gameUI().removeNow(EquipInfoPanel::key);

  ASSERT_TRUE(advance(wings));
  const auto grown = mainGain(rowOf(*wings), 6, wings->color()).text();
  EXPECT_FALSE(shown(grown));
  *push.mutable_equip() = *wings;
  push.mutable_equip()->set_level(6);
  hear(push);
  EXPECT_TRUE(shown(grown));
}

// Servers name what was made by its own UID, by the hero's, or not at all, and tell of the bag before or after that.
TEST_F(GearTest, WhatWasMadeIsShownAndNeverWhatAHeroWears) {
  const std::string me = hero->carduid();
  struct Case {
    int id;
    std::string named, wearer;
  };
  for (const Case& c : {Case{kGem, "new", ""}, Case{kGem, "", ""}, Case{kCrystal, "new", ""}, Case{kCrystal, "", ""},
                        Case{kWings, "new", me}, Case{kWings, me, me}, Case{kWings, me, ""}, Case{kWings, "", me}})
    for (const bool late : {false, true}) {
      dataCenter().beibaoData().clear();
      if (c.id != kWings) piece(c.id, 1, me);
      EquipBagFlushMessage push;
      push.set_mod(int(BagChange::add));
      *push.mutable_equip() = *barePiece(c.id);
      push.mutable_equip()->set_equipuid("new");
      push.mutable_equip()->set_onwhichcard(c.wearer);
      if (!late) hear(push);
      gameUI().openOrGet<ChibangEffectPanel>().show(c.id, c.named);
      pass(0.6);
      EXPECT_EQ(bool(gameUI().get<EquipInfoPanel>()), !late) << c.id << " named " << c.named;
      if (late) hear(push);
      const auto* details = gameUI().get<EquipInfoPanel>();
      ASSERT_TRUE(details) << c.id << " named " << c.named;
      EXPECT_EQ(details->piece()->equipuid(), "new") << c.id << " named " << c.named;
      for (auto key : {EquipInfoPanel::key, ChibangEffectPanel::key}) gameUI().removeNow(key);
    }
}

TEST_F(GearTest, ANumberAndAPercentageOfTheSameGrowOnTheirOwn) {
  table("equipConfig", R"({"1": {"mainPropID": 13, "promoteValue": 6, "hpLimit": 300, "hpLimit_prop": 3},
                           "2": {"mainPropID": 13, "promoteValue": 6, "hpLimit": 400, "hpLimit_prop": 5}})");
  table("equipChibangColorUpConfig", R"({"1_1_2": {"addField": "hpLimit_prop", "addValue": 2}})");
  const auto told = [](const std::vector<GrowthLine>& lines) {
    std::vector<std::string> all;
    for (auto& line : lines) all.push_back(line.before + " " + line.after + " " + line.step);
    return all;
  };
  const Row gear = config().equipConfig();
  EXPECT_THAT(told(grownUp(gear[1], gear[2], 7)), ElementsAre("+336 +436 ", "+3% +5% "));
  EXPECT_THAT(told(grownByQuality(gear[1], 7, 1)), ElementsAre("+336 +336 +0", "+3% +5% +2%"));
}

TEST_F(GearTest, FractionsAreToldInShort) { EXPECT_EQ(gainOf(1, 0.1 + 2 * 0.1).text(), "+0.3"); }

TEST_F(GearTest, TheBestThatFitsComesFirst) {
  const std::vector<int> ranked{kJadeSword, 10110021, kPurpleSword,
                                kSword};  // made for him; then by level, then by quality
  piece(kSword, 10);
  piece(kPurpleSword, 10);
  piece(10110021, 12);
  piece(kJadeSword);
  piece(kArmour, 40);
  piece(10110011, 50, "", "c:10000016");  // another's
  piece(10110031, 60);
  piece(10110031, 1, hero->carduid());  // he wears one already
  gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = 1, .slot = 1});
  pass(0.1);
  std::vector<std::pair<float, float>> places;
  for (int id : ranked) {
    auto* name = shown(config().equipConfig()[id].text("equipName"));
    ASSERT_TRUE(name) << id;
    places.emplace_back(-name->screenBox().y, name->screenBox().x);
  }
  EXPECT_TRUE(std::ranges::is_sorted(places));
  EXPECT_FALSE(shown(config().equipConfig()[10110011].text("equipName")));
  EXPECT_FALSE(shown(config().equipConfig()[10110031].text("equipName")));
}

TEST_F(GearTest, APieceIsOnBeforeTheAnswerAndTheOldOneOff) {
  auto old = piece(kSword, 1, hero->carduid());
  old->set_pos(1);
  piece(10110021);
  gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = 1, .slot = 1, .replaces = old});
  pass(0.1);
  tap("装备");
  pass(0.3);
  EXPECT_TRUE(sent<EquipPutOffRequestMessage>());
  auto request = sent<EquipPutOnRequestMessage>();
  ASSERT_TRUE(request);
  EXPECT_EQ(request->equipuid(), "e1");
  EXPECT_THAT(gearOf(hero->carduid()), ElementsAre(testing::Pointee(testing::Property(&EquipItem::equipuid, "e1"))));
}

TEST_F(GearTest, PurpleGearBindsAndAsksFirst) {
  piece(kPurpleSword);
  gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = 1, .slot = 1});
  pass(0.1);
  tap("装备");
  EXPECT_TRUE(isSilent());
  tap("确定");
  pass(0.3);
  EXPECT_TRUE(sent<EquipPutOnRequestMessage>());
  EXPECT_EQ(dataCenter().beibaoData().back()->bindcarduid(), hero->carduid());
}

TEST_F(GearTest, NothingThatFitsClosesTheChoice) {
  piece(kSword, 1, "c:10000016");
  gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = 1, .slot = 1});
  pass(0.2);
  EXPECT_TRUE(shown("背包里没有可穿的装备!"));
  EXPECT_FALSE(gameUI().get<SelectequipPanel>());
}

TEST_F(GearTest, StrengtheningGoesByTheLevelThatItHas) {
  role.set_level(4);
  role.set_coin(1'000'000);
  dataCenter().setRoleBaseInfo(role);
  strengthen(piece(kSword, 1));
  pass(0.1);
  tap("autoMBn");
  pass(0.3);
  ASSERT_TRUE(sent<EquipAutoLevelUpRequestMessage>());
  EquipAutoLevelUpResultMessage now;
  now.set_nowlevel(4);
  answer(now);
  pass(2.2);  // it still counts
  tap("qianghuaMBn");
  EXPECT_TRUE(shown("装备等级不能超过战队等级！"));
}

TEST_F(GearTest, WithoutAnUnbinderOneIsBoughtAndUsedAtOnce) {
  role.set_diamond(50);
  dataCenter().setRoleBaseInfo(role);
  gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece(kPurpleSword, 1, "", hero->carduid())});
  pass(0.1);
  tap("解绑");
  tap("确定");
  ASSERT_TRUE(sent<ItemBuyJiebanglingRequestMessage>());
  answer(ItemBuyJiebanglingResultMessage());
  EXPECT_TRUE(sent<EquipDismissBindRequestMessage>());
}

}  // namespace
