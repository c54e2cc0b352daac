// Older pages of rooms that have newer ones: a gem's removal, the barracks in one, and people in small windows.
#include "../features/fixture.h"
#include "shop/keys.h"
#include "StoneRemovePanel.h"
#include "ZbsjItem.h"
#include "equip.pb.h"
#include "gear/EquipInfoPanel.h"
#include "guozhan.pb.h"
#include "item.pb.h"
#include "talk.pb.h"
#include "war/keys.h"
#include "zhenrong.pb.h"

using namespace legacy;

namespace {

constexpr int kGem = 10160003;

struct OldPages : RoomTest {
  OldPages() { connect(); }
};

TEST_F(OldPages, AGemIsTakenOutForDiamonds) {
  // The price is read from the game's table and not written here, so the test holds when the price
  // changes.
  const int cost = config().stoneComposeConfig()[kGem].num("changeCost");
  auto& panel = gameUI().openOrGet<StoneRemovePanel>();
  panel.setData(kGem, "");
  EXPECT_FALSE(shown("卸下"));
  panel.setData(kGem, "77");
  // One diamond short, then exactly enough. The question is asked in both cases, and the purse is
  // checked only after it is confirmed.
  for (int owned : {cost - 1, cost}) {
    role.set_diamond(owned);
    dataCenter().setRoleBaseInfo(role);
    tap("卸下");
    pass(0.5);
    ASSERT_TRUE(shown(fmt::format("是否支付{}钻石卸下钻石？", cost)));
    tap("确定");
    pass(0.5);
    // Leaves before the check for silence, because this time the request has gone out. It is read
    // after the loop.
    if (owned >= cost) break;
    EXPECT_TRUE(isSilent());
    tap("确定");  // there aren't enough
  }
  EXPECT_EQ(sent<StoneRemoveRequestMessage>()->equipuid(), "77");
  answer(StoneRemoveResultMessage());
  pass(0.1);
  // The panel closes on the server's answer and not on the tap.
  EXPECT_FALSE(gameUI().get<StoneRemovePanel>());
}

TEST_F(OldPages, APieceGrowsForCoinsAndStones) {
  // The coins come from the row of the level to reach, 300, and the stones from the row of the
  // present one, 2. The needCoin of 1 in the first row would let a mix-up show.
  table("equipLevelUpConfig", R"({"1":{"needCoin":1,"promoteNeedStone":2},"2":{"needCoin":300}})");
  role.set_level(5);
  const auto piece = barePiece(10110041, 1);
  piece->set_equipuid("e1");
  auto stones = std::make_shared<ItemInfo>();
  stones->set_itemid(10300001);
  dataCenter().baoguoData().push_back(stones);
  // Each of the first two rows falls short in one thing, a coin or a stone. The last has exactly
  // what is needed.
  const struct {
    int coins, stones;
    bool grows;
  } cases[] = {{299, 2, false}, {300, 1, false}, {300, 2, true}};
  for (auto& c : cases) {
    role.set_coin(c.coins);
    dataCenter().setRoleBaseInfo(role);
    // The bag holds this same record, so changing the number here changes what the page finds.
    stones->set_itemnum(c.stones);
    gameUI().openOrGet<ZbsjItem>().setData(piece, ZbsjItem::From::bag);
    EXPECT_TRUE(shown(fmt::format("2/{}", c.stones)));
    tap("qianghuaMBn");
    if (c.grows) EXPECT_EQ(sent<EquipLevelUpRequestMessage>()->equipuid(), "e1");
    else EXPECT_TRUE(isSilent());
  }
}

TEST_F(OldPages, ThingsAreOnTheFirstTab) {
  auto thing = std::make_shared<ItemInfo>();
  thing->set_itemid(10300001);
  thing->set_itemnum(37);
  dataCenter().baoguoData().push_back(thing);
  dataCenter().baoguoData().loaded = true;
  gameUI().add("BaoguoItem");
  // The page opens on the tab with this item, so its number is visible without a tap. The other
  // tab doesn't list it.
  pass(0.1);
  EXPECT_TRUE(shown("37"));
  tap("其他");
  pass(0.1);
  EXPECT_FALSE(shown("37"));
}

TEST_F(OldPages, TheBarracksOfferOnlyTheLivingForANewTroop) {
  CardBag bag;
  bag.loaded = true;
  const Row rules = config().table("guozhanGeneralConfig");
  for (int i = 1; i <= 3; ++i) {
    auto card = std::make_shared<OneCardItem>();
    card->set_carduid(std::to_string(i));
    card->set_cardid(10000000 + i);
    // The heroes get just the stage and level the table asks for, so none is left out for being
    // too weak. What remains to tell them apart is whether they lead or rest.
    card->set_stage(rules.num("heroStageLimit"));
    card->set_cardlevel(rules.num("heroLevelLimit"));
    card->set_colorid(1);  // the newer page asks for more
    bag.push_back(card);
  }
  dataCenter().setCardBagData(bag);
  const auto name = [](int hero) { return config().cardinfo()[10000000 + hero].text("cardName"); };
  gameUI().add(kCCB_TroopsItem);
  ProduceQueryResultMessage told;
  told.add_zhenrongs()->set_cardid(10000001);
  // Hero 1 leads a troop and is known by card id, while hero 2 is dead and known by uid. Both have
  // to be matched to the same bag.
  told.mutable_zhenrongs(0)->set_fid("1_10000001");
  told.mutable_zhenrongs(0)->set_state(4);
  told.add_deadcards()->set_carduid("2");
  told.mutable_deadcards(0)->set_resttime(7200);
  told.mutable_deadcards(0)->set_revivecount(1);
  told.mutable_produceone()->set_cardid(10001006);
  told.mutable_produceone()->set_num(6);
  told.mutable_produceone()->set_resttime(3);
  hear(told);
  pass(0.1);
  // The 7200 seconds of rest are shown as hours: 7200 / 3600 = 2.
  tap("2小时后复活");
  pass(0.3);
  // He has been revived once, so the price is that of the second time, row 2.
  const int price = config().table("cardReviveConfig")[2].num("cost");
  EXPECT_TRUE(shown(fmt::format("是否花费{}钻石复活该卡牌，是否继续？", price)));
  tap("取消");
  pass(0.3);
  EXPECT_TRUE(shown("x6"));
  tap("formationMBn");
  EXPECT_TRUE(shown("整装待发"));
  tap("组建部队");
  pass(0.3);
  EXPECT_TRUE(gameUI().get(kCCB_GuozhanLineupPanel));
  EXPECT_TRUE(shown(name(3)));
  EXPECT_FALSE(shown(name(1))) << "leads another";
  EXPECT_FALSE(shown(name(2))) << "rests";
  // Closed before the wait, so the barracks page is on top again when its countdown ends.
  gameUI().removeNow(kCCB_GuozhanLineupPanel);
  // The soldiers had 3 seconds left. When these run out the page asks the server again and doesn't
  // count them as finished by itself.
  pass(4);
  EXPECT_TRUE(sent<ProduceQueryRequestMessage>());  // the soldiers are ready
}

TEST_F(OldPages, AFriendIsLetGoFromTheWindow) {
  gameUI().add(kCCB_FriendsPanel);
  ASSERT_TRUE(sent<FriendsQueryRequestMessage>());
  FriendsQueryResultMessage friends;
  friends.add_frieds()->set_playeruid("5");
  answer(friends);
  // The request follows the tap directly, with no question in between, and carries the friend's
  // player uid from the answer.
  tap("delMBn");
  EXPECT_EQ(sent<FriendsDelRequestMessage>()->playeruid(), "5");
}

TEST_F(OldPages, TheBlackListLetsSomebodyGo) {
  gameUI().add(kCCB_BlackListPanel);
  ASSERT_TRUE(sent<TalkBlackQueryRequestMessage>());
  TalkBlackQueryResultMessage blocked;
  // A single entry, so that there is just one button to tap. Its uid must come back in the
  // request.
  blocked.add_blackitem()->set_playeruid("6");
  answer(blocked);
  tap("removeMBn");
  EXPECT_EQ(sent<TalkDismissFromBlackRequestMessage>()->playeruid(), "6");
}

}  // namespace
