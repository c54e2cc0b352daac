// Money in the shops and in the treasury, against a server in the test's hands.
#include "shop/shops.h"

#include "../ui/http_service.h"
#include "channel.h"
#include "fixture.h"
#include "platform.h"
#include "purchases.h"
#include "shop.pb.h"
#include "shop/keys.h"
#include "shop/payment.h"
#include "ui_keys.h"
#include "vip.pb.h"

using namespace testing;

namespace {

TEST(ShopPrices, AreWholeNumbers) {
  struct Case {
    int price, tenths, percent, cost;
  };
  constexpr Case cases[] = {
      {90, 7, 70, 63}, {90, 8, 80, 72}, {99, 1, 100, 99}, {99, 0, 100, 99},  // not told: the full price
      {10, 7, 70, 7},  {29, 9, 90, 26}, {1, 8, 80, 0},    {2'000'000'000, 9, 90, 1'800'000'000}};
  for (const auto& [price, tenths, percent, cost] : cases) {
    EXPECT_EQ(percentOf(tenths), percent);
    EXPECT_EQ(priceAt(price, percentOf(tenths)), cost) << price << " at " << tenths;
  }
  EXPECT_EQ(priceAt(99, 85), 84);
}

TEST(ShopPrices, YuanAreToldAsTheyAreTaken) {
  const std::pair<int64_t, const char*> cases[] = {{600, "6"}, {650, "6.5"}, {326, "3.26"}, {5, "0.05"}};
  for (auto& [fen, text] : cases) EXPECT_EQ(yuanText(fen), text);
}

struct ShopRoom : RoomTest {
  ShopQueryResultMessage stock;
  ShopRoom() {
    table("shopNormal",
          R"({"1":{"itemID":10300004,"itemColor":0,"itemNum":10,"needItemID":10410001,"needItemNum":90,"buyOnlyOne":0},
                            "2":{"itemID":10300005,"itemColor":0,"itemNum":1,"needItemID":10410002,"needItemNum":50,"buyOnlyOne":1}})");
    connect();
    stock.set_type(TYPE_NORMAL);
    stock.set_args(7);
    for (int id : {1, 404, 2}) stock.add_shopitems()->set_id(id);  // the second isn't in these tables
  }
  void have(int diamonds) {
    role.set_diamond(diamonds);
    dataCenter().setRoleBaseInfo(role);
    director.step(0.1);
  }
};

TEST_F(ShopRoom, TakesWhatItSaysAndNotWithout) {
  have(62);
  hear(stock);
  director.step(0.1);
  EXPECT_EQ(text("price1TTF"), "63");
  EXPECT_TRUE(shown("全场7折!!!"));
  EXPECT_TRUE(shown("good2Nod"));
  EXPECT_FALSE(shown("good3Nod"));
  tap("good1Nod");
  tap("quedingMBn");
  EXPECT_TRUE(shown("您的钻石不足，无法购买!"));
  have(63);
  tap("quedingMBn");
  const auto order = sent<ShopBuyRequestMessage>();
  ASSERT_TRUE(order);
  EXPECT_EQ(order->type(), TYPE_NORMAL);
  EXPECT_EQ(order->id(), 1);
}

TEST_F(ShopRoom, ItsDialogsKnowWhatItKnows) {
  table("shopNormalFlush", R"({"1":{"needDiamond":20},"2":{"needDiamond":40}})");
  have(100);
  hear(stock);
  tap("good1Nod");
  EXPECT_EQ(text("priceTTF"), "63");
  stock.set_args(1);  // the sale is over
  hear(stock);
  EXPECT_EQ(text("priceTTF"), "90");
  stock.mutable_shopitems()->DeleteSubrange(0, 1);  // other goods have come
  hear(stock);
  EXPECT_FALSE(shown("quedingMBn"));
  tap("flushMBn");
  EXPECT_TRUE(shown("确定"));
  stock.set_alreadybuy(1);
  hear(stock);
  EXPECT_FALSE(shown("确定"));
}

TEST_F(ShopRoom, WhoCantPayForNewGoodsGetsNone) {
  table("shopNormalFlush", R"({"1":{"needDiamond":20}})");
  have(19);
  hear(stock);
  tap("flushMBn");
  tap("确定");
  EXPECT_TRUE(shown("钻石不足!"));
  EXPECT_TRUE(isSilent());
}

TEST_F(ShopRoom, StaysTheShopThatItIs) {
  hear(stock);
  auto other = stock;
  other.set_type(TYPE_STONE);
  other.clear_shopitems();
  hear(other);
  EXPECT_EQ(text("titleTTF"), "商店");
  EXPECT_TRUE(shown("good1Nod"));
  stock.mutable_shopitems(0)->set_state(1);
  hear(stock);
  tap("good1Nod");
  EXPECT_FALSE(gameUI().get(kCCB_BuyGoodsPanel));  // it is sold
}

