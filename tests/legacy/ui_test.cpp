// Older parts of screens: guide steps, framed text, paged cells, tooltips.
#include "../features/fixture.h"
#include "TipLabelPanel.h"
#include "fight_keys.h"
#include "framed_text.h"
#include "guide_steps.h"
#include "item_tip.h"
#include "old_boxes.h"
#include "paged_scroll.h"
#include "ui_keys.h"

using namespace legacy;
using testing::ElementsAre;

namespace {

TEST(GuideSteps, FollowEachOther) {
  EXPECT_THAT(guideChain(SKILL_OPEN), ElementsAre(2, 201, 202));
  EXPECT_THAT(guideChain(EQUIP_OPEN), ElementsAre(3, 301, 302));
  EXPECT_THAT(guideChain(TASK_GUIDE_HEAD_TYPE), ElementsAre(4, 401));
  EXPECT_THAT(guideChain(5), ElementsAre(5, 501));
  EXPECT_THAT(guideChain(EQUIP_ONE_KEY), ElementsAre(1));
  EXPECT_TRUE(guideChain(TASK_GUIDE_CLOSE_TYPE).empty());
}

struct OldUi : RoomTest {};

TEST_F(OldUi, EachKindOfBoxAnswersInItsWay) {
  const struct {
    PopKind kind;
    const char *text, *shows, *answers;
  } cases[] = {{PopKind::buyStamina, "体力不足,买吗？", "体力不足\n买吗？", "yes no "},
               {PopKind::second, "走吗,现在？", "走吗,现在？", "yes no "},
               {PopKind::tells, "到了", "到了", ""},
               {PopKind::extraStamina, "体力满了,用吗？", "体力满了\n用吗？", "no "}};
  for (auto& c : cases) {
    std::string answers;
    for (auto* button : {"sureMBn", "cancelMBn"}) {
      popup(c.text, c.kind, false, [&](bool yes) { answers += yes ? "yes " : "no "; });
      director.step(0.05);
      EXPECT_TRUE(shown(c.shows)) << c.text;
      tap(button);
      director.step(0.05);
    }
    EXPECT_EQ(answers, c.answers) << c.text;
  }
}

TEST_F(OldUi, TheBlackMarketHasFourAnswers) {
  std::string chosen;
  std::vector<AlertButton> answers;
  for (auto* one : {"不买", "一个", "两个", "全部"})
    answers.push_back({one, [&, one](auto& box) {
                         chosen = one;
                         box.close();
                       }});
  createHeishiSimpleAlert("要几个？", answers);
  pass(0.5);
  tap("全部");
  EXPECT_EQ(chosen, "全部");
}

TEST_F(OldUi, NoticesTakeTurns) {
  FlashNotice notices;
  for (auto* text : {"一", "二"}) notices.push(text);
  pass(1.1);
  EXPECT_TRUE(shown("一"));
  EXPECT_FALSE(shown("二"));
  pass(1);
  EXPECT_TRUE(shown("二"));
}

TEST_F(OldUi, AllScreensCloseButThese) {
  for (auto key : {TipLabelPanel::key, Key("JuqingduihuaPanel"), kCCB_SystemSetPanel}) gameUI().add(key);
  clearBeyond({TipLabelPanel::key});
  director.step(0.05);
  EXPECT_THAT(open(), ElementsAre(TipLabelPanel::key));
}

TEST_F(OldUi, AHintIsGivenOnce) {
  GuideHints hints;
  auto control = std::make_shared<Button>("button_gold.png");
  gameUI().addChild(control);
  for (int start : {-1, 0, 1}) {
    hints.equipQhFlag = start;
    hints.showQhEquipGuide(control);
    EXPECT_EQ(gameUI().get(kCCB_NewbieGuidePanel) != nullptr, start == 0);
    gameUI().removeNow(kCCB_NewbieGuidePanel);
  }
}

TEST_F(OldUi, ATutorialsBoxGoesAtATouch) {
  setDialog("起锚！", "center");
  director.step(0.05);
  EXPECT_TRUE(shown("起锚！"));
  tap(Point{300, 100});
  EXPECT_FALSE(shown("起锚！"));
}

TEST_F(OldUi, FramedTextFlowsOverItsLines) {
  FrameRichLabel line(300, 30);
  EXPECT_EQ(line.getHeight(), -30);
  std::vector<int> touched;
  line.pushItem("短", Format_Text);
  line.pushItem(
      "很长的名字", Format_Name, [&](int tag) { touched.push_back(tag); }, 7);
  EXPECT_EQ(line.getHeight(), -30);
  line.pushItem("这是一段很长很长很长很长很长很长很长很长很长很长的话", Format_Text);
  EXPECT_LT(line.getHeight(), -60);
  std::string all;
  for (auto& row : line.frame()->children())
    for (auto& part : row->children())
      if (auto* label = dynamic_cast<Label*>(part.get())) all += label->text();
  EXPECT_EQ(all, "短很长的名字这是一段很长很长很长很长很长很长很长很长很长很长的话");
  gameUI().addChild(line.frame());
  line.frame()->setPosition(100, 500);
  tap("很长的名字");
  EXPECT_THAT(touched, ElementsAre(7));
}

TEST_F(OldUi, ARunOfATextHearsItsTap) {
  constexpr auto text = "[color=ff0000]红帆[/color][color=00ff00]绿旗[/color]";
  auto label = std::make_shared<RichLabel>(text, 700.f);
  std::string tapped;
  setClilckEventListener(*label, text, [&](const RichRun& run) { tapped += run.text; });
  gameUI().addChild(label);
  label->setPosition(100, 500);
  tap("绿旗");
  EXPECT_EQ(tapped, "绿旗");
}

TEST_F(OldUi, ATallItemPushesTheNextLineDown) {
  FrameRichLabel lines(200, 30);
  Formatter large = Format_Text;
  large.size = 60;
  lines.pushItem("大", large);
  const float first = lines.getHeight();
  EXPECT_LT(first, -50);
  lines.pushItem("这一行不够长所以换行了", Format_Text);
  EXPECT_FLOAT_EQ(lines.getHeight(), first - 30);
  FrameRichLabel narrow(5);  // than a character: one on each line
  narrow.pushItem("一二三", Format_Text);
  EXPECT_EQ(narrow.lineHeights().size(), 3u);
}

struct NotedCell : ScrollViewCell {
  std::string did;
  NotedCell() : ScrollViewCell(Size{100, 100}) {}
  void onTouch(Phase phase, Point) override { did += "bmec"[int(phase)]; }
  void onTap(Point) override { did += "t"; }
};

TEST_F(OldUi, PagesComeToRestOnACell) {
  PageControl pages({0, 0, 100, 100}, PageControl::DIRECTION_HORIZONTAL);
  EXPECT_EQ(pages.getCurrentIndex(), 0);
  std::vector<std::shared_ptr<NotedCell>> cells;
  for (int i = 0; i < 3; ++i) pages.addCell(cells.emplace_back(std::make_shared<NotedCell>()));
  const struct {
    float from, to;
    int cell;
  } drags[] = {{0, -140, 2}, {0, -160, 3}, {0, -40, 1}, {0, 500, 1}};
  for (auto& drag : drags) {
    pages.scrollToCell(1, false);
    pages.touchBegan({50, 50});
    pages.touchMoved({50 + drag.to, 50});
    pages.touchEnded({50 + drag.to, 50});
    EXPECT_EQ(pages.getCurrentIndex(), drag.cell) << drag.to;
  }
  pages.scrollToCell(3, false);
  EXPECT_EQ(pages.getView().x(), -200);
  pages.setContentOffset(-900, false);
  EXPECT_EQ(pages.getView().x(), -340);  // no farther than this
  cells[2]->did.clear();
  pages.touchBegan({50, 50});
  pages.touchMoved({89, 50});
  pages.touchEnded({89, 50});
  EXPECT_EQ(std::exchange(cells[2]->did, ""), "bmet");
  pages.touchBegan({50, 50});
  pages.touchMoved({90, 50});
  pages.touchCancelled();
  EXPECT_EQ(cells[2]->did, "bc");
  pages.removeCellAtIndex(3);
  EXPECT_EQ(pages.getCurrentIndex(), 2);
  pages.setCurrentIndex(2);
  pages.setClippingRect({-50, 0, 200, 100});  // its neighbours look in
  EXPECT_EQ(pages.toLocal(cells[1]->toScreen({})), Point());
}

TEST(TouchPriorities, GrowStronger) {
  TPController priorities;
  EXPECT_EQ(priorities.touchPriority(), -201);
  EXPECT_EQ(priorities.touchPriority(), -202);
  EXPECT_EQ(priorities.touchPriority(), -203);
  priorities.recoverTouchPriority();
  EXPECT_EQ(priorities.touchPriority(), -203);
}

TEST_F(OldUi, ATipLineGoesAfterFourSeconds) {
  for (int round = 0; round < 2; ++round) {
    gameUI().add<TipLabelPanel>().setTipData("起风了");
    pass(3.8);
    EXPECT_TRUE(shown("起风了"));
    pass(0.5);
    EXPECT_FALSE(gameUI().get(TipLabelPanel::key));
  }
}

Json item(const std::string& text) { return Json::parse(text).value(); }

TEST(ItemTips, TellWhatEachKindHas) {
  const OldTables tables;
  BagData bag;
  bag.init({item(R"({"tid":31100001,"quantity":3})")});
  const struct {
    const char* record;
    int mode;
    const char *outlet, *text, *caption;
  } cases[] = {
      {R"({"tid":31000001,"physical_attack":5,"addpa":2,"skill_attack":1})", 0, "property1TTF", "物理攻击：+7", ""},
      {R"({"tid":31000001,"physical_attack":5,"add_hp":90,"addhp":10})", 0, "property1TTF", "血量：+100", ""},
      {R"({"tid":31100001,"baoshiLevel":2,"baoshiName":"红宝石","gainName":"商店"})", 0, "tujingTTF", "商店", ""},
      {R"({"tid":31200001,"liBaoItemConfig":[{"itemID":31100001,"level":3,"itemName":"红宝石","itemNum":2}]})", 1,
       "halfInfo1TTF", "3级红宝石  2", "打开"},
      {R"({"tid":31400001,"usage":"可用于合成果实：苹果,梨"})", 0, "halfInfo2TTF", "梨", "寻路"},
      {R"({"tid":31400001})", 1, "halfInfo1TTF", "", ""},
      {R"({"tid":31800001,"baoshiFromID":31100001})", 1, "countTTF", "3/3", "制作"},
      {R"({"tid":32400001,"name":"体力","salePrice":7})", 1, "jiageTTF", "价格： 7晶币", "使用"},
      {R"({"tid":32400001,"name":"体力"})", 0, "guishiNameTTF", "体力", ""},
      {R"({"tid":33200001})", 2, "guishiNameTTF", "", "卸下"},
      {R"({"tid":33800001,"intelligence":4,"sunder_armor_attack":6})", 0, "attribute2TTF", "智力 +4", ""},
      {R"({"tid":11100001,"desc":"箱子"})", 1, "guoshiInfoTTF", "箱子  还差2场", "使用"},
  };
  for (auto& c : cases) {
    const ItemTip tip = tipOf(item(c.record), {.mode = c.mode, .extra = "还差2场"}, tables, bag);
    EXPECT_EQ(tip.text(c.outlet), c.text) << c.record;
    EXPECT_EQ(tip.caption, c.caption) << c.record;
  }
  EXPECT_TRUE(tipOf(item(R"({"tid":31700001})"), {}, tables, bag).layout.empty());
}

TEST_F(OldUi, ATooltipClosesAtATouchBesideItsButton) {
  struct Screens : TipScreens {
    std::string path;
    void findPath(int chapter, int stage, std::optional<int> fights) override {
      path = fmt::format("{} {} {}", chapter, stage, fights.value_or(-1));
    }
  } screens;
  const Json fruit = item(R"({"tid":31400001,"name":"苹果","dropPath":"3|12"})");
  auto tip = addShowTip(fruit, {.extra = "4"}, OldTables(), BagData(), screens);
  director.step(0.05);
  EXPECT_TRUE(shown("苹果"));
  tap("寻路");
  pass(0.2);
  EXPECT_EQ(screens.path, "3 12 4");
  EXPECT_FALSE(shown("苹果"));
  tip = addShowTip(fruit, {}, OldTables(), BagData(), screens);
  tap(Point{20, 20});
  EXPECT_FALSE(shown("苹果"));
}

}  // namespace
