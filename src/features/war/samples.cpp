#include "samples.h"

#include "GuozhanClr.h"
#include "config.h"
#include "frame.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"

namespace {

void openMap() {
  gameUI().add(kCCB_GuozhanMapItem);
  JoinGuozhanRequestMessage join;
  join.set_countryid(1);
  client().send(join);
}

template <class Asked, Key const& key> void onMap() {
  openMap();
  gameUI().add(key);
  client().send(Asked());
}

// The wild city next to the capital, lit by the player's country.
template <int state> void openCity() {
  openMap();
  gameUI().add(kCCB_CityItem);
  if (state == kLit) {
    IgnitionRequestMessage ignition;
    ignition.set_cityid(8);
    client().send(ignition);
  }
  room<GuozhanClr>().query(kWild, 8, true);
}

// A round in which both sides have won a duel.
void openSiege() {
  openMap();
  gameUI().add(kCCB_GuozhanZhanbaoPanel);
  ZhanbaoDetailQueryResultMessage round;
  round.set_round(2), round.set_totalattaknums(12), round.set_totaldefensenums(11);
  auto add = [](auto& troop, int i) {
    const Row hero = config().cardinfo()[10000010 + i];
    troop.set_fid(std::to_string(i)), troop.set_cardid(hero.id()), troop.set_name(hero.text("cardName")), troop.set_cardlevel(52 - i);
  };
  for (int i = 0; i < 9; ++i) add(*round.add_attack(), i), add(*round.add_defense(), i + 10);
  for (int i = 0; i < 9; ++i) {
    auto& duel = *round.add_rounds();
    duel.set_index(i), duel.set_attackfid(std::to_string(i)), duel.set_defensefid(std::to_string(i + 10)), duel.set_isattackwin(i % 2);
  }
  client().receive(encodeFrame(messageId(round), 0, round.SerializeAsString()));
}

const Sample map{kCCB_GuozhanMapItem, openMap};
const Sample choice{kCCB_ChoiceCountryPanel, [] {
  gameUI().add(kCCB_ChoiceCountryPanel);
  client().send(GuozhanQueryRequestMessage());
}};
const Sample capital{kCCB_MainCityItem, onMap<QueryMyCountryRequestMessage, kCCB_MainCityItem>};
const Sample rankings{kCCB_GuozhanRankingPanel, onMap<GuozhanRankQueryRequestMessage, kCCB_GuozhanRankingPanel>};
const Sample city{kCCB_CityItem, openCity<kPeace>};
const Sample siege{kCCB_GuozhanZhanbaoPanel, openSiege};

}  // namespace
