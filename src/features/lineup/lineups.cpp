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
  Lineup lineup;
  for (const auto& card : dataCenter().cardBagData()) {
    const int place = placeIn(*card, type);
    if (!place || lineup.places[size_t(place - 1)]) continue;
    lineup.places[size_t(place - 1)] = card;
    lineup.power += card->zhandouli();
    ++lineup.count;
  }
  return lineup;
}

LineupLimit lineupLimit(int level) {
  LineupLimit limit;
  int reached = 0;
  const auto& steps = config().table("zhenrongCardlimit");
  if (steps.size()) limit.heroes = 0;
  for (Row row : steps) {
    const int opens = row.num("level");
    if (opens <= level && opens >= reached) {
      reached = opens;
      limit.heroes = row.num("maxCardOn");
    }
    if (opens > level && (!limit.nextLevel || opens < limit.nextLevel)) {
      limit.nextLevel = opens;
      limit.next = row.num("maxCardOn");
    }
  }
  return limit;
}
