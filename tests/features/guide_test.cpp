// The story box, the talks that introduce a system, a new role's first fight, and the steps after it.
#include "fixture.h"

#include <gmock/gmock.h>

#include "fight.pb.h"
#include "fight_keys.h"
#include "guide.pb.h"
#include "guide/FubenDialogPanel.h"
#include "guide/GuideClr.h"
#include "guide/NewSystemOpen.h"
#include "guide/keys.h"
#include "guide/steps.h"
#include "heroes/keys.h"
#include "item.pb.h"
#include "mail/keys.h"
#include "page.h"
#include "raise/keys.h"
#include "stages/keys.h"
#include "talk.pb.h"
#include "ui_keys.h"

namespace {

struct Plain : BasePanel {
  explicit Plain(Layout& layout) : BasePanel(layout) {}
  void didFinishLaunching() override { ++started; }
  int started = 0;
};

class Steps : public RoomTest {
 protected:
  ~Steps() override { gameUI().clear(true); }  // screens tell the guide that they close
  // All modules are done but these.
  void modules(const std::vector<int>& undone) {
    auto guide = std::make_shared<GuideStateResultMessage>();
    for (int i = 1; i <= 43; ++i) {
      guide->add_moduleid(100 + i);
      guide->add_modulestate(std::ranges::count(undone, i) ? 0 : 1);
    }
    dataCenter().setGuideData(guide);
  }
};

class Guide : public Steps {
 protected:
  Guide() {
    screen<Plain>(kCCB_MailPanel, "<layout/>");
    screen<Plain>(kCCB_DrawCardItem, "<layout/>");
  }
  static Row talk(int id) { return config().fbTalkInfo()[id]; }
  bool telling() const { return gameUI().get(kCCB_FubenDialogPanel); }
  void tapOn(int lines) {
    for (int i = 0; i < lines; ++i) {
      pass(4);
      tap(Point{320, 500});
    }
    for (int i = 0; i < 5 && telling(); ++i) pass(0.1);  // the box takes a moment to go
  }
};

TEST_F(Guide, ATalkIsTypedLineByLineAndCantBeHurried) {
  table("fbTalkInfo", R"({"1":{"talkItems":[
    {"order":3,"speaker":10000001,"voice":"","pos":2,"content":"三"},
    {"order":1,"speaker":10000002,"voice":"","pos":1,"content":"一二三四五"},
    {"order":2,"speaker":10000001,"voice":"","pos":4,"content":"二"},
    {"order":5,"speaker":10000001,"voice":"","pos":4,"content":"never"}]}})");
  int over = 0;
  ASSERT_TRUE(::tell({talk(1), [&] { ++over; }}));
  EXPECT_FALSE(::tell({talk(1), [&] { over += 100; }}));
  pass(0.1);
  EXPECT_EQ(text("leftConTTF"), "一二");  // whole characters
  tap(Point{320, 500});
  pass(0.3);
  EXPECT_EQ(text("leftConTTF"), "一二三四五");
  EXPECT_EQ(text("leftNameTTF"), config().cardinfo()[10000002].text("cardName"));
  tap(Point{320, 500});
  pass(0.2);
  EXPECT_EQ(text("leftCon2TTF"), "二");
  EXPECT_FALSE(shown("leftConTTF"));
  tap(Point{320, 500});
  pass(0.2);
  EXPECT_EQ(text("rightConTTF"), "三");
  EXPECT_EQ(over, 0);
  tap(Point{320, 500});  // the fourth is missing: it ends there
  tap(Point{320, 500});
  EXPECT_TRUE(telling());
  pass(0.4);
  EXPECT_EQ(over, 1);
  EXPECT_FALSE(telling());
  EXPECT_FALSE(::tell({talk(2)}));
}

