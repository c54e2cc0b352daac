#include "samples.h"

#include "PvpPreFightPanel.h"
#include "PvpZhenrongPanel.h"
#include "arena.pb.h"
#include "fight_keys.h"
#include "keys.h"
#include "result.h"

namespace {

std::shared_ptr<ArenaFightOverResultMessage> end(bool won, int best) {
  auto end = std::make_shared<ArenaFightOverResultMessage>();
  end->set_success(won);
  end->set_lastrank(61);
  end->set_currank(won ? 48 : 61);
  end->set_killhighlevelaward(won ? 10 : 0);
  end->set_historyaward(best);
  end->set_historyhighrank(48);
  return end;
}

struct Rival {
  const char* name;
  int level, head, rank;
  int64_t power;
};
constexpr Rival kRivals[] = {{"锅炉房老李", 33, 10000024, 41, 102300},
                             {"猫不理包子", 31, 10000016, 44, 89400},
                             {"熊掌不外卖", 34, 10000054, 39, 116800}};

void describe(PlayerSimpleInfo& info, const Rival& rival) {
  info.set_playername(rival.name);
  info.set_level(rival.level);
  info.set_headcardid(rival.head);
  info.set_rank(rival.rank);
  info.set_zhanli(rival.power);
}

const Sample page(kCCB_PvpItem, [] {
  gameUI().add(kCCB_PvpItem);
  ArenaQueryResultMessage now;
  now.mutable_playersimpleinfoofself()->set_rank(48);
  now.set_challengeremain(3);
  now.set_challengetotal(5);
  for (auto& rival : kRivals) describe(*now.add_playersimpleinfo(), rival);
  Sample::hear(now);
});

// The last fights, one of them without a record.
const Sample reports(kCCB_ZhanbaoPanel, [] {
  ArenaHistoryResultMessage log;
  int64_t age = 20;
  for (int change : {13, -4, 6, -9, 2, 11, -1}) {
    auto& one = *log.add_history();
    const auto& rival = kRivals[log.history_size() % 3];
    one.set_playername(rival.name);
    one.set_playerlevel(rival.level);
    one.set_headcardid(rival.head);
    one.set_ending(change > 0);
    one.set_rankstate(change);
    one.set_timestamp(age * 1000);
    one.set_historykey(change == -1 ? "" : "1");
    age *= 7;
  }
  Sample::answer(log);
  gameUI().add(kCCB_ZhanbaoPanel);
});

const Sample opponent(kCCB_PvpPreFightPanel, [] {
  Opponent rival{.name = "熊掌不外卖", .guild = "蜂蜜保卫处", .level = 34, .power = 116800, .head = 10000054};
  for (int slot = 1; slot <= 6; ++slot)
    rival.heroes.push_back({{.id = 10000010 + 6 * slot, .color = slot, .level = 34, .slot = slot}, {}});
  gameUI().add<PvpPreFightPanel>().show({.captain = rival, .fight = [] {}, .lineup = kCardPos_Pvp_GJ});
});
const Sample captain{kCCB_PvpZhenrongPanel, [] { PvpZhenrongPanel::lookUp("2000002"); }};
const Sample result{kCCB_PvpResultPanel,
                    [] { dynamic_cast<FightResult&>(gameUI().add(kCCB_PvpResultPanel)).setData({end(true, 0)}); }};
const Sample best(kCCB_PvphighestPanel, [] {
  dynamic_cast<FightResult&>(gameUI().add(kCCB_PvpResultPanel)).setData({end(true, 31)});
  gameUI().remove(kCCB_PvpResultPanel);
});

}  // namespace
