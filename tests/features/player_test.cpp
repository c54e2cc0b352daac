// What surrounds the main screen: the player's page and its dialogs, the level-up popup, announcements and notices.
#include "fixture.h"

#include "channel.h"
#include "draws/keys.h"
#include "edit_box.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "gonghui.pb.h"
#include "guide.pb.h"
#include "list.h"
#include "local_storage.h"
#include "player/LevelUpPanel.h"
#include "player/NotificationPanel.h"
#include "player/keys.h"
#include "result.h"
#include "talk.pb.h"
#include "ui_keys.h"
#include "zhenrong.pb.h"

namespace {

class PlayerTest : public RoomTest {
 protected:
  const Build before = build();
  ~PlayerTest() override { buildFor(before); }
  static void buildFor(const Build& wanted) {
    build() = wanted;
    channel() = Channel(build());
  }
};

// Level

struct LevelUpTest : PlayerTest {
  LevelUpTest() {
    table("sysOpen", R"({
        "1":{"id":1,"name":"a","minLevel":10,"showPic":"n_jinjichang","showContent":"A","showType":"x"},
        "2":{"id":2,"name":"b","minLevel":12,"showPic":"nothing","showContent":"B","showType":"x"},
        "6":{"id":6,"name":"quiet","minLevel":12,"showPic":"","showContent":"","showType":""},
        "115":{"id":115,"name":"here","minLevel":30,"showPic":"","showContent":"F","showType":"x"},
        "203":{"id":203,"name":"new","minLevel":30,"showPic":"","showContent":"","showType":""},
        "4":{"id":4,"name":"d","minLevel":40,"showPic":"","showContent":"D","showType":"x"},
        "5":{"id":5,"name":"c","minLevel":15,"showPic":"rw_kulou_hai","showContent":"C","showType":"x"},
        "19":{"id":19,"name":"e","minLevel":13,"showPic":"n_heishi","showContent":"E","showType":"x"}})");
    table("sysTiliLimit", R"({"9":{"tiliLimit":69},"12":{"tiliLimit":72}})");
    table("zhenrongCardlimit",
          R"({"1":{"level":10,"maxCardOn":4},"2":{"level":12,"maxCardOn":6},"3":{"level":11,"maxCardOn":5}})");
  }
  std::string values() {
    std::string all;
    for (auto* value : {"lv", "cardtop", "equiptop", "tilitop", "tili", "cardcount"})
      all += text(fmt::format("c{}BTF", value)) + ">" + text(fmt::format("n{}BTF", value)) + " ";
    return all;
  }
  std::string slots() {
    std::string all;
    for (int i = 1; i <= 3; ++i)
      all += !shown(fmt::format("item{}Nod", i))
                 ? "- "
                 : text(fmt::format("itName{}BTF", i)) +
                       (shown(fmt::format("itemFlag{}Spr", i)) ? "! " : text(fmt::format("itemBt{}BTF", i)) + " ");
    return all;
  }
};

TEST_F(LevelUpTest, ComparesAndLeadsToWhatOpened) {
  PlayerLevelUpResultMessage rise;
  rise.set_oldlevel(9);
  rise.set_nowlevel(12);
  rise.set_oldtili(0);
  rise.set_nowtili(72);
  hear(rise);
  EXPECT_EQ(values(), "9>12 9>12 9>12 69>72 0>72 0>6 ");
  EXPECT_EQ(slots(), "b! e13级开启 c15级开启 ");
  rise.set_nowlevel(13);
  hear(rise);  // while it is open
  EXPECT_EQ(text("nlvBTF"), "12");
  tap("yesMBn");
  EXPECT_EQ(text("nameTTF"), "b系统");
}