TEST_F(Guide, AScreenStartsAfterItsFirstTalkWhichIsReportedOnce) {
  modules({17, 30});
  connect();
  auto& mail = dynamic_cast<Plain&>(gameUI().add(kCCB_MailPanel));
  EXPECT_TRUE(telling());
  const auto done = sent<GuideDoneRequestMessage>();
  ASSERT_TRUE(done);
  EXPECT_EQ(done->moduleid(), 117);
  hear(GuideDoneResultMessage());
  EXPECT_TRUE(sent<GuideStateRequestMessage>());
  pass(11);  // the requests are given up
  EXPECT_EQ(mail.started, 0);
  tapOn(int(talk(config().sysOpen()[11].num("talkID")).rows("talkItems").size()));
  EXPECT_EQ(mail.started, 1);

  modules({2, 30});  // the tutorial comes through the draws first
  EXPECT_EQ(dynamic_cast<Plain&>(gameUI().add(kCCB_DrawCardItem)).started, 1);
  EXPECT_FALSE(telling());
  gameUI().removeNow(kCCB_DrawCardItem);

  modules({30});
  ASSERT_TRUE(::tell({talk(30000019)}));  // another story is being told: this one waits for the next visit
  EXPECT_EQ(dynamic_cast<Plain&>(gameUI().add(kCCB_DrawCardItem)).started, 1);
  client.send(GuideRedRequestMessage());
  EXPECT_EQ(next().id, messageId<GuideRedRequestMessage>());
}

TEST_F(Guide, AStageTalksBeforeItsLastWave) {
  EXPECT_TRUE(battleHandler().showTalk(talk(10700008)));
  EXPECT_FALSE(battleHandler().showTalk(talk(10700108)));  // that fight begins at once
  EXPECT_TRUE(telling());
}

TEST_F(Guide, AScreenThatIsGoneIsNotStartedByItsTalk) {
  modules({17});
  gameUI().add(kCCB_MailPanel);
  gameUI().removeNow(kCCB_MailPanel);
  tapOn(9);
  EXPECT_FALSE(telling());
}

// The answer to a new role's name, and what comes after it.
struct FirstFight : Guide {
  FirstFight() {
    modules({});
    connect();
    peer.tell(ChoosePlayerResultMessage());
    EXPECT_TRUE(sent<GuideFirstFightRequestMessage>());
    EXPECT_EQ(battleHandler().mode(), kBattle_Guide);
    EXPECT_TRUE(battleHandler().isInBattleGuide());
  }
  void expectMain() {
    EXPECT_TRUE(sent<LoadPlayerRequestMessage>());
    EXPECT_EQ(battleHandler().mode(), kBattle_Null);
    LoadPlayerResultMessage player;
    *player.mutable_rolebaseinfo() = role;
    hear(player);
    EXPECT_TRUE(gameUI().get(kCCB_MainPanel));
  }
};

TEST_F(FirstFight, LiesBetweenTwoTalks) {
  hear(FightRecordResult());  // nobody fights: it is over at once
  ASSERT_TRUE(until([&] { return telling(); }));
  EXPECT_FALSE(battleHandler().isInBattleGuide());
  tapOn(int(talk(20000001).rows("talkItems").size()));
  EXPECT_FALSE(telling());
  pass(5);
  ASSERT_TRUE(telling());
  tapOn(int(talk(20000002).rows("talkItems").size()));
  EXPECT_TRUE(gameUI().get(kCCB_SmallLoading2));
  EXPECT_TRUE(battleHandler().isInBattle());
  pass(0.3);
  EXPECT_FALSE(battleHandler().isInBattle());
  expectMain();
}

TEST_F(FirstFight, TakesItsTalkAlongWhenTheLinkIsLost) {
  hear(FightRecordResult());
  ASSERT_TRUE(until([&] { return telling(); }));
  client.showDisconnectDialog();
  EXPECT_FALSE(telling());
  EXPECT_TRUE(gameUI().get(kCCB_MainPanel));
}

TEST_F(FirstFight, IsDoneWithoutWhenTheServerRefusesIt) {
  hear(ErrorMessage());
  expectMain();
}

TEST_F(FirstFight, IsDoneWithoutWhenNothingComes) {
  pass(11);
  expectMain();
}

TEST_F(Guide, TheBannerLeadsToTheNewSystem) {
  const struct {
    int system;
    const char *name, *says, *picture;
    bool leads;
  } cases[] = {{2, "保卫公主", "保卫公主系统", "n_baoweigongzhu.png", true},
               {30, "x", "每日任务系统", "n_renwu.png", true},
               {28, "x", "邮箱系统", "n_youxiang.png", true},
               {33, "x", "工厂夺宝系统", "n_duobao.png", true},
               {19, "黑市", "黑市系统", "n_heishi.png", false},
               {21, "精灵龙穴", "精灵龙穴系统", "rw_jingling_longxue.png", true},
               {77, "新事", "新事系统", "sign_lucky.png", true}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.system);
    gameUI().add<NewSystemOpen>(kUIDepth_highAlert + 1).setData(c.system, c.name);
    EXPECT_EQ(text("nameTTF"), c.says);
    EXPECT_EQ(dynamic_cast<Sprite&>(*shown("systemSpr")).frameName(), c.picture);
    EXPECT_EQ(shown("goMBn") != nullptr, c.leads);
    tap(c.leads ? "goMBn" : "closeMBn");
    EXPECT_FALSE(shown("systemSpr"));
    gameUI().removeNow(kCCB_NewSystemOpen);
  }
}

