// Heroes arrive one after the other, and what a draw brought is told.
#include "fixture.h"

#include "draws/arrival.h"
#include "draws/DrawCardAwardPanel.h"
#include "draws/keys.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "zhenrong.pb.h"

namespace {

class Draws : public RoomTest {
 protected:
  void pass(double seconds) {
    for (int i = 0; i < int(seconds * 30); ++i) director.step(1. / 30);
  }
  void own(int id, int quality) {
    auto card = std::make_shared<OneCardItem>();
    card->set_carduid("1");
    card->set_cardid(id);
    card->set_colorid(quality);
    CardBag bag;
    bag.loaded = true;
    bag.push_back(card);
    dataCenter().setCardBagData(bag);
    rememberHeroes();
  }
  void accept() {
    pass(2);  // the burst
    tap("peoOkMBn");
  }
};

TEST_F(Draws, ASecondHeroWaitsForTheFirst) {
  std::string order;
  showArrival({.id = 10000010}, [&] { order += "a"; });
  showArrival({.id = 10000020}, [&] { order += "b"; });
  showArrival({.id = 10300001}, [&] { order += "no hero "; });
  EXPECT_EQ(text("cardnameBTF"), "赤羽元帅罗兰");
  tap("peoOkMBn");  // under the burst
  EXPECT_EQ(order, "no hero ");
  accept();
  EXPECT_EQ(text("cardnameBTF"), "猫王赫连");
  accept();
  EXPECT_EQ(order, "no hero ab");
  EXPECT_FALSE(gameUI().get(kCCB_DrawCardAwardPeoPanel));
}

TEST_F(Draws, WhoLeavesForElsewhereIsNotCalledBack) {
  int called = 0;
  showArrival({.id = 10000010}, [&] { ++called; });
  showArrival({.id = 10000020}, [&] { ++called; });
  gameUI().removeAllUIAndOpen();
  pass(0.2);
  EXPECT_EQ(called, 0);
  showArrival({.id = 10000030});
  EXPECT_EQ(text("cardnameBTF"), "零号齿轮王");
}

TEST_F(Draws, TellsWhatBecomesOfAHeroWhomThePlayerHad) {
  const struct {
    int had, now;
    const char *first, *second;
  } cases[] = {{3, 4, "恭喜获得紫色英雄,原有蓝色英雄将", "被替换为新英雄"},
               {4, 4, "已经拥有该英雄，本次获得英雄将", "自动转换转化为碎片20个。"},
               {5, 4, "已经拥有该英雄，本次获得英雄将", "自动转换转化为碎片20个。"}};
  for (auto& each : cases) {
    own(10000010, each.had);
    showArrival({.id = 10000010, .color = each.now});
    pass(4);
    EXPECT_EQ(text("flag110BTF"), each.first);
    EXPECT_EQ(text("flag111BTF"), each.second);
    tap("peoOkMBn");
  }
  showArrival({.id = 10000020, .color = 4});
  pass(4);
  EXPECT_FALSE(shown("ownCardNod"));
}

TEST_F(Draws, WhoComesTwiceIsNewOnce) {
  own(10000020, 4);
  for (const bool known : {false, true}) {
    showArrival({.id = 10000010, .color = 4});
    pass(4);
    EXPECT_EQ(bool(shown("ownCardNod")), known);
    tap("peoOkMBn");
  }
}

TEST_F(Draws, ListsTellWhichHeroesCameAsFragments) {
  own(10000010, 4);
  UseAllTreasureResultMessage all;
  for (const int id : {10000010, 10000020, 10000020}) {
    auto& hero = *all.add_items();
    hero.set_itemid(id);
    hero.set_itemnum(id == 10000010 ? 3 : 1);
    hero.set_itemcolor(4);
  }
  hear(all);
  pass(2);
  EXPECT_FALSE(shown("赤羽元帅罗兰"));
  EXPECT_TRUE(shown("赤羽元帅罗兰碎片"));
  EXPECT_TRUE(shown("猫王赫连"));
  EXPECT_TRUE(shown("猫王赫连碎片"));
  for (const char* fragments : {"x60", "x20"}) EXPECT_TRUE(shown(fragments));
  showArrival({.id = 10000020, .color = 4});
  pass(4);
  EXPECT_FALSE(shown("ownCardNod")) << "a list changes nothing about who is new";
}

TEST_F(Draws, TenAreShownOneByOneWithTheHeroesBetween) {
  DrawResult ten{.kind = Draw::ten, .items = std::vector<AwardView>(10, {.id = 10300001})};
  ten.items[2] = {.id = 10000010, .color = 6};
  gameUI().openOrGet<DrawCardAwardPanel>().show(ten);
  pass(15);
  EXPECT_TRUE(shown("cardnameBTF"));  // waits for the player
  EXPECT_FALSE(shown("tenMeu"));
  tap("peoOkMBn");
  pass(15);
  EXPECT_TRUE(shown("tenMeu"));
  EXPECT_EQ(text("name3BTF"), "赤羽元帅罗兰");
  for (int i = 1; i <= 10; ++i) EXPECT_TRUE(shown(fmt::format("num{}Nod", i))) << i;
}

TEST_F(Draws, AnotherOneNeedsASearchOrder) {
  connect();
  gameUI().openOrGet<DrawCardAwardPanel>().show({.kind = Draw::token, .items = {{.id = 10300001}}});
  tap("againMBn");
  EXPECT_TRUE(shown("道具不足!"));
  ItemBagFlushMessage more;
  more.mutable_item()->set_itemid(10300003);
  more.mutable_item()->set_itemnum(2);
  hear(more);
  EXPECT_EQ(text("xblhavecountBTF"), "现有寻宝令 ×2");
  tap("againMBn");
  EXPECT_TRUE(sent<ChoukaDaojuChooseRequestMessage>());
}

TEST_F(Draws, NothingIsFreeUntilTheServerSaysSoNorAfterItsUse) {
  gameUI().openOrGet(kCCB_DrawCardItem);
  EXPECT_FALSE(shown("leftFreeBTF") || shown("rightFreeBTF"));
  hear(ChoukaQueryResultMessage());
  EXPECT_TRUE(shown("leftFreeBTF") && shown("rightFreeBTF"));
  ChoukaDiamondChooseResultMessage drawn;
  drawn.mutable_item()->set_itemid(10300003);
  drawn.set_diamondcdtime(3600'000);
  hear(drawn);
  EXPECT_FALSE(shown("rightFreeBTF"));
  EXPECT_TRUE(shown("leftFreeBTF"));
}

}  // namespace