struct Treasury : RoomTest {
  Treasury() {
    table("vipInfoConfig",
          R"({"0":{"vip":0,"chargeMin":0},"1":{"vip":1,"chargeMin":60},"2":{"vip":2,"chargeMin":300}})");
    connect();
    gameUI().add(kCCB_RechargePanel);
  }
  void charged(int diamonds) {
    VipChargeQueryResult state;
    state.set_totalcharge(diamonds);
    hear(state);
  }
};

TEST_F(Treasury, TellsTheWayToTheNextLevelUntilThereIsNone) {
  charged(60);  // exactly what the first level takes
  EXPECT_EQ(text("vipExpBTF"), "60/300");
  EXPECT_TRUE(shown("充值240钻石将晋级"));
  EXPECT_TRUE(shown("Vip2奖励"));
  const float room = at(kCCB_RechargePanel).ui.get<Node>("listNod").height();
  charged(300);
  EXPECT_EQ(text("vipExpBTF"), "300/300");
  EXPECT_TRUE(shown("您的VIP等级已是最高级!"));
  EXPECT_FALSE(shown("awardNod"));
  EXPECT_GT(at(kCCB_RechargePanel).ui.get<Node>("listNod").height(), room);
  EXPECT_TRUE(shown("vipPrivilegeMBn"));
}

// What it brought may be a card that pays from tomorrow: his purse is as it was.
TEST_F(Treasury, LooksAgainWhenAPaymentHasCome) {
  EXPECT_TRUE(sent<VipChargeQueryRequest>());
  hear(VipChargeDoneResult());
  EXPECT_TRUE(sent<VipChargeQueryRequest>());
}

// The device's store, which nobody answers.
struct Till : Purchases {
  std::vector<std::string> bought;
  void start(std::function<void(const Transaction&)>) override {}
  bool canMakePurchases() override { return true; }
  void loadProducts(const std::vector<std::string>&, std::function<void()>) override {}
  void purchase(const std::string& product) override { bought.push_back(product); }
  void finish(const Transaction&) override {}
};

struct Payments : RoomTest {
  struct Device : Platform {
    std::string url;
    bool hasBrowser = true;
    void openUrl(const std::string& opened, std::function<void()> failed) override {
      url = opened;
      if (!hasBrowser) failed();
    }
  };
  std::shared_ptr<Device> device = std::make_shared<Device>();
  std::shared_ptr<HttpService> service = std::make_shared<HttpService>();
  Payments() {
    setPlatform(device);
    setHttp(service);
  }
  ~Payments() override {
    setPlatform(nullptr);
    setHttp(nullptr);
    channel() = Channel(build());
  }
};

TEST_F(Payments, NothingAddsFieldsToThePayAddress) {
  dataCenter().account = "ann & jo";
  dataCenter().subChannel = "7&rmb=1";
  room<VipClr>().charge(300, ChargeType::diamonds);
  EXPECT_THAT(device->url, HasSubstr("&rmb=30&"));
  EXPECT_THAT(device->url, HasSubstr("account=ann+%26+jo&"));
  EXPECT_THAT(device->url, HasSubstr("subChannel=7%26rmb%3D1&"));
}

TEST_F(Payments, WhereNoBrowserOpensTheAddressIsShown) {
  device->hasBrowser = false;
  room<VipClr>().charge(300, ChargeType::diamonds);
  EXPECT_TRUE(shown("failedNod") && !shown("textTTF"));
  EXPECT_TRUE(shown(device->url.c_str()));
  device->hasBrowser = true;
  tap("againMBn");
  EXPECT_TRUE(!shown("failedNod") && shown("textTTF"));
}

TEST_F(Payments, OnePackagePaysUnderANumberOfItsOwn) {
  const Build before = build();
  for (auto [key, number] : {std::pair{"varnok", "77"}, {"android", "1"}}) {
    build().CONS_CHANNEL_NAME = key;
    build().IOS_DEFAULT_CHANNEL = 77;
    channel() = Channel(build());
    room<VipClr>().charge(300, ChargeType::diamonds);
    EXPECT_THAT(device->url, HasSubstr(fmt::format("&channel={}&", number)));
  }
  build() = before;
  channel() = Channel(build());
}

TEST_F(Payments, AFailedOrderLeavesTheWayOpenForTheNext) {
  channel().appStore = true;
  channel().PLATFORM_IS_THIRD = false;
  const auto till = std::make_shared<Till>();
  setPurchases(till);
  room<VipClr>().charge(980, ChargeType::diamonds);
  service->answer("");
  director.step(0.1);
  EXPECT_TRUE(shown("充值请求失败，没有扣款，请稍后再试。"));
  EXPECT_FALSE(gameUI().get(kCCB_SmallLoading3));
  room<VipClr>().charge(980, ChargeType::diamonds);
  service->answer(R"({"billno":"b1"})");
  EXPECT_THAT(till->bought, ElementsAre("com.varnok.pallimore.appstore_98"));
  room<VipClr>().charge(980, ChargeType::diamonds);  // the first is under way
  EXPECT_THAT(service->asked, IsEmpty());
  setPurchases(nullptr);
}

}  // namespace
