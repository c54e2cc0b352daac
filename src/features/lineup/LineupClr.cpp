#include "LineupClr.h"

#include "alerts.h"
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

// The game shows the change at once. If the server refuses, the bag tells who really stands there.
void LineupClr::change(int lineup, const std::function<int(const OneCardItem&)>& placeOf) {
  const auto lookAgain = [] { client().send(CardBagQueryRequestMessage()); };
  if (!dataCenter().cardBagData().loaded) return lookAgain();
  ZhenrongAdjustRequestMessage places;
  places.set_type(lineup - 1);
  places.set_gyjcardpos(0);  // no mercenary
  for (int i = 0; auto& card : lineupBy(placeOf).places) {
    ++i;
    if (!card) continue;
    places.add_carduid(card->carduid());
    places.add_cardpos(i);
  }
  last = lineup;
  lent = 0;
  takeOver(places);
  client().tell(
      places, Client::Turn::room,
      [this, places, lookAgain, step = ++steps_](const std::shared_ptr<Message>& answer) {
        if (dynamic_cast<const ZhenrongAdjustResultMessage&>(*answer).state()) return lookAgain();
        if (step == steps_) takeOver(places);  // news of the bag may have come between
      },
      lookAgain);
}

void LineupClr::swap(int lineup, int from, int to) {
  change(lineup, [=](const OneCardItem& card) {
    const int place = placeIn(card, lineup);
    return place == from ? to : place == to ? from : place;
  });
}

void LineupClr::toggle(int lineup, const OneCardItem& hero) {
  if (placeIn(hero, lineup)) return takeOff(lineup, hero);
  const Lineup standing = lineupOf(lineup);
  const auto limit = lineupLimit(dataCenter().level());
  const auto free = std::ranges::find(standing.places, nullptr);
  if (free == standing.places.end()) return addNotice("亲，你不能这样！！！！阵容已满");
  if (standing.count >= limit.heroes()) return createAutoCloseAlert(limit.full());
  change(lineup, [&](const OneCardItem& card) {
    return card.carduid() == hero.carduid() ? int(free - standing.places.begin()) + 1 : placeIn(card, lineup);
  });
}

void LineupClr::takeOff(int lineup, const OneCardItem& hero) {
  if (lineupOf(lineup).count < 2) return addNotice("下阵了你就没牌了，2货！");
  change(lineup, [&](const OneCardItem& card) { return card.carduid() == hero.carduid() ? 0 : placeIn(card, lineup); });
}

Lineup lastLineup() {
  const auto& used = room<LineupClr>();
  Lineup last = lineupOf(used.last);
  if (!last.count) return lineupOf(kCardPos_FB_GJ);  // it was never saved, or it is another role's
  if (!used.lent || last.places[size_t(used.lent - 1)]) return last;
  std::shared_ptr<OneCardItem> strongest;
  for (auto& card : dataCenter().cardBagData())
    if (!placeIn(*card, used.last) && (!strongest || card->zhandouli() > strongest->zhandouli())) strongest = card;
  if (!strongest) return last;
  last.places[size_t(used.lent - 1)] = strongest;
  last.power += strongest->zhandouli();
  ++last.count;
  return last;
}

Lineup lineupToBegin(int lineup) {
  const Lineup own = lineupOf(lineup);
  return own.count ? own : lastLineup();
}