using G = GuideClr;
using Flags = std::vector<std::pair<GuideStep::Guide, int>>;

// Several guides may be due at once; who goes first, and what the others do meanwhile.
TEST_F(Steps, OneGuideAtATimeShowsItsNextOne) {
  const struct {
    const char* what;
    std::vector<int> undone;
    Flags before;
    Key opens;
    Flags after;
    const char* spot;
  } cases[] = {
      {"the first step is of both draws",
       {2, 3},
       {},
       kCCB_MainPanel,
       {{&G::drawCardOneFlag, 1}, {&G::drawCardTwoFlag, 1}},
       "drawCardMBn"},
      {"the first draw comes first",
       {2, 3},
       {{&G::drawCardOneFlag, 1}, {&G::drawCardTwoFlag, 1}},
       kCCB_DrawCardItem,
       {{&G::drawCardOneFlag, 2}, {&G::drawCardTwoFlag, 1}},
       "leftMBn"},
      {"then the second",
       {3},
       {{&G::drawCardOneFlag, 5}, {&G::drawCardTwoFlag, 1}},
       kCCB_DrawCardItem,
       {{&G::drawCardOneFlag, 5}, {&G::drawCardTwoFlag, 2}},
       "rightMBn"},
      {"whoever stands at the chests isn't led there",
       {3},
       {{&G::drawCardTwoFlag, 0}},
       kCCB_DrawCardItem,
       {{&G::drawCardTwoFlag, 2}},
       "rightMBn"},
      {"at home a guide begins anew", {37, 38}, {{&G::fubenFlag, 5}}, kCCB_MainPanel, {{&G::fubenFlag, 1}}, "fubenMBn"},
      {"the next is due when the first is done", {38, 39}, {}, kCCB_MainPanel, {{&G::cardLevelUpFlag, 1}}, "cardsMBn"},
      {"the third fight waits until the hero has risen",
       {},
       {{&G::stageUpFlag, 3}, {&G::thirdFightFlag, 2}},
       kCCB_FubenInfoPanel,
       {{&G::stageUpFlag, 3}, {&G::thirdFightFlag, 2}},
       ""},
      {"the first fight, long over, leaves the third its spotlight",
       {},
       {{&G::fubenFlag, 8}, {&G::thirdFightFlag, 2}},
       kCCB_FubenInfoPanel,
       {{&G::fubenFlag, 8}, {&G::thirdFightFlag, 3}},
       "fightMBn"},
      {"a won fight that has opened nothing holds up nobody",
       {40},
       {{&G::secondFightFlag, 4}},
       kCCB_FubenItem,
       {{&G::secondFightFlag, -1}, {&G::stageUpFlag, 0}},
       ""},
      {"a lost one is fought again",
       {39, 40},
       {{&G::secondFightFlag, 4}},
       kCCB_FubenItem,
       {{&G::secondFightFlag, 4}},
       ""},
      {"a third fight that was left is fought again, too",
       {41},
       {{&G::thirdFightFlag, 4}},
       kCCB_MainPanel,
       {{&G::thirdFightFlag, 1}},
       "fubenMBn"},
      {"at home the way home is no longer needed",
       {41},
       {{&G::cardLevelUpFlag, 4}, {&G::stageUpFlag, 6}},
       kCCB_MainPanel,
       {{&G::cardLevelUpFlag, -1}, {&G::stageUpFlag, -1}, {&G::thirdFightFlag, 1}},
       "fubenMBn"},
      {"a step waits for its screen",
       {},
       {{&G::strengthEquipFlag, 2}},
       kCCB_BeibaoItem,
       {{&G::strengthEquipFlag, 2}},
       ""},
  };
  auto& guide = room<GuideClr>();
  for (auto& c : cases) {
    SCOPED_TRACE(c.what);
    gameUI().clear(true);
    for (auto& step : guideSteps()) guide.*step.guide = -1;
    modules(c.undone);
    for (auto& [flag, value] : c.before) guide.*flag = value;
    gameUI().add(c.opens);
    for (auto& [flag, value] : c.after) EXPECT_EQ(guide.*flag, value);
    ASSERT_EQ(guide.isPointing(), *c.spot != 0);
    if (!*c.spot) continue;
    const Rect spot = shown("spotNod")->screenBox();
    EXPECT_TRUE(
        at(c.opens).node().find(c.spot)->screenBox().contains({spot.x + spot.width / 2, spot.y + spot.height / 2}));
  }
}

