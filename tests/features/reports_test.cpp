// Stored fights that are asked for and don't come, and what the fight after a watched one ends on.
#include "arena.pb.h"
#include "escort/EscortClr.h"
#include "escort/keys.h"
#include "explore.pb.h"
#include "fb.pb.h"
#include "fight.pb.h"
#include "fight_keys.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "guide.pb.h"
#include "instant_cast.h"
#include "navigation.pb.h"
#include "result.h"
#include "rob.pb.h"
#include "talk.pb.h"
#include "tower.pb.h"

namespace {

TEST_F(RoomTest, AReportThatNeverComesLeavesTheNextFightALiveOne) {
  const auto ask = [] { battleHandler().showReport(kBattle_Pvp, "1"); };
  const auto marked = [] { return battleHandler().mode() != kBattle_Null; };
  ask();
  EXPECT_FALSE(marked()) << "there is no link";
  connect();
  ask();
  const int sid = int(next().sid);
  peer.tell(ErrorMessage(), sid + 1);  // about something else
  pass(0.2);
  EXPECT_TRUE(marked());
  peer.tell(ErrorMessage(), sid);
  EXPECT_TRUE(until([&] { return !marked(); }));
  ask();
  pass(23);  // nobody answers, though he is asked twice
  EXPECT_FALSE(marked());
}

// A fight as its room begins it: the mode is set, the server says how it went, then comes the record.
struct Kind {
  Key result;
  std::function<void()> begin;
};

struct Reports : RoomTest {
  Reports() {
    role.set_level(60);
    dataCenter().setRoleBaseInfo(role);
    client.connect([this](std::string_view frame) {
      std::string bytes(frame);
      for (auto& asked : decodeFrames(bytes).messages) answer(asked);
    });
  }

  // A server that has little to say, but says it.
  void answer(const WireMessage& asked) {
    if (asked.id == messageId<FightHistoryQueryRequest>() || asked.id == messageId<FightHistoryQueryGFestivalRequest>())
      return tell(duel(), asked.sid);
    std::string name = createMessageById(asked.id)->GetDescriptor()->full_name();
    if (const auto at = name.rfind("Request"); at != name.npos) name.replace(at, 7, "Result");
    if (auto* kind = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(name))
      tell(*google::protobuf::MessageFactory::generated_factory()->GetPrototype(kind), asked.sid);
  }
  void tell(const google::protobuf::Message& result, uint32_t sid = 0) {
    std::shared_ptr<google::protobuf::Message> message(result.New());
    message->CopyFrom(result);
    setHeadSid(*message, int(sid));
    client.receive(encodeFrame(messageId(*message), sid, message->SerializeAsString()));
  }
  static FightRecordResult duel() {
    FightRecordResult record;
    record.set_winpos(1);
    for (int slot : {1, -1}) {
      auto& card = *(slot > 0 ? record.add_selfcardinfo() : record.add_othercardinfo());
      card.set_cardid(10000001);
      card.set_pos(slot);
      card.set_hp(100);
      card.set_hplimit(100);
    }
    return record;
  }

  template <class... End> std::function<void()> mode(int id, int stage = 0) {
    return [this, id, stage] {
      battleHandler().begin({.mode = id, .stage = stage}, GuideFirstFightRequestMessage());
      (tell(won<End>()), ...);
      tell(duel());
    };
  }
  template <class End> static End won() {
    End end;
    if constexpr (requires { end.set_success(true); }) end.set_success(true);
    if constexpr (requires { end.set_win(true); }) end.set_win(true);
    return end;
  }
  void toTheEnd() {
    const auto fights = [] { return battleHandler().isInBattle() && !battleHandler().isOver(); };
    for (int frame = 0, quiet = 0; quiet < 5 && frame < 1000; ++frame) {  // answers come a frame later
      director.step(0.1);
      quiet = fights() ? 0 : quiet + 1;
    }
  }

  const std::vector<Kind> kinds{
      {kCCB_PvpResultPanel, mode<ArenaFightOverResultMessage>(kBattle_Pvp)},
      {kCCB_ProtectResultPanel, mode(kBattle_PP)},
      {kCCB_RobResultPanel, mode<RobFightResultMessage>(kBattle_Rob)},
      {kCCB_GhPvpResultPanel, mode<GHQieCuoResultMessage>(kBattle_GHPvp)},
      {kCCB_ExploreResultPanel, mode<ExploreStartFightResultMessage>(kBattle_Tansuo)},
      {kCCB_WorldBossResult, mode<WorldBossFightResultMessage>(kBattle_Boss)},
      {kCCB_DMResultPanel, mode<TowerFightResultMessage>(kBattle_Tower)},
      {kCCB_DMBossResultPanel, mode<BossFightResultMessage>(kBattle_TowerBoss)},
      {kCCB_GhFubenResult, mode<GHFbStartFightResultMessage>(kBattle_GHFb, 10740101)},
      {kCCB_ResultPanel, mode(kBattle_Stage, 10700001)},
      {kCCB_NavigationFightWinPanel,
       [this] {
         Convoy convoy;
         convoy.set_routetype(1);
         room<EscortClr>().raid(convoy, "7");
         tell(won<NavStartFightResultMessage>());
         tell(duel());
       }},
  };

  void expectResultOf(const Kind& kind) {
    kind.begin();
    toTheEnd();
    EXPECT_TRUE(gameUI().get(kind.result)) << kind.result;
  }
  void press(const Kind& kind, const char* button) {
    auto* screen = gameUI().get(kind.result);
    ASSERT_TRUE(screen) << kind.result;
    screen->ui.get<Button>(button).tap();
    toTheEnd();
  }
};

TEST_F(Reports, TheNextFightOfAnyKindShowsItsResult) {
  for (int report : {kBattle_Pvp, kBattle_Rob, kBattle_Guozhan, kBattle_Festival, kBattle_Festival_Stake,
                     kBattle_GFestival, kBattle_GFestival_Stake}) {
    SCOPED_TRACE(fmt::format("after a report of {}", report));
    for (auto& kind : kinds) {
      battleHandler().showReport(report, "1");
      toTheEnd();
      ASSERT_FALSE(battleHandler().isInBattle());
      expectResultOf(kind);
      battleHandler().leave();
    }
  }
}

TEST_F(Reports, SoDoesTheOneAfterAReplay) {
  for (auto& watched : kinds) {
    SCOPED_TRACE(fmt::format("after {}", watched.result));
    for (auto& kind : kinds) {
      watched.begin();
      toTheEnd();
      press(watched, "replayMBn");
      press(watched, "sureMBn");
      ASSERT_FALSE(battleHandler().isInBattle());
      expectResultOf(kind);
      battleHandler().leave();
    }
  }
}

}  // namespace
