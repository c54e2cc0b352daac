#include "samples.h"

#include "PvpPreFightPanel.h"
#include "PvpZhenrongPanel.h"
#include "arena.pb.h"
#include "result.h"

namespace {

std::shared_ptr<ArenaFightOverResultMessage> end(bool won, int best) {
  auto end = std::make_shared<ArenaFightOverResultMessage>();
  end->set_success(won), end->set_lastrank(61), end->set_currank(won ? 48 : 61);
  end->set_killhighlevelaward(won ? 10 : 0), end->set_historyaward(best), end->set_historyhighrank(48);
  return end;
}

const Sample opponent{kCCB_PvpPreFightPanel, [] { PvpPreFightPanel::lookUp("2000060"); }};
const Sample captain{kCCB_PvpZhenrongPanel, [] { PvpZhenrongPanel::lookUp("2000002"); }};
const Sample result{kCCB_PvpResultPanel, [] { dynamic_cast<FightResult&>(gameUI().add(kCCB_PvpResultPanel)).setData({end(true, 0)}); }};
const Sample best{kCCB_PvphighestPanel, [] {
  dynamic_cast<FightResult&>(gameUI().add(kCCB_PvpResultPanel)).setData({end(true, 31)});
  gameUI().remove(kCCB_PvpResultPanel);
}};

}  // namespace
