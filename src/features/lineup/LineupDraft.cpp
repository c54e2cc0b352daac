#include "LineupDraft.h"

#include "alerts.h"
#include "data_center.h"
#include "LineupClr.h"
#include "zhenrong.pb.h"

int LineupDraft::placeOf(const OneCardItem& hero) const {
  const auto moved = moved_.find(hero.carduid());
  return moved == moved_.end() ? placeIn(hero, lineup_) : moved->second;
}

Lineup LineupDraft::now() const {
  return lineupBy([this](const OneCardItem& hero) { return placeOf(hero); });
}

Records<OneCardItem> LineupDraft::heroes() const {
  Records<OneCardItem> all;
  for (auto& hero : now().places)
    if (hero) all.push_back(hero);
  return all;
}

void LineupDraft::swap(int from, int to) {
  const auto places = now().places;
  if (const auto& one = places[size_t(from - 1)]) moved_[one->carduid()] = to;
  if (const auto& other = places[size_t(to - 1)]) moved_[other->carduid()] = from;
  changed();
}

void LineupDraft::toggle(const OneCardItem& hero) {
  if (placeOf(hero)) return takeOff(hero);
  const Lineup lineup = now();
  const auto limit = lineupLimit(dataCenter().level());
  const auto free = std::ranges::find(lineup.places, nullptr);
  if (free == lineup.places.end()) return addNotice("亲，你不能这样！！！！阵容已满");
  if (lineup.count >= limit.heroes()) return createAutoCloseAlert(limit.full());
  moved_[hero.carduid()] = int(free - lineup.places.begin()) + 1;
  changed();
}

void LineupDraft::takeOff(const OneCardItem& hero) {
  if (now().count < 2) return addNotice("下阵了你就没牌了，2货！");
  moved_[hero.carduid()] = 0;
  changed();
}

void LineupDraft::save() {
  const auto places = now().places;
  moved_.clear();
  if (places == lineupOf(lineup_).places) return;
  ZhenrongAdjustRequestMessage lineup;
  lineup.set_type(lineup_ - 1);
  lineup.set_gyjcardpos(0);  // no mercenary
  for (size_t i = 0; i < places.size(); ++i) {
    if (!places[i]) continue;
    lineup.add_carduid(places[i]->carduid());
    lineup.add_cardpos(int(i) + 1);
  }
  room<LineupClr>().last = lineup_;
  room<LineupClr>().leave(lineup);
}
