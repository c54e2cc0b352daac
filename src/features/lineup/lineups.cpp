#include "lineups.h"

#include "config.h"
#include "data_center.h"
#include "zhenrong.pb.h"

int placeIn(const OneCardItem& card, int lineup) {
  const int place = lineup >= 1 && lineup <= card.cardpos_size() ? card.cardpos(lineup - 1) : 0;
  return place >= 1 && place <= 6 ? place : 0;
}

void setPlaceIn(OneCardItem& card, int lineup, int place) {
  while (card.cardpos_size() < lineup) card.add_cardpos(0);
  card.set_cardpos(lineup - 1, place);
}

Lineup lineupOf(int type) {
  return lineupBy([type](const OneCardItem& card) { return placeIn(card, type); });
}

Records<OneCardItem> heroesOf(int lineup) {
  Records<OneCardItem> all;
  for (auto& hero : lineupOf(lineup).places)
    if (hero) all.push_back(hero);
  return all;
}

Lineup lineupBy(const std::function<int(const OneCardItem&)>& placeOf) {
  Lineup lineup;
  for (const auto& card : dataCenter().cardBagData()) {
    const int place = placeOf(*card);
    if (!place || lineup.places[size_t(place - 1)]) continue;
    lineup.places[size_t(place - 1)] = card;
    lineup.power += card->zhandouli();
    ++lineup.count;
  }
  return lineup;
}

std::string LineupLimit::full() const {
  return nextLevel ? fmt::format("{}人上阵，战队{}级开启", next, nextLevel) : "阵容已满，不可继续选择上阵卡牌";
}

LineupLimit lineupLimit(int level) {
  LineupLimit limit;
  int reached = 0;
  for (Row row : config().table("zhenrongCardlimit")) {
    const int opens = row.num("level");
    if (opens <= level && opens >= reached) {
      reached = opens;
      limit.listed = row.num("maxCardOn");
    }
    if (opens > level && (!limit.nextLevel || opens < limit.nextLevel)) {
      limit.nextLevel = opens;
      limit.next = row.num("maxCardOn");
    }
  }
  return limit;
}
