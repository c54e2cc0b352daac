// Whole fights with the real casts, without a picture.
#include "talk.pb.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "fixture.h"
#include "result.h"

namespace {

// Stands for the modes' own result screens.
class Result : public BasePanel, public FightResult {
 public:
  using BasePanel::BasePanel;
  void setData(const FightEnd& end) override { last = end; }
  // Static, so a test can read what the last result screen was given without looking for the
  // screen.
  inline static FightEnd last;
};

// A cast as it is; at its end every card it touched must have the record's own numbers.
class Checked : public SkillPlayer {
 public:
  // args_ is declared before cast_ and so is copied before the arguments are moved into the real
  // cast. With the two members swapped, the copy would be taken from what the move left behind.
  Checked(Battlefield& field, CastArgs args) : args_(args), cast_(createSkill(field, std::move(args))) {}
  void run(std::function<void()> onOver) override {
    // The checks come before onOver(), because the driver may go on to the next cast or drop this
    // one inside it. By then the cards could carry later numbers.
    cast_->run([this, onOver] {
      ++ended;
      EXPECT_EQ(ended, 1);
      // A target that is also the attacker is left out here. Its final state is args_.after, which
      // is checked below, and not the entry in targetAfter.
      for (size_t i = 0; i < args_.targets.size(); ++i)
        if (args_.targets[i] != args_.attacker) check(*args_.targets[i], args_.targetAfter[i]);
      if (args_.attacker) check(*args_.attacker, args_.after);
      onOver();
    });
  }
  void abort() override { cast_->abort(); }

