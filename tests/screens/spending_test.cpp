// What rooms take from the player, on a real practice server: the plainest first, nothing forged unasked, and nothing
// at all for what can't help him.
#include <gmock/gmock.h>

#include "gear/SparComposePanel.h"
#include "gear/growth.h"
#include "ghfb.pb.h"
#include "heroes/raise.h"
#include "sight.h"
#include "server.h"
#include "server/goods.h"
#include "tower.pb.h"

namespace {

constexpr int kHero = 10000001, kAxe = 10110061, kWings = 10150001, kEmblem = 10190003, kFeed = 10110041,
              kPet = 10180003, kGem = 10160002, kBetterGem = 10160003, kDungeon = 10950001;

// `player` refers into `server`, so it has to be declared after it.
struct Spending : testing::Test {
  WholeGame stage{{640, 960}};
  Server server;
  practice::Player& player = server.player;

  // All this changes the server's side only. A test that opens a room calls server.tell() first,
  // or the client wouldn't know of it.
  Spending() {
    player.number("rolls") = 7;
    player.role().set_level(60);
    player.role().set_vip(5);
    player.role().set_coin(50'000'000);
    player.role().set_diamond(5000);
    practice::grant(player, kHero);
    player.of<CardBagQueryResultMessage>().mutable_cards(0)->set_cardlevel(30);
  }
  EquipItem& give(int equip, int level = 1) {
    // The new piece is taken to be the last in the bag, so grant has to append it. Callers copy
    // its equipuid, since a later request may use the piece up.
    practice::grant(player, equip);
    auto& piece = *player.of<EquipBagQueryResultMessage>().mutable_equips()->rbegin();
    piece.set_level(level);
    return piece;
  }
  // The levels of all copies that he has.
  std::vector<int> copies(int equip) {
    std::vector<int> levels;
    for (auto& piece : player.of<EquipBagQueryResultMessage>().equips())
      if (piece.equipid() == equip) levels.push_back(piece.level());
    return levels;
  }
  void tap(const std::string& button) { stage.press(button); }
  // The quotes make findShown look for a shown text instead of a node's name.
  static bool reads(const std::string& text) { return findShown("\"" + text + "\""); }
};

// `need` and `open` are functions because the rooms are listed before any test runs, when there is
// no game to ask yet. `need` tells how many copies of `piece` the room takes; `others` are given
// once each and aren't counted.
struct Room {
  const char* name;
  int piece;
  int (*need)();
  std::vector<int> others;  // that it takes, too
  void (*open)();
  const char *button, *question;
};
// GoogleTest finds this by its argument's type; without it, a failure would print the bytes of the
// struct.
void PrintTo(const Room& room, std::ostream* out) { *out << room.name; }

// WithParamInterface adds only the parameter. TestWithParam would bring in a second testing::Test
// beside that of Spending.
class EveryRoom : public Spending, public testing::WithParamInterface<Room> {
 protected:
  // Leaves the player with one copy at level 30 and `plain` copies at level 1, then opens the room
  // and presses its button. The forged copy is given first, so a room that just took the first
  // ones in the bag would take it.
  void open(int plain) {
    give(GetParam().piece, 30);
    for (int i = 0; i < plain; ++i) give(GetParam().piece);
    for (int other : GetParam().others) give(other);
    server.tell();
    GetParam().open();
    stage.pass(.5);
    tap(GetParam().button);
  }
};

// There is one copy more than the room needs. With a need of 1 he has levels 30 and 1, and only
// the 30 may be left.
TEST_P(EveryRoom, TakesThePlainestWithoutAWord) {
  open(GetParam().need());
  EXPECT_THAT(copies(GetParam().piece), testing::ElementsAre(30));
}

// Here the forged copy makes up the number, so the room can't do without it. Nothing may go while
// the question is open or after it is declined; the second press must ask again, and only the
// consent takes all copies.
TEST_P(EveryRoom, NamesWhatIsForgedBeforeItGoes) {
  open(GetParam().need() - 1);
  EXPECT_TRUE(reads(GetParam().question));
  EXPECT_EQ(copies(GetParam().piece).size(), size_t(GetParam().need()));
  tap("\"取消\"");
  EXPECT_EQ(copies(GetParam().piece).size(), size_t(GetParam().need()));
  tap(GetParam().button);
  tap("\"确定\"");
  EXPECT_THAT(copies(GetParam().piece), testing::IsEmpty());
}

// The last argument names each test after its room, so the names must be unique and hold only
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Gear, EveryRoom,
                         testing::Values(Room{"crystal",
                                              kAxe,
                                              [] { return config().table("sparComposeConfig")[2].num("needNum"); },
                                              {},
                                              [] { gameUI().openOrGet<SparComposePanel>().show(kAxe); },
                                              "hechengMBn",
                                              "消耗装备已经被强化过，是否继续？"},
                                         Room{"rise",
                                              10110011,
                                              [] { return 1; },
                                              {10110012, 10110013},
                                              [] { openRise(dataCenter().cardBagData().find(kHero)); },
                                              "jhMBn",
                                              "已选择物品中有强化装备，是否继续？"}),
                         [](auto& info) { return info.param.name; });