TEST_F(LevelUpTest, IsRefilledByResultsThatKnowLess) {
  gameUI().openOrGet<LevelUpPanel>().setData({.level = 12, .oldLevel = 11, .oldTili = 1, .tili = 2});
  gameUI().openOrGet<LevelUpPanel>().setData({.level = 41});
  EXPECT_EQ(values(), "9>41 9>41 9>41 69>0 40>40 0>6 ");
  PlayerLevelUpResultMessage rise;
  rise.set_nowlevel(41);
  rise.set_oldtili(8);
  rise.set_nowtili(100);
  hear(rise);  // knows what that result didn't
  rise.set_oldtili(100);
  rise.set_nowtili(101);
  hear(rise);  // one level more
  EXPECT_EQ(text("ctiliBTF") + text("ntiliBTF"), "8101");
  EXPECT_EQ(slots(), "- - - ");
  dataCenter().setRoleBaseInfo((role.set_level(41), role));  // has risen already
  gameUI().openOrGet<LevelUpPanel>().setData({.level = 41});
  EXPECT_EQ(text("clvBTF"), "40");
}

TEST_F(LevelUpTest, AnnouncesWhatOnlyTheServerKnows) {
  gameUI().openOrGet<LevelUpPanel>().setData({.level = 30, .oldLevel = 29});
  EXPECT_EQ(slots(), "d40级开启 - - ");
  tap("yesMBn");
  EXPECT_EQ(text("nameTTF"), "new系统");
  EXPECT_FALSE(shown("goMBn"));
}

TEST_F(LevelUpTest, NamesWhatOneEditionHasAlone) {
  const int before = std::exchange(build().GAME_NUM, GAME_NUM_VESTRIN);
  gameUI().openOrGet<LevelUpPanel>().setData({.level = 30, .oldLevel = 29});
  build().GAME_NUM = before;
  EXPECT_EQ(slots(), "here! d40级开启 - ");
}

TEST_F(LevelUpTest, HoldsTheResultOfAStageBack) {
  auto result = std::make_shared<FBOverResultMessage>();
  result->set_success(true);
  result->set_levelup(true);
  result->set_oldlevel(12);
  result->set_curlevel(13);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ResultPanel)).setData({result});
  pass(1);
  EXPECT_EQ(text("clvBTF") + text("nlvBTF"), "1213");
  EXPECT_FALSE(shown("starNod"));
  tap("yesMBn");
  pass(0.1);
  EXPECT_TRUE(shown("starNod"));
}

// The player's page

TEST_F(PlayerTest, ThePageFollowsThePlayer) {
  table("playerLevelUp", R"({"9":{"exp":100},"10":{"exp":250},"11":{"exp":500}})");
  role.set_exp(42);
  dataCenter().setRoleBaseInfo(role);
  gameUI().add(kCCB_PersonInfoPanel);
  EXPECT_EQ(text("expBTF"), "42/150");
  EXPECT_FALSE(shown("juntuanNod"));
  role.set_level(11);
  role.set_gonghuiid(1024);
  role.set_gonghuiname("瘸腿海鸥");
  dataCenter().setRoleBaseInfo(role);
  EXPECT_EQ(text("expBTF"), "42/0");
  EXPECT_EQ(text("juntuannameBTF"), "瘸腿海鸥");
  connect();
  tap("tuichuMBn");
  tap("确定");
  EXPECT_EQ(sent<GHQuitRequestMessage>()->ghid(), 1024);
  hear(GHQuitResultMessage());
  hear(ChooseHeadImageResultMessage());  // the record changes once more
  EXPECT_FALSE(shown("juntuanNod"));
}

TEST_F(PlayerTest, ANameGoesToTheServerAsTyped) {
  table("maskDict", R"([{"maskWord":"kraken"}])");
  connect();
  gameUI().add(kCCB_ChangeNamePanel);
  auto& box = dynamic_cast<EditBox&>(*shown("account"));
  box.setText("my kraken");
  tap("quedingMBn");
  EXPECT_TRUE(shown("内容中包含敏感词，请重新输入！"));
  tap("确定");
  RandomNameResultMessage drawn;
  drawn.set_name("听潮的水手");
  tap("randomMBn");
  answer(drawn);
  EXPECT_EQ(box.text(), "听潮的水手");
  tap("quedingMBn");
  EXPECT_EQ(sent<ChangePlayerNameRequestMessage>()->newname(), "听潮的水手");
  hear(ErrorMessage());  // refused
  EXPECT_TRUE(shown("account"));
  answer(ChangePlayerNameResultMessage());
  EXPECT_FALSE(shown("account"));
}

