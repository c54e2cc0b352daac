#include "cups.h"

#include "battle_handler.h"
#include "build.h"
#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "icons.h"
#include "lineup/LineupPanel.h"

namespace {

// After a replay, opens the tournament with the page from which it was started.
template <class Cup> void returnTo(int fight, void (CupHub::*page)()) {
  battleHandler().pages[fight] = [page](const Fight&) {
    if (auto* hub = dynamic_cast<CupHub*>(&gameUI().openOrGet(Cup::hub))) (hub->*page)();
  };
}
template <class Cup> void returnToPages() {
  returnTo<Cup>(Cup::fight, &CupHub::onSaiChang);
  returnTo<Cup>(Cup::betFight, &CupHub::onJingCai);
}

const RegisterClr<TournamentClr> registered;

}  // namespace

TournamentClr::TournamentClr() {
  returnToPages<Festival>();
  returnToPages<GFestival>();
  keep(dataCenter().playerChanged.connect([this] { watched.clear(); }));
}

std::string seaOf(const std::string& playerUID) {
  const std::string id = playerUID.substr(0, playerUID.find(':'));
  const std::string name = config().table("festivalServerNameConfig")[id].text("serverName");
  return name.empty() ? id + "区" : name;
}

std::string rulesSeen(const char* rules) {
  return fmt::format("{}_help_{}_{}", rules, dataCenter().serverId, dataCenter().playerUID());
}

template <class Cup> void CupPage<Cup>::apply(std::optional<bool> joined) {
  if (!joined) return;
  if (*joined) gameUI().openOrGet<LineupPanel>().show({.type = Cup::lineup});
  else if (Cup::seas) say("您未被入选异次元!");
  else client().send(FestivalSignUpRequestMessage());
}

template <class Cup> void CupPage<Cup>::changeTournament() {
  if (Cup::seas) gameUI().removeAllUIAndOpen(Festival::hub);
  else if (build().GAME_NUM == GAME_NUM_VESTRIN) gameUI().removeAllUIAndOpen(GFestival::hub);
  else createAutoCloseAlert("暂未开启,敬请期待!");
}

template class CupPage<Festival>;
template class CupPage<GFestival>;
