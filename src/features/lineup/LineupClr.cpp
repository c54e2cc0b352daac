#include "LineupClr.h"

#include "data_center.h"
#include "lineups.h"
#include "log.h"
#include "zhenrong.pb.h"

namespace {

// Writes a line-up into the heroes' records. Heroes who aren't in it get place 0.
void takeOver(const ZhenrongAdjustRequestMessage& lineup) {
  for (auto& card : dataCenter().cardBagData()) {
    const auto at = std::ranges::find(lineup.carduid(), card->carduid()) - lineup.carduid().begin();
    setPlaceIn(*card, lineup.type() + 1, at < lineup.cardpos_size() ? lineup.cardpos(int(at)) : 0);
  }
  dataCenter().cardBagChanged(dataCenter().cardBagData());
}

const RegisterClr<LineupClr> registered;

}  // namespace

void LineupClr::save(const ZhenrongAdjustRequestMessage& lineup, std::function<void(bool)> then) {
  ask(lineup, [lineup, then = std::move(then)](const ZhenrongAdjustResultMessage& answer) {
    if (answer.state() == 0) takeOver(lineup);
    else print("更换阵容失败！");
    then(answer.state() == 0);
  });
}

void LineupClr::leave(const ZhenrongAdjustRequestMessage& lineup) {
  takeOver(lineup);
  const auto kept = std::make_shared<bool>(false);
  save(lineup, [kept](bool done) { *kept = done; });
  client().whenAnswered([kept] {
    if (!*kept) client().send(CardBagQueryRequestMessage());
  });
}

int lastLineup() {
  const int last = room<LineupClr>().last;  // it may be empty: never saved, or another role's
  return lineupOf(last).count ? last : int(kCardPos_FB_GJ);
}

Lineup lineupToBegin(int lineup) {
  const Lineup own = lineupOf(lineup);
  return own.count ? own : lineupOf(lastLineup());
}
