// What a fight ends on, and the ways out of it.
#include "result.h"

#include "arena.pb.h"
#include "fight_keys.h"
#include "fixture.h"
#include "ui_keys.h"

namespace {

struct Result : ResultScreen {
  static constexpr Key key = kCCB_PvpResultPanel;
  // Closing takes 0.2 seconds, so a test has to let frames pass between the tap and what follows
  // it.
  explicit Result(Layout& layout) : ResultScreen(layout, {.popsIn = true, .leaves = 0.2}) {}
  void setData(const FightEnd& end) override {
    show(end, {.won = won,
               .stars = 3,
               .awards = std::vector<AwardView>(6, {10410001, 5}),
               .level = level,
               .exp = 90,
               .texts = {{"goldBTF", 12}}});
  }
  // Static because the interface creates the screen itself when the fight ends. Tests set both
  // before that, and the fixture resets them so that no value passes from one test to another.
  inline static bool won;
  inline static int level;
};

struct Results : BattleTest {
  Results() {
    Result::won = true;
    Result::level = 0;
    // The experience is cumulative: level 4 begins at 100 and level 5 at 300, so level 4 takes
    // 200. The player's own 50 counts within the level, which gives "50/200" and a bar at 25
    // percent.
    table("playerLevelUp", R"({"4": {"exp": 100}, "5": {"exp": 300}})");
    player(4, 50);
    screenClasses()[Result::key] = {"ResultPanel", [](Layout& l) { return std::make_shared<Result>(l); }};
  }
  // Hides the player() of BattleTest, whose second number is the vip level. Here it is the
  // experience.
  void player(int level, int exp) {
    RoleBaseInfo role;
    role.set_level(level);
    role.set_exp(exp);
    dataCenter().setRoleBaseInfo(role);
  }
  void fight(bool report = false) {
    Crew crew(everyKind);
    begin({.mode = kBattle_Pvp, .report = report}, {crew.meets(practice::strangers(crew.player, 1))});
  }
  // Plays a fight to its end and returns the screen it ended on. The interface owns that screen,
  // so the reference is good only while the screen is open.
  Result& end() {
    fight();
    toTheEnd();
    return dynamic_cast<Result&>(*gameUI().get(Result::key));
  }
};

TEST_F(Results, OfAWonFight) {
  auto& result = end();
  EXPECT_EQ(result.find("awardScr")->children().size(), 1u);
  pass(2);
  EXPECT_TRUE(shown("light1Spr"));
  EXPECT_TRUE(shown("50/200"));
  EXPECT_TRUE(shown("12"));
  EXPECT_EQ(result.ui.get<Bar>("progressSpr").percent(), 25);
  tap("数据");
  EXPECT_TRUE(gameUI().get(kCCB_SettlementPanel));
  gameUI().removeNow(kCCB_SettlementPanel);
  tap("回放");
  EXPECT_TRUE(battleHandler().playing()->isReplay());
}

TEST_F(Results, ShowTheLevelAfterTheFight) {
  player(3, 10);  // the player's own data come later
  // The screen must use the level and experience of the result, 4 and 90, and not the player's
  // stale 3 and 10.
  Result::level = 4;
  end();
  EXPECT_TRUE(shown("90/200"));
}

TEST_F(Results, LeadToTheServersAnswerOrHome) {
  screen<BasePanel>("PvpItem", "<layout/>");
  bool home = false;
  battleHandler().pages = {{kBattle_Pvp, [&](auto&) { home = true; }}};
  end();
  pass(3);
  tap("确定");
  // Two quick taps must send one question. Only after 4 seconds without an answer does the button
  // work again, and then it leads home without asking anew.
  tap("确定");  // acts once
  pass(4);
  EXPECT_EQ(count("ask"), 1);
  tap("确定");  // no answer came
  EXPECT_FALSE(home);
  pass(0.3);
  EXPECT_TRUE(home);
  EXPECT_EQ(events.back(), "clear");
  EXPECT_FALSE(gameUI().get(Result::key));
}

TEST_F(Results, AreCoveredUntilTheServersAnswer) {
  connect();
  end();
  pass(3);
  tap("确定");
  EXPECT_TRUE(gameUI().get(kCCB_SmallLoading2));
  EXPECT_TRUE(sent<ArenaQueryRequestMessage>());
  // Names the base class because the answer() of BattleTest hides this one.
  GameTest::answer(ArenaQueryResultMessage());
  EXPECT_FALSE(gameUI().get(kCCB_SmallLoading2));
}

TEST_F(Results, TheHighestLevelLeadsNowhere) {
  player(5, 1200);
  auto& result = end();
  // The table has no level 6, so there is nothing left to gain. The total is shown as 0 and the
  // bar is full.
  EXPECT_EQ(result.find<Label>("currentexpTTF")->text(), "1200/0");
  EXPECT_EQ(result.ui.get<Bar>("progressSpr").percent(), 100);
}

TEST_F(Results, OfALostFight) {
  Result::won = false;
  end();
  EXPECT_TRUE(shown("失败"));
  EXPECT_FALSE(shown("回放"));
  EXPECT_FALSE(shown("50/200"));
}

TEST_F(Results, AReportLeadsBackToItsList) {
  fight(true);
  returnToHub(kCCB_StrategyPanel, kCCB_ShuomingPanel);
  EXPECT_FALSE(battleHandler().isInBattle());
  EXPECT_TRUE(gameUI().get(kCCB_StrategyPanel));
  EXPECT_TRUE(gameUI().get(kCCB_ShuomingPanel));
}

// As whoever taps a reward in its result, and goes where more of it is found.
TEST_F(Results, WhoGoesElsewhereHasLeftTheFight) {
  for (const bool now : {false, true}) {
    end();
    // One way removes the screens at once, the other may need a few frames. The fight must be over
    // directly after either call; only the result screen is given 0.1 seconds.
    now ? gameUI().removeNowAllUIAndOpen(kCCB_StrategyPanel) : gameUI().removeAllUIAndOpen(kCCB_StrategyPanel);
    EXPECT_FALSE(battleHandler().isInBattle());
    pass(0.1);
    EXPECT_FALSE(gameUI().get(Result::key));
    gameUI().removeNow(kCCB_StrategyPanel);
  }
}

}  // namespace