 private:
  // The cast sees cards only as BattleCard; the cast down to Card gives access to the state that
  // is compared.
  static void check(BattleCard& card, const CardState& after) {
    EXPECT_EQ(static_cast<Card&>(card).state(), after) << "slot " << card.slot();
  }
  CastArgs args_;
  std::unique_ptr<SkillPlayer> cast_;
  int ended = 0;
};

class Fights : public BattleTest {
 protected:
  // Wraps every cast of every fight in Checked, and puts the recording Result in place of each
  // mode's result panel.
  Fights() {
    battleHandler_.createCast = [](Battlefield& field, CastArgs args) {
      return std::make_unique<Checked>(field, std::move(args));
    };
    for (Key key : {kCCB_PvpResultPanel, kCCB_ProtectResultPanel, kCCB_RobResultPanel, kCCB_GhPvpResultPanel,
                    kCCB_ExploreResultPanel, kCCB_WorldBossResult, kCCB_DMResultPanel, kCCB_DMBossResultPanel,
                    kCCB_GhFubenResult, kCCB_ResultPanel})
      screen<Result>(key, "<layout><popup/></layout>");
    player(30, 5);
  }
};

TEST_F(Fights, EveryModeEndsWhereItShould) {
  Crew crew(everyKind);
  const auto records = Records<FightRecordResult>{crew.meets(practice::strangers(crew.player, 24))};
  const struct {
    FightArgs fight;
    const char* end;
    // Whether the server says how the fight ended before it sends the record. The tower boss is
    // listed both ways: untold it ends with "clear", told it ends on its result panel.
    bool told = true;
  } modes[] = {
      {{.mode = kBattle_Pvp}, "result PvpResultPanel"},
      {{.mode = kBattle_PP}, "result ProtectResultPanel"},
      {{.mode = kBattle_Nav}, "clear"},
      {{.mode = kBattle_Rob}, "result RobResultPanel"},
      {{.mode = kBattle_Guide}, "clear"},
      {{.mode = kBattle_GHPvp}, "result GhPvpResultPanel"},
      {{.mode = kBattle_Tansuo}, "result ExploreResultPanel"},
      {{.mode = kBattle_Guozhan}, "clear"},
      {{.mode = kBattle_Boss}, "result WorldBossResult"},
      {{.mode = kBattle_Tower}, "result DMResultPanel"},
      {{.mode = kBattle_TowerBoss}, "clear", false},
      {{.mode = kBattle_TowerBoss}, "result DMBossResultPanel"},
      {{.mode = kBattle_Festival}, "clear"},
      {{.mode = kBattle_Festival_Stake}, "clear"},
      {{.mode = kBattle_GFestival_Stake}, "clear"},
      {{.mode = kBattle_GFestival}, "clear"},
      {{.mode = kBattle_GHFb, .stage = 10740101}, "result GhFubenResult"},
      {{.stage = 10700001}, "over 10700001"},
  };
  for (auto& [fight, end, told] : modes) {
    SCOPED_TRACE(fight.mode);
    std::string page;
    // Stands for the page a mode returns to. It must open exactly when the fight ends with
    // "clear"; behind a result panel, or when a stage still waits for its outcome, it must stay
    // shut.
    battleHandler().pages = {{fight.mode, [&](auto&) { page = "opened"; }}};
    begin(fight, records, told);
    toTheEnd();
    EXPECT_EQ(events.back(), end);
    EXPECT_EQ(page, events.back() == "clear" ? "opened" : "");
    EXPECT_EQ(count("cast"), count("after"));
    // These skills have to occur in the trace, otherwise the fight would say nothing about the
    // casts that are played in a special way.
    for (auto* skill : {"10200044_1", "10200006_1", "10200009_1", "10210047_1"})
      EXPECT_TRUE(std::ranges::any_of(events, [&](auto& event) { return event.find(skill) != event.npos; })) << skill;
    battleHandler().leave();
  }
}

TEST_F(Fights, WavesAreAskedForOnceAndReplayedFromTheFirst) {
  table(
      "fbInfo",
      R"({"10700001":{"mapID":10900001,"showBig":0,"gainCoin":1000,"monsters":[{"stage":3,"monsterID":10001001,"monsterColor":6}]}})");
  Crew crew(everyKind, 7);
  Records<FightRecordResult> waves;
  // Only wave 0 heals the crew first. The later ones are computed with the hit points the crew has
  // left, as in a fight that goes on.
  for (int wave = 0; wave < 3; ++wave) waves.push_back(crew.meets(practice::escorted(10001001, 3, 2), wave > 0));
  begin(10700001, waves);
  toTheEnd();
  // Three waves but two requests, since begin() delivers the first record without a request from
  // toTheEnd().
  EXPECT_EQ(count("request"), 2);
  EXPECT_EQ(events.back(), "over 10700001");
  const auto casts = count("cast");

  FBOverResultMessage over;
  over.set_success(true);
  receive(over);
  pass(0.1);
  EXPECT_EQ(events.back(), "result ResultPanel");
  EXPECT_FALSE(Result::last.again);

  // The first replay is stopped as soon as "record wave 2" is traced, and the second starts while
  // that one is still under way. Events are cleared each time, so the counts below cover the
  // second replay alone: every cast again, and no request to the server.
  for (const char* until : {"record wave 2", "result"}) {  // the first one is cut short
    events.clear();
    battleHandler().playReplay();
    while (count(until) == 0 && !ended()) pass(0.1);
  }
  EXPECT_EQ(count("request"), 0);
  EXPECT_EQ(count("cast"), casts);
  EXPECT_EQ(events.back(), "result ResultPanel");
  EXPECT_TRUE(Result::last.again);
  EXPECT_TRUE(Result::last.as<FBOverResultMessage>()->success());
}

// The server is asked how it ended, for the next wave, or for the mode's page, and says nothing.
TEST_F(Fights, CanAlwaysBeLeft) {
  table(
      "fbInfo",
      R"({"10700001":{"mapID":10900001,"showBig":0,"gainCoin":0,"monsters":[{"stage":1,"monsterID":10001001,"monsterColor":6}]},
                      "10700002":{"mapID":10900001,"showBig":0,"gainCoin":0,"monsters":[{"stage":2,"monsterID":10001001,"monsterColor":6}]}})");
  screen<Result>("PvpItem", "<layout><popup/></layout>");
  Crew crew(everyKind, 7);
  const Records<FightRecordResult> wave{crew.meets(practice::escorted(10001001, 3, 2))};
  // Three ways to be left waiting. After its only wave, stage 10700001 wants to know how it ended;
  // 10700002 has two waves and wants the second; the last one has no stage and asks for its mode's
  // page.
  for (auto& [fight, asks] : {std::pair{FightArgs{.stage = 10700001}, "over"},
                              {FightArgs{.stage = 10700002}, "request"},
                              {FightArgs{.mode = kBattle_Pvp}, "ask"}}) {
    SCOPED_TRACE(asks);
    begin(fight, wave, false);
    while (count(asks) == 0) director.step(1.0 / 30);
    // The hint must not flash up for a server that answers quickly, so at first nothing is shown.
    // 1.6 seconds later it has to be there.
    EXPECT_FALSE(shown("pauseMBn") || shown("waitNod"));
    pass(1.6);
    EXPECT_TRUE(shown("waitNod")) << "the player sees that something is to come";
    pass(16);  // its mask goes first
    tap("pauseMBn");
    // If the fight is already over, the pause button must not stop the clock. Otherwise it does,
    // and leaving through the back button has to start it again, or the next case would stand
    // still.
    EXPECT_EQ(director.paused(), !battleHandler().isOver());  // a result may still come
    tap("backMBn");
    EXPECT_FALSE(battleHandler().isInBattle());
    EXPECT_FALSE(director.paused());
    pass(0.1);
  }
  // The same wait for the second wave, but this time nothing is tapped. After 64 seconds the fight
  // must have closed itself and shown the message that the server can't be reached.
  begin(FightArgs{.stage = 10700002}, wave, false);
  while (count("request") == 0) director.step(1.0 / 30);
  pass(64);
  EXPECT_FALSE(battleHandler().isInBattle()) << "nobody has to find the way out";
  EXPECT_TRUE(shown("对不起，无法连接服务器，请稍后重试"));
}

