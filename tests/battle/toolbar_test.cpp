// What lies over a fight, and the numbers after it.
#include "build.h"
#include "channel.h"
#include "fight_keys.h"
#include "fixture.h"

namespace {

// The constructor repeats fights against strangers until the first record has a duel, since one
// test below waits for the speed that a duel brings. All tests here can then share that kind of
// record.
class Toolbar : public BattleTest {
 protected:
  Records<FightRecordResult> records;
  Toolbar() {
    Crew crew(everyKind);
    do records = {crew.meets(practice::strangers(crew.player, 20))};
    while (!hasDuel(*records[0]));
  }
  // Looks at the first result of each hurt, so every hurt needs at least one.
  static bool hasDuel(const FightRecordResult& fight) {  // whoever dodges it gets none
    for (auto& round : fight.hurtround())
      for (auto& cast : round.hurtdetail())
        for (auto& hurt : cast.hurt())
          if (hurt.hurtresult(0).hurttype() == netmessage::fight_pb::shanghai_hukan) return true;
    return false;
  }
  // Takes whatever begin() does, a mode, a stage or full FightArgs, and goes 4 seconds into the
  // fight. The test of the opening words calls begin() itself, to catch them as they appear.
  template <class Args> void open(const Args& fight) {
    begin(fight, records);
    pass(4);
  }
  // A label that isn't shown, or a node of another type, reads as "nothing", so a comparison fails
  // with a clear text instead of a null pointer.
  std::string text(const char* label) {
    auto* node = dynamic_cast<Label*>(shown(label));
    return node ? node->text() : "nothing";
  }
};

TEST_F(Toolbar, SpeedsGoByLevelAndVip) {
  // scales[0] is the pace on opening and each further entry the one after another tap. At level 5
  // with VIP 5 it goes 1.5, 2, 3 and back to 1.5; with VIP 4 the 3 is left out, and a stored speed
  // of 3 opens at 1.5.
  const struct {
    int level, vip, stored;
    std::vector<double> scales;
    const char* channel = "android";
  } players[] = {{4, 0, 1, {1.5, 1.5, 1.5}},
                 {5, 4, 1, {1.5, 2, 1.5}},
                 {5, 5, 1, {1.5, 2, 3, 1.5}},
                 {5, 4, 3, {1.5, 2, 1.5}},
                 {5, 9, 2, {2, 1.5}, "android_ves_re185"},
                 {5, 0, 0, {2}},
                 {4, 0, 0, {1.5}}};
  // build() outlives the test, so the channel is put back at the end. The checks are EXPECTs,
  // which don't return early and skip that.
  const auto usual = build().CONS_CHANNEL_NAME;
  for (auto& [level, vip, stored, scales, channel] : players) {
    SCOPED_TRACE(fmt::format("level {} vip {} stored {}", level, vip, stored));
    build().CONS_CHANNEL_NAME = channel;
    ::channel() = Channel(build());
    player(level, vip);
    dataCenter().gameSpeed = stored;
    open(kBattle_Guozhan);
    for (size_t i = 0; i < scales.size(); ++i) {
      if (i) tap("speedMBn");
      EXPECT_EQ(director.timeScale(), scales[i]) << i;
      // The note about the limit comes only from a tap below level 5, not from opening the fight.
      EXPECT_EQ(shown("limitTTF") != nullptr, level < 5 && i > 0);
    }
    // Leaves the fight before the next player opens one, so the taps and labels belong to a single
    // toolbar.
    battleHandler().leave();
    pass(0.1);
  }
  build().CONS_CHANNEL_NAME = usual;
  ::channel() = Channel(build());
}

// By fight: whether there is a pause button, what the back button is called, and what it does.
TEST_F(Toolbar, ThePauseMenuGoesByTheFight) {
  // An empty caption means no pause button. back is the first event after a tap on the back
  // button; "" means that the game stays paused without one, "goes on" that it resumes without
  // one. For kBattle_PP it takes both VIP 6 and maySkip to get the button: either alone gives
  // none.
  const struct {
    int mode;
    const char *caption, *back;
    int vip = 5;
    bool report = false, maySkip = false;
    int stage = 0;
  } fights[] = {{kBattle_Pvp, "", ""},
                {kBattle_Pvp, "离开战斗", "ask", 5, true},
                {kBattle_Tower, "", ""},
                {kBattle_Tower, "离开战斗", "clear", 5, true},
                {kBattle_GHPvp, "离开战斗", "ask", 5, true},
                {kBattle_PP, "", "", 6},
                {kBattle_PP, "直接结束", "skip", 6, false, true},
                {kBattle_PP, "", "", 5, false, true},
                {kBattle_Tansuo, "直接结束", "skip"},
                {kBattle_Tansuo, "直接结束", "", 1},
                {kBattle_Rob, "直接结束", "skip"},
                {kBattle_Rob, "直接结束", "ask", 5, true},
                {kBattle_Guozhan, "离开战斗", "skip"},
                {kBattle_Festival, "离开战斗", "skip"},
                {kBattle_Nav, "离开战斗", "goes on"},
                {kBattle_Boss, "离开战斗", "ask"},
                {kBattle_Stage, "离开战斗", "clear", 5, false, false, 10700003},
                {kBattle_Stage, "", "", 5, false, false, 10700001},
                {kBattle_GHFb, "", "", 5, false, false, 10740101},
                {kBattle_GHFb, "直接结束", "skip", 5, false, true, 10740101}};
  for (auto& [mode, caption, back, vip, report, maySkip, stage] : fights) {
    SCOPED_TRACE(fmt::format("fight {} {} vip {} report {}", mode, stage, vip, report));
    player(30, vip);
    // This is why kBattle_Tansuo with VIP 1 has the button but gets only the message, while the
    // default VIP 5 skips.
    constexpr int map = 1001;  // skipped from VIP 2 on
    open(FightArgs{.mode = mode, .stage = stage, .map = map, .maySkip = maySkip, .report = report});
    EXPECT_EQ(shown("pauseMBn") != nullptr, *caption != 0);
    if (*caption) {
      tap("pauseMBn");
      const double time = director.time();
      pass(1);
      // A second passes for the test, but the director's clock must stand still while paused.
      EXPECT_EQ(director.time(), time);
      EXPECT_TRUE(shown(caption));
      // Events from the fight so far would otherwise come first and be taken for the answer.
      events.clear();
      tap("backMBn");
      EXPECT_EQ(!events.empty() ? events.front() : director.paused() ? "" : "goes on", back);
      // Only the refused skip keeps the pause; every other answer lifts it.
      EXPECT_EQ(director.paused(), *back == 0);
      if (*back == 0) {
        EXPECT_TRUE(shown("精灵龙穴，vip2开启跳过功能！"));
        tap("确定");
      }
      // Compared as std::string, since == on two char pointers compares addresses. A skipped fight
      // must still run to its end.
      if (std::string(back) == "skip") toTheEnd();
    }
    battleHandler().leave();
    pass(0.1);
  }
}

// The link breaks while a finger is on the button.
TEST_F(Toolbar, AFightThatIsGoneCantBePaused) {
  player(30, 5);
  open(kBattle_Guozhan);
  // Taken while the button is there; the finger is lifted at the same point after the dialog has
  // come up.
  const Rect box = shown("pauseMBn")->screenBox();
  const Point finger{box.x + box.width / 2, box.y + box.height / 2};
  director.touches.began(finger);
  client.showDisconnectDialog();
  director.touches.ended(finger);
  pass(0.1);
  EXPECT_FALSE(director.paused());
}

// The player changes the speed while a duel hurries.
TEST_F(Toolbar, TheSpeedIsThePlayersAfterADuel) {
  player(30, 5);
  // Speed 2 normally runs at 2 and a duel raises it to 3, so a change of pace marks the duel's
  // start. ended() stops the loop if none comes, and the check below then fails instead of
  // hanging.
  dataCenter().gameSpeed = 2;
  open(kBattle_Guozhan);
  while (director.timeScale() == 2 && !ended()) pass(0.1);
  EXPECT_EQ(director.timeScale(), 3);
  tap("speedMBn");  // 3
  tap("speedMBn");  // 1
  // The duel doesn't hurry speed 1, so the player's choice shows at once; back on speed 2 the pace
  // is 3 again.
  EXPECT_EQ(director.timeScale(), 1.5);
  tap("speedMBn");  // 2
  EXPECT_EQ(director.timeScale(), 3);
  while (director.timeScale() == 3 && !ended()) pass(0.1);
  // After the duel the pace is that of the speed chosen during it, not a leftover 3.
  EXPECT_EQ(director.timeScale(), 2);
}

TEST_F(Toolbar, AFightThatIsOverKeepsItsPace) {
  player(30, 5);
  dataCenter().gameSpeed = 1;
  open(kBattle_Guozhan);
  // The fight counts as over from here, so the tap may change the stored speed from 1 to 2 but not
  // the running pace.
  battleHandler().playing()->skipGame();
  const double pace = director.timeScale();
  tap("speedMBn");
  EXPECT_EQ(director.timeScale(), pace);
  EXPECT_EQ(dataCenter().gameSpeed, 2) << "for the next fight";
}

TEST_F(Toolbar, TheOpeningWordsGoWithASkip) {
  begin(kBattle_Guozhan, records);
  while (!shown("beginNod") && !ended()) pass(0.1);
  ASSERT_TRUE(shown("beginNod"));
  battleHandler().playing()->skipGame();
  // Checked without letting time pass: the words must go with the skip itself, not when their own
  // time is up.
  EXPECT_FALSE(shown("beginNod"));
  toTheEnd();
}

TEST_F(Toolbar, CountsRoundsAndGold) {
  player(30, 5);
  open(kBattle_Tansuo);
  EXPECT_EQ(text("huiheTTF"), "1/10");
  // This mode shows rounds but no gold; the stage opened next shows both, with gold starting at 0.
  EXPECT_FALSE(shown("goldTTF"));
  battleHandler().leave();
  open(10700003);
  EXPECT_EQ(text("huiheTTF"), "1/30");
  EXPECT_EQ(text("goldTTF"), "0");
  while (count("death -") == 0 && !ended()) pass(0.1);
  // Several enemies may fall within the same tenth of a second, so the upper bound grows with
  // their number: for two deaths it is 400.
  EXPECT_THAT(std::stoi(text("goldTTF")), testing::AllOf(testing::Gt(100), testing::Le(200 * count("death -"))));
}

// Own hurts are summed over the waves, 100 + 300 = 400 and 50 + 50 = 100, while the enemy's come
// from the last wave alone, so the 999 must not appear. Bars are measured against the greatest sum
// of both sides: 100 of 400 is 25%, and 200 is 50%.
TEST_F(Toolbar, StatisticsSumTheWavesOfThePlayersSide) {
  auto wave = [](std::vector<int> own, std::vector<int> enemy) {
    auto record = std::make_shared<FightRecordResult>();
    auto fill = [](auto& cards, auto& records, const std::vector<int>& hurts, int side) {
      for (int i = 0; i < int(hurts.size()); ++i) {
        auto& card = *cards.Add();
        // All cards share one ID, so entries can be matched by position only.
        card.set_cardid(10000001);
        card.set_pos(side * (i + 1));
        auto& entry = *records.Add();
        entry.set_cardpos(side * (i + 1));
        entry.set_totalhurt(hurts[size_t(i)]);
      }
    };
    fill(*record->mutable_selfcardinfo(), *record->mutable_selfdpsrecord(), own, 1);
    fill(*record->mutable_othercardinfo(), *record->mutable_otherdpsrecord(), enemy, -1);
    return record;
  };
  battleHandler().last = std::make_shared<Fight>(Fight{{}, {wave({100, 50, 0}, {999}), wave({300, 50, 0}, {200, 0})}});
  // Opened twice, because the sums must not grow from one opening to the next.
  for (int twice = 0; twice < 2; ++twice) {
    auto& panel = gameUI().add(kCCB_SettlementPanel);
    std::vector<std::string> rows;
    for (int i = 1; i <= 12; ++i) {
      auto row = std::to_string(i);
      // Rows 1 to 6 are the own slots and 7 to 12 the enemy's. Those without a card are hidden,
      // which is why 4 to 6 and 9 to 12 are missing below, while a card with 0 hurt keeps its row.
      if (panel.find("data" + row + "Nod")->visible())
        rows.push_back(fmt::format("{}: {} {}%", row, panel.find<Label>("num" + row + "TTF")->text(),
                                   panel.find<Bar>("bar" + row + "Spr")->percent()));
    }
    EXPECT_THAT(rows, testing::ElementsAre("1: 400 100%", "2: 100 25%", "3: 0 0%", "7: 200 50%", "8: 0 0%"));
    tap("closeMBn");
    pass(0.1);
  }
  EXPECT_FALSE(gameUI().get(kCCB_SettlementPanel));
}

}  // namespace