TEST_F(Spending, APetIsWarnedOfNoLimitButItsOwn) {
  const std::string pet = give(kPet, 20).equipuid();
  give(kPet);
  server.tell();
  // Looks the pet up in the client's bag, so server.tell() must have come before.
  strengthen(dataCenter().beibaoData().find(pet));
  stage.pass(.5);
  tap("autoMBn");
  tap("qianghuaMBn");
  // The plain copy is eaten and gives one level, 20 + 1. Had a question stopped it, both copies
  // would still be here.
  EXPECT_THAT(copies(kPet), testing::ElementsAre(21));
}

// All its levels go over to the one that eats it.
TEST_F(Spending, AGrownPetIsEatenWithoutAWord) {
  const std::string pet = give(kPet, 2).equipuid();
  give(kPet, 3);
  server.tell();
  strengthen(dataCenter().beibaoData().find(pet));
  stage.pass(.5);
  tap("food1MBn");
  EXPECT_TRUE(reads("提升:等级+3"));
  // The row is only there once food1MBn has opened the list; findShown gives null for what isn't
  // shown. It is touched in the middle of its box, through the same touches that a finger would
  // cause.
  const Rect row = findShown("BeishiQhSelectPanel.listNod[0].1")->screenBox();
  const Point at{row.x + row.width / 2, row.y + row.height / 2};
  stage.director.touches.began(at);
  stage.director.touches.ended(at);
  tap("okMBn");
  tap("qianghuaMBn");
  // Level 2 eats level 3 and ends at 5, as the page promised with its +3.
  EXPECT_THAT(copies(kPet), testing::ElementsAre(5));
}

TEST_F(Spending, DiamondsAreTheSurerWayToAGem) {
  // Makes 60 tries at one price, each with four new gems, and returns how many better gems were
  // gained. Those from an earlier call are subtracted.
  const auto made = [this](int price) {
    const size_t before = copies(kBetterGem).size();
    for (int tries = 60; tries > 0; --tries) {
      StoneComposeRequestMessage request;
      request.set_consumtype(price);
      for (int i = 0; i < 4; ++i) request.add_consumestoneuidlist(give(kGem).equipuid());
      // Set back before each try, so that none gains from the ones before it and both prices start
      // alike.
      player.number(fmt::format("gem luck {}", kGem)) = 0;
      client().send(request);
    }
    return copies(kBetterGem).size() - before;
  };
  const size_t forGold = made(1);
  // At least six gems more, so that a small lead by chance isn't enough.
  EXPECT_GT(made(2), forGold + 5);
}

// Whoever asks for it, and whatever the page showed.
TEST_F(Spending, WhatCannotHelpIsRefusedBeforeItCosts) {
  const std::string grown = give(kWings, 60).equipuid(), young = give(kWings).equipuid();
  const std::string feed = give(kFeed).equipuid(), emblem = give(kEmblem).equipuid();
  practice::gear(player, grown).set_color(6);
  server.command("guild", "海鸥夜班");
  server.tell();
  const auto meal = [](const std::string& eater, const std::string& food) {
    EquipBeishiLevelUpRequestMessage request;
    request.set_equipuid(eater);
    request.add_consumeequipuidlist(food);
    return request;
  };
  GHFbBuyRequestMessage dungeon;
  dungeon.set_mapid(kDungeon);
  // Each request goes straight to the server, past the checks that a page might make, and is
  // paired with the refusal the player must read.
  const std::pair<std::function<void()>, const char*> wasted[] = {
      {[&] { client().send(meal(grown, feed)); }, "装备已经强化到顶级了！！"},
      {[&] { client().send(meal(young, emblem)); }, "材料不对"},
      {[&] {
         player.number(fmt::format("guild stages cleared {}", kDungeon)) = 5;  // the first answer begins the week
         client().send(dungeon);
       },
       "这个副本现在不能挑战"},
      {[] { client().send(BuyResetCountRequestMessage()); }, "还没有开始挑战，不用重置"},
  };
  // The four run one after the other on the same player, so the sums must still be those of the
  // constructor after each. One feed and one emblem make the 2.
  for (auto& [ask, why] : wasted) {
    ask();
    stage.pass(.2);
    EXPECT_TRUE(reads(why)) << why;
    EXPECT_EQ(player.role().diamond(), 5000) << why;
    EXPECT_EQ(player.role().coin(), 50'000'000) << why;
    EXPECT_EQ(copies(kFeed).size() + copies(kEmblem).size(), 2) << why;
  }
}

}  // namespace
