// The bars that all pages share: what they show, where they lead and what they sell.
#include "account.pb.h"
#include "fixture.h"
#include "gates.h"
#include "guozhan.pb.h"
#include "page.h"
#include "rooms.h"
#include "ui_keys.h"
#include "vip.pb.h"
#include "ways.h"

namespace {

struct Plain : BaseItem {
  explicit Plain(Layout& l) : BaseItem(l) {}
};
// The kind makes the shared bar count grain where other pages count stamina.
struct War : BaseItem {
  explicit War(Layout& l) : BaseItem(l, Kind::guozhan) {}
};

class Pages : public GameTest {
 protected:
  Pages() {
    // The tag brings in the shared bars; the screens have nothing else in their layouts.
    constexpr auto layout = "<layout><page/></layout>";
    for (Key key : {kCCB_TaskItem, kCCB_KapaiBeibaoItem, kCCB_DrawCardItem}) screen<Plain>(key, layout);
    screen<Plain>("DialogPanel", layout);
    for (Key key : {kCCB_TechItem, kCCB_GuozhanMapItem}) screen<War>(key, layout);
    // The player starts at level 11, one short of what the task page needs.
    table("sysOpen", R"({"10":{"minLevel":12,"name":"任务"}})");
    ways() = {{kCCB_TaskItem, {opensBigPage, systemLevel}},
              {kCCB_KapaiBeibaoItem, {opensBigPage}},
              {kCCB_DrawCardItem, {opensSmallPage}}};
    // The bar measures experience against the difference between two rows: at level 11 that is 300
    // - 100 = 200, so 50 fill 25 percent. Level 12 has no next row and shows a full bar.
    table("playerLevelUp", R"({"11":{"exp":100},"12":{"exp":300}})");
    // The row of a price is the number of the coming purchase. Of 5 purchases of gold 2 remain, so
    // 3 are made and row 4 applies. Stamina has 3 of 3 left and uses row 1, grain 1 of 4 and uses
    // row 4.
    table("buyTiliCoinLimit", R"({"2":{"buyCoinLimit":5,"buyTiliLimit":3,"buyFoodLimit":4}})");
    table("buyCoin", R"({"4":{"needDiamond":50,"gainCoin":9000}})");
    table("buyTili", R"({"1":{"needDiamond":20,"gainTili":120}})");
    table("buyFood", R"({"4":{"needDiamond":30,"gainFood":700}})");
    role.set_playername("海风");
    role.set_level(11);
    role.set_exp(50);
    role.set_vip(2);
    role.set_diamond(50);
    // More than 32 bits can hold, and shown with all its digits.
    role.set_coin(5'000'000'000);
    role.set_tili(7);
    role.set_tili_full(120);
    role.set_remainbuycoincount(2);
    role.set_remainbuytilicount(3);
    role.set_remainbuyfoodcount(1);
    load();
  }
  // Changes to role reach the bars only through this call, so each test repeats it after editing.
  void load() { dataCenter().setRoleBaseInfo(role); }
  // The cast to a reference throws if the screen is not a BaseItem, which fails the test at once.
  BaseItem& open(Key key) { return dynamic_cast<BaseItem&>(gameUI().openOrGet(key)); }
  RoleBaseInfo role;
};

TEST_F(Pages, TheBarsShowThePlayerAndFollowHim) {
  auto& page = open(kCCB_TaskItem);
  EXPECT_EQ(text("nameTTF"), "海风");
  EXPECT_EQ(text("jinbiTTF"), "5000000000");
  EXPECT_EQ(text("tiliTTF"), "7/120");
  auto& experience = page.ui.get<Bar>("expProgress");
  EXPECT_EQ(experience.percent(), 25);
  role.set_level(12);  // the last there is
  role.set_diamond(49);
  load();
  EXPECT_EQ(experience.percent(), 100);
  EXPECT_EQ(text("zuanshiTTF"), "49");
  // The small head has its own diamond label, which carries the value loaded before the switch.
  page.setHeadType(kType_Small);
  EXPECT_FALSE(shown("zuanshiTTF"));
  EXPECT_EQ(text("zuanshiSTTF"), "49");
}

TEST_F(Pages, TheCountryWarCountsGrain) {
  refreshFood(300);
  open(kCCB_TechItem);
  EXPECT_EQ(text("tiliTTF"), "300");
  // Loading the player again, with 7 stamina, must not overwrite the grain, while the diamonds
  // beside it do follow.
  role.set_diamond(51);
  load();
  EXPECT_EQ(text("tiliTTF"), "300");
  EXPECT_EQ(text("zuanshiTTF"), "51");
  refreshFood(1000);
  EXPECT_EQ(text("tiliTTF"), "1000");
  tap("bbuytiliMBn");
  EXPECT_TRUE(shown("花费30钻石购买700粮草,\n是否继续？(今日已购3/4)"));
}

TEST_F(Pages, TheStaminaBoxIsShownWhileTheIconIsHeld) {
  open(kCCB_TaskItem);
  auto icon = shown("tilishowSpr")->screenBox();
  director.touches.began({icon.x + 10, icon.y + 10});
  EXPECT_TRUE(shown("tiliNod"));
  EXPECT_EQ(text("buytilicountTTF"), "0/3");
  // A cancelled touch has to hide the box just as a lifted finger would, or it would stay open.
  director.touches.cancelled();
  EXPECT_FALSE(shown("tiliNod"));
}

TEST_F(Pages, GoldIsSoldAsLongAsItLasts) {
  ASSERT_TRUE(connect());
  open(kCCB_TaskItem);
  tap("bbuyjinbiMBn");
  EXPECT_TRUE(shown("花费50钻石购买9000金币,\n是否继续？(今日已购3/5)"));
  tap("确定");  // with exactly as many diamonds as it takes
  auto request = sent<VipBuyTiliCoinRequest>();
  ASSERT_TRUE(request);
  EXPECT_EQ(request->type(), 2);

  client.closeSocket();
  // One diamond short. The question is still asked, and the refusal follows only once it is
  // confirmed.
  role.set_diamond(49);
  load();
  tap("bbuyjinbiMBn");
  tap("确定");
  EXPECT_TRUE(shown("钻石不足"));
  tap("确定");
  // With no purchases left the refusal comes at once, without a question about the price.
  role.set_remainbuycoincount(0);
  load();
  tap("bbuyjinbiMBn");
  EXPECT_TRUE(shown("今日金币购买次数已用完!"));
}

TEST_F(Pages, PagesOpenFromTheirLevelOn) {
  ASSERT_TRUE(connect());
  open(kCCB_KapaiBeibaoItem);
  tap("missionMBn");
  EXPECT_TRUE(shown("该系统12级开启，请君继续努力"));
  tap("确定");
  EXPECT_FALSE(gameUI().get(kCCB_TaskItem));
  // The way asks for a system level, but sysOpen has no row for this panel. It stays shut, with a
  // message of its own that names no level.
  ways()["MailPanel"] = {opens, systemLevel};  // sysOpen doesn't know its system
  goTo("MailPanel");
  EXPECT_TRUE(shown("功能暂未开启,敬请期待!"));
  EXPECT_FALSE(gameUI().get("MailPanel"));
  role.set_level(12);
  load();
  tap("missionMBn");
  EXPECT_TRUE(gameUI().get(kCCB_TaskItem));
  // A big page takes the place of the one it was opened from.
  EXPECT_FALSE(gameUI().get(kCCB_KapaiBeibaoItem));
}

TEST_F(Pages, NavigationByTheBottomBar) {
  auto& cards = open(kCCB_KapaiBeibaoItem);
  // The button of the page already open leads nowhere: the same object stays.
  tap("cardsMBn");
  EXPECT_EQ(gameUI().get(kCCB_KapaiBeibaoItem), &cards);
  tap("drawCardMBn");
  EXPECT_TRUE(shown("smallNod"));
  EXPECT_TRUE(gameUI().get(kCCB_DrawCardItem));

  // Counts its starts, to show that coming home starts the hub again without building a new one:
  // one start from add(), a second from the button.
  struct Hub : BasePanel {
    explicit Hub(Layout& l) : BasePanel(l) {}
    void didFinishLaunching() override { ++started; }
    int started = 0;
  };
  screen<Hub>(kCCB_MainPanel, "<layout/>");
  auto& hub = dynamic_cast<Hub&>(gameUI().add(kCCB_MainPanel, kUIDepth_bg));
  tap("shouyeMBn");
  // Closed screens are still listed for a moment, so the count below has to wait for them to go.
  pass(0.1);
  EXPECT_EQ(hub.started, 2);
  EXPECT_EQ(gameUI().getAllUI().size(), 1u);
}

}  // namespace