TEST_F(PlayerTest, PortraitsAreBasicOnesAndThoseOfPurpleHeroes) {
  table("cardInfo", R"({"10000001":{"id":10000001,"basicImage":1,"resourceID":"10000001","colorID":2,"cardName":"a"},
                        "10000002":{"id":10000002,"basicImage":0,"resourceID":"10000002","colorID":3,"cardName":"b"},
                        "10000003":{"id":10000003,"basicImage":1,"resourceID":"10000003","colorID":2,"cardName":"c"}})");
  CardBag bag;
  for (int color : {3, 4, 6}) {
    auto card = std::make_shared<OneCardItem>();
    card->set_cardid(10000002);
    card->set_colorid(color);
    bag.push_back(card);
  }
  dataCenter().setCardBagData(bag);
  connect();
  gameUI().add(kCCB_PlayerHeadPanel);
  auto& list = dynamic_cast<ListView&>(*shown("listNod"));
  ASSERT_EQ(list.count(), 4);  // two headings, a row for each kind
  const auto place = [&](int row, const char* head) {
    const Rect box = list.row(row)->find(head)->screenBox();
    return Point{box.x + box.width / 2, box.y + box.height / 2};
  };
  const Point on = place(1, "2");
  director.touches.began(on);
  director.touches.moved({on.x, on.y + 16});  // scrolls
  director.touches.ended(on);
  director.step(0);
  tap(place(3, "2"));
  const auto hero = sent<ChooseHeadImageRequestMessage>();
  EXPECT_EQ(std::pair(hero->type(), hero->cardid()), std::pair(1, 10000002));
  answer(ChooseHeadImageResultMessage());
  EXPECT_FALSE(shown("listNod"));
}

TEST_F(PlayerTest, TheSoundStaysAsItWasSwitched) {
  gameUI().add(kCCB_SystemSetPanel);
  EXPECT_TRUE(shown("labaSpr"));
  tap("voicesetMBn");
  EXPECT_TRUE(shown("labagraySpr") && !shown("labaSpr"));
  EXPECT_EQ(localStorage().getStringForKey("open_sound"), "close");
  EXPECT_FALSE(shown("changeAcMBn"));
  gameUI().removeNow(kCCB_SystemSetPanel);
  buildFor({.CONS_CHANNEL_NAME = "android_ves_quick"});
  gameUI().add(kCCB_SystemSetPanel);
  EXPECT_TRUE(shown("labagraySpr") && shown("changeAcMBn"));
  gameUI().removeNow(kCCB_SystemSetPanel);
  build().quickChannelID = "14";
  channel() = Channel(build());
  gameUI().add(kCCB_SystemSetPanel);
  EXPECT_FALSE(shown("changeAcMBn"));
}

TEST_F(PlayerTest, SomeCodesBelongToOtherChannels) {
  table("exchangeCode", R"({"12":{"channel":"android_360,'ios_pp'"},"13":{"channel":","},"14":{}})");
  connect();
  const struct {
    int edition;
    std::string_view channel;
    const char* code;
    bool passes;
  } cases[] = {{1, "android", "gift012x", true}, {2, "android", "gift012x", false}, {2, "ios_pp", "gift012x", true},
               {2, "android", "gift013", true},  {2, "android", "gift014", true},   {2, "android", "gift099", true},
               {2, "android", "gi12", true},     {2, "android", "giftabc", true},   {2, "android", "gift12", false}};
  for (auto& c : cases) {
    SCOPED_TRACE(fmt::format("{} on {}", c.code, c.channel));
    buildFor({.CONS_CHANNEL_NAME = std::string(c.channel), .GAME_NUM = c.edition});
    gameUI().add(kCCB_ExchangePanel);
    dynamic_cast<EditBox&>(*shown("codeInput")).setText(c.code);
    dynamic_cast<Button&>(*shown("quedingMBn")).tap();
    EXPECT_EQ(shown("兑换失败！该兑换码只能在特定渠道使用，如有疑问请联系VES客服！") == nullptr, c.passes);
    if (c.passes) {
      EXPECT_EQ(sent<ExchangeCodeRequestMessage>()->code(), c.code);
      answer(ErrorMessage());
    } else {
      tap("确定");
    }
    gameUI().removeNow(kCCB_ExchangePanel);
  }
}

