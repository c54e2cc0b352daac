/*
 * Opens the help screens with texts of the test's own and moves through them as a player would.
 * The questions come from a table written before the panel is added, and taps lead between
 * sections and their parts. The rules are shown twice, to see that a box used again keeps nothing
 * of the longer text.
 */
#include "help_panels.h"

#include "fixture.h"
#include "ui_keys.h"

namespace {

struct Help : GameTest {};

TEST_F(Help, QuestionsOfAllSectionsCanBeReached) {
  table("faqConfig", R"({
    "1": {"title": "新手", "subTitleItems": [
      {"subTitle": "第一天", "subTitleId": 1, "faqItems": [{"question": "先做什么？", "answer": "出海。"}]},
      {"subTitle": "阵容", "subTitleId": 2, "faqItems": [{"question": "怎么排兵？", "answer": "前排挨打。"}]}]},
    "2": {"title": "装备", "subTitleItems": [
      {"subTitle": "强化", "subTitleId": 1, "faqItems": [{"question": "怎么强化？", "answer": "用金币。"}]}]}})");
  gameUI().add(kCCB_StrategyPanel);
  EXPECT_TRUE(shown("先做什么？"));
  tap("阵容");
  EXPECT_TRUE(shown("怎么排兵？"));
  // Inside a part the other sections are hidden, so the way to them leads back first.
  EXPECT_FALSE(shown("装备"));
  tap("返回");
  EXPECT_FALSE(shown("返回"));
  EXPECT_TRUE(shown("先做什么？"));
  tap("装备");
  EXPECT_TRUE(shown("用金币。"));
  tap("新手");
  EXPECT_TRUE(shown("先做什么？"));
}

TEST_F(Help, RulesScrollFromTheirBeginning) {
  std::string rules;
  for (int i = 0; i < 60; ++i) rules += "不许咬人。\n";
  ShuomingPanel::show(rules);
  auto& view = dynamic_cast<ScrollView&>(*shown("textScr"));
  EXPECT_GT(view.maxOffset(), 500);
  // Scrolled down on purpose: a short text shown at the old offset would lie out of sight.
  view.setOffset(300);
  ShuomingPanel::show("短");  // again, in the same box
  EXPECT_EQ(view.content().children().size(), 1u);
  EXPECT_EQ(view.offset(), 0);
  EXPECT_EQ(view.maxOffset(), 0);
}

}  // namespace