TEST_F(Fights, EndWithAResultAfterAnyReport) {
  connect();  // else a report is given up at once
  screen<Result>("PvpItem", "<layout><popup/></layout>");
  Crew crew(everyKind);
  const Records<FightRecordResult> record{crew.meets(practice::strangers(crew.player, 24))};
  // A live fight between the reports. It shows whether a report, failed or played, has left
  // something behind that would make the next fight count as a replay or lose its result.
  const auto live = [&] {
    begin(kBattle_Pvp, record);
    EXPECT_FALSE(battleHandler().playing()->isReplay());
    toTheEnd();
    EXPECT_EQ(events.back(), "result PvpResultPanel");
    battleHandler().leave();
  };
  for (int mode : {kBattle_Pvp, kBattle_Guozhan, kBattle_Festival_Stake}) {
    battleHandler().showReport(mode, "1");
    // The report is refused, so no replay begins, and the live fight that follows must still be
    // treated as live.
    answer<FightHistoryQueryRequest>(ErrorMessage());
    live();
    battleHandler().showReport(mode, "1");
    answer<FightHistoryQueryRequest>(*record.front());
    pass(0.1);
    EXPECT_TRUE(battleHandler().playing()->isReplay());
    toTheEnd();
    EXPECT_NE(events.back(), "result PvpResultPanel");
    battleHandler().leave();
    live();
  }
}

TEST_F(Fights, TheSameAtEverySpeedAndNothingLeftBehind) {
  Crew crew(everyKind);
  const auto records = Records<FightRecordResult>{crew.meets(practice::strangers(crew.player, 20))};
  // Returns a copy of the events, because the next begin() clears them. Equal lists mean the same
  // things happened in the same order, whatever the speed.
  auto playAt = [&](int speed) {
    dataCenter().gameSpeed = speed;
    begin(kBattle_Guozhan, records);
    toTheEnd();
    pass(0.2);
    // The speed belongs to the fight. Once it is over the clock has to run normally again for the
    // rest of the game.
    EXPECT_EQ(director.timeScale(), 1);
    return events;
  };
  const auto first = playAt(1);
  // Counted after the first fight and not before it, so anything the first fight loads and keeps
  // is already included. The two faster fights must add nothing to it.
  const auto before = director.counts();
  EXPECT_EQ(playAt(2), first);
  EXPECT_EQ(playAt(3), first);
  EXPECT_EQ(director.counts(), before);
}

TEST_F(Fights, MayBeLeftAtAnyMoment) {
  Crew crew(everyKind);
  const auto records = Records<FightRecordResult>{crew.meets(practice::strangers(crew.player, 20))};
  // Ninety fights, left after 0, 10 and so on up to 890 frames, which is nearly 30 seconds.
  for (int frames = 0; frames < 900; frames += 10) {
    begin(kBattle_Guozhan, records);
    for (int i = 0; i < frames; ++i) director.step(1.0 / 30);
    battleHandler().leave();
    // What leave() itself traces is allowed and thrown away here. Only events from the ten frames
    // after it would show that something is still running.
    events.clear();
    for (int i = 0; i < 10; ++i) director.step(1.0 / 30);
    EXPECT_EQ(events, std::vector<std::string>()) << "left after " << frames;
  }
}

}  // namespace