TEST_F(Steps, TheLaterGuidesAreArmedOneByOne) {
  auto& guide = room<GuideClr>();
  modules({40, 41});
  EXPECT_EQ(guide.stageUpFlag, 0);
  EXPECT_EQ(guide.thirdFightFlag, -1);
  guide.stageUpFlag = 3;
  modules({40, 41});
  EXPECT_EQ(guide.stageUpFlag, 3);
  EXPECT_EQ(guide.thirdFightFlag, 0);
}

TEST_F(Steps, TheWayHomeFromTheFirstDrawLeadsToTheSecond) {
  auto& guide = room<GuideClr>();
  auto& hub = dynamic_cast<BaseItem&>(gameUI().add(kCCB_DrawCardItem));
  guide.drawCardOneFlag = 3;
  guide.drawCardTwoFlag = 1;
  gameUI().add(kCCB_PeopleInfoPanel);
  EXPECT_EQ(guide.drawCardOneFlag, 4);
  hub.onShouye();
  EXPECT_TRUE(hub.node().visible());
  EXPECT_EQ(guide.drawCardTwoFlag, 2);
}

TEST_F(Steps, WhoeverClosesTheLastPageIsLedOn) {
  modules({41});
  gameUI().add(kCCB_MainPanel);
  gameUI().removeNow(kCCB_NewbieGuidePanel);
  gameUI().add(kCCB_StrategyPanel).close();
  pass(0.2);
  EXPECT_TRUE(room<GuideClr>().isPointing());
}

struct Dialog : BasePanel {
  using BasePanel::BasePanel;
};

TEST_F(Steps, AStepThatTurnsOutToBeDoneIsPassed) {
  screen<Dialog>(kCCB_CardLevelUpPanel, R"(<layout><button name="itemFUp1Spr" frame="button_gold.png"/>
      <button name="closeMBn" frame="close.png" x="320" y="370"/></layout>)");
  ItemBagQueryResultMessage bag;
  auto& soup = *bag.add_items();
  soup.set_itemid(10300004);
  soup.set_itemnum(1);
  dataCenter().setBaoguoData(bag.items());
  auto& guide = room<GuideClr>();
  guide.cardLevelUpFlag = 2;
  gameUI().add(kCCB_CardLevelUpPanel);
  pass(1);
  EXPECT_EQ(guide.cardLevelUpFlag, 3);
  dataCenter().setBaoguoData(ItemBagQueryResultMessage().items());
  pass(1);
  EXPECT_EQ(guide.cardLevelUpFlag, 4);
  EXPECT_TRUE(guide.isPointing());
}

struct TwoButtons : BasePanel {
  explicit TwoButtons(Layout& layout) : BasePanel(layout) {
    for (auto* name : {"jhMBn", "closeMBn"}) button(name, [this, name] { tapped += name; });
  }
  std::string tapped;
};

TEST_F(Steps, ThePlayerCanTapTheControlAloneUnlessItIsOutOfOrder) {
  screen<TwoButtons>(kCCB_ShengPinPanel, R"(<layout><button name="jhMBn" frame="button_gold.png" x="320" y="300"/>
      <button name="closeMBn" frame="close.png" x="320" y="370"/></layout>)");  // in the hole, too
  auto& guide = room<GuideClr>();
  auto& panel = dynamic_cast<TwoButtons&>(gameUI().add(kCCB_ShengPinPanel));
  guide.stageUpFlag = 3;
  guide.showGuide();
  tap(Point{320, 370});
  EXPECT_EQ(panel.tapped, "");
  tap(Point{320, 300});
  EXPECT_EQ(panel.tapped, "jhMBn");

  panel.ui.get<Button>("jhMBn").setEnabled(false);
  guide.stageUpFlag = 3;
  guide.showGuide();
  pass(2);
  EXPECT_FALSE(guide.isPointing());
  EXPECT_THAT(logging::recent(), testing::Contains(testing::HasSubstr("jhMBn of ShengPinPanel")));
  tap(Point{320, 370});
  EXPECT_EQ(panel.tapped, "jhMBncloseMBn");
}

}  // namespace