TEST_F(PlayerTest, AGiftIsListedAndABadCodeSaysSo) {
  connect();
  gameUI().add(kCCB_ExchangePanel);
  ExchangeCodeResultMessage gift;
  const auto redeem = [&] {
    dynamic_cast<EditBox&>(*shown("codeInput")).setText("gift");
    dynamic_cast<Button&>(*shown("quedingMBn")).tap();
    answer(gift);
  };
  gift.set_ret(1);
  redeem();
  EXPECT_TRUE(shown("兑换码无效"));
  tap("确定");
  gift.set_ret(0);
  for (int id : {10410001, 10300001, 99}) {
    auto& item = *gift.add_items();
    item.set_itemid(id);
    item.set_itemnum(id % 100 * 1000000);
  }
  redeem();
  redeem();
  EXPECT_EQ(dynamic_cast<ListView&>(*shown("listNod")).count(), 3);
  EXPECT_TRUE(shown("X1000000"));
  EXPECT_FALSE(gameUI().get(kCCB_DrawCardAwardPeoPanel));

  for (int hero : {10000001, 10000002}) gift.add_items()->set_itemid(hero);
  redeem();
  EXPECT_EQ(text("cardnameBTF"), std::string(config().cardinfo()[10000002].text("cardName")));  // the last one alone
}

// News

TEST_F(PlayerTest, AnAnnouncementRefillsTheOpenOne) {
  GuideGonggaoResultMessage news;
  hear(news);
  EXPECT_FALSE(gameUI().get(kCCB_NoticePanel));
  for (auto* msg : {"[b]one", "two", ""}) {
    news.set_msg(msg);
    hear(news);
    EXPECT_TRUE(shown(*msg ? msg : "two")) << msg;
  }
}

TEST_F(PlayerTest, NoticesAreReadAsTheyMustBeWritten) {
  using Runs = std::vector<NoticeRun>;
  const struct {
    const char* text;
    std::optional<Runs> runs;
  } cases[] = {
      {"[color=FF0000]a[/color][color=00ff00]b[/color]", Runs{{"a", "FF0000"}, {"b", "00ff00"}}},
      {"before[color=FF0000]a[/color]after", Runs{{"a", "FF0000"}}},
      {"[color=FF0000]a[/color]between[color=00ff00]b[/color]", {}},
      {"[color=FF0000][/color]", {}},
      {"[color=FF0000]a[b]c[/color]", {}},
      {"[color=123]a[/color]", Runs{{"a", "123"}}},
      {"[color=FF0000", Runs{}},
      {"]][[", Runs{}},
      {"plain", Runs{}},
      {"[]x[/]", Runs{{"x", ""}}},
  };
  for (auto& c : cases) EXPECT_EQ(readNotice(c.text), c.runs) << c.text;
}

std::string notice(const std::string& text) { return "[color=FFFFFF]" + text + "[/color]"; }

TEST_F(PlayerTest, NoticesScrollOneAfterTheOther) {
  auto& queue = dataCenter().notifications();
  queue = {notice("first"), notice(""), "a[color=1]b[/color]c[color=1]", notice("second")};
  showNotices();
  ASSERT_TRUE(shown("first"));
  const double crossing = (640 + shown("first")->width()) * 0.015;
  EXPECT_FALSE(blocked());
  TalkResultMessage talk;
  auto& urgent = *talk.add_msgitem();
  urgent.set_type(4);
  urgent.set_msg(notice("urgent"));
  urgent.set_isinsertbefore(1);
  urgent.set_repeatednum(2);
  talk.add_msgitem()->set_type(1);
  hear(talk);
  pass(crossing - 0.2);
  EXPECT_TRUE(shown("first"));
  pass(0.3);
  EXPECT_TRUE(shown("urgent") && !shown("first"));
  EXPECT_EQ(queue.front(), notice("urgent"));
  pass(12);
  EXPECT_TRUE(shown("urgent"));  // the other copy
  pass(10);
  EXPECT_TRUE(shown("second"));
  pass(12);
  EXPECT_TRUE(shown("urgent"));  // and once more at the end
  pass(12);
  EXPECT_TRUE(queue.empty());
  EXPECT_FALSE(gameUI().get(kCCB_NotificationPanel));
}

}  // namespace
