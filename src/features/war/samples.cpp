/*
 * Opens the war screens with made-up data, through Sample objects that pair a screen's key with
 * the function that opens it. The openers build on each other: openMap() comes first, openCity()
 * and openPage() put a screen over it, and the rest add panels or data to those. Made-up answers
 * go to Sample::hear() after the screen they are meant for has been added. The map and city
 * openers also send real requests to the server.
 */
#include "samples.h"

#include "ChoiceFormationPanel.h"
#include "ChoiceSoliderPanel.h"
#include "GuozhanClr.h"
#include "GuozhanLineupPanel.h"
#include "page.h"
#include "TechLevelUpPanel.h"
#include "config.h"
#include "data_center.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "keys.h"
#include "zhenrong.pb.h"

namespace {

void openMap() {
  gameUI().add(kCCB_GuozhanMapItem);
  JoinGuozhanRequestMessage join;
  // The player joins country 1, which is also the side that defends in openSiege().
  join.set_countryid(1);
  client().send(join);
}

// The wild city next to the capital, lit by the player's country.
void openCity() {
  openMap();
  gameUI().add(kCCB_CityItem);
  IgnitionRequestMessage ignition;
  ignition.set_cityid(8);
  // The ignition goes out before the query, so that the query can find the city lit.
  client().send(ignition);
  room<GuozhanClr>().query(kWild, 8, true);
}

// The third round is about to be fought.
void openSiege() {
  openCity();
  // The wait hangs on the city screen and lets the requests of openCity() go out first. The city
  // told here is number 7 of country 1, not the 8 that was asked for.
  gameUI().get(kCCB_CityItem)->after(0.5, [] {
    CityQueryResultMessage city;
    city.set_cityid(7);
    city.set_countryid(1);
    city.set_state(kFight);
    city.set_defensecountryid(1);
    city.set_attackcountryid(4);
    // Eleven troops with no fields set: they give the list a length and nothing else.
    for (int i = 0; i < 11; ++i) city.add_defensezhenrongs();
    Sample::hear(city);
    ZhanbaoQueryResultMessage rounds;
    rounds.set_attackcountryid(4);
    rounds.set_defensecountryid(1);
    for (int i = 1; i <= 3; ++i) {
      auto& round = *rounds.add_roundzhanbao();
      round.set_round(i);
      // Just the third round gets type 1; the two before it get 0.
      round.set_type(i == 3);
      round.set_fighttime(156);
      round.set_prefightattacknums(12);
      round.set_roundendattacknums(8);
      round.set_prefightdefensenums(14);
      round.set_roundenddefensenums(11);
    }
    Sample::hear(rounds);
  });
}

void openSides() {
  openCity();
  auto* city = gameUI().get(kCCB_CityItem);
  // Opens the panel through the city's own button, as a player would. The cast to a reference
  // throws if the node of that name is not a Button.
  city->after(0.5, [city] { dynamic_cast<Button&>(*city->node().find("aMBn")).tap(); });
}

// A round in which both sides win duels.
void tellRound() {
  ZhanbaoDetailQueryResultMessage round;
  round.set_round(2);
  round.set_totalattaknums(12);
  round.set_totaldefensenums(11);
  // A generic lambda, so that it fills troops of both sides. The number picks the hero and lowers
  // the level: attackers run from 52 to 44, defenders, who start at 10, from 42 to 34.
  auto add = [](auto& troop, int i) {
    const Row hero = config().cardinfo()[10000010 + i];
    troop.set_fid(std::to_string(i));
    troop.set_cardid(hero.id());
    troop.set_name(hero.text("cardName"));
    troop.set_cardlevel(52 - i);
  };
  for (int i = 0; i < 9; ++i) {
    add(*round.add_attack(), i);
    add(*round.add_defense(), i + 10);
  }
  // Duel i sets attacker i against defender i + 10, so the fids must match those given above. Odd
  // duels go to the attacker: 1, 3, 5 and 7, four of nine.
  for (int i = 0; i < 9; ++i) {
    auto& duel = *round.add_rounds();
    duel.set_index(i);
    duel.set_attackfid(std::to_string(i));
    duel.set_defensefid(std::to_string(i + 10));
    duel.set_isattackwin(i % 2);
  }
  Sample::hear(round);
}
void openReport() {
  openCity();
  gameUI().get(kCCB_CityItem)->after(0.5, tellRound);
}

const Sample map{kCCB_GuozhanMapItem, openMap};
const Sample choice(kCCB_ChoiceCountryPanel, [] {
  gameUI().add(kCCB_ChoiceCountryPanel);
  client().send(GuozhanQueryRequestMessage());
});
const Sample rankings(kCCB_GuozhanRankingPanel, [] {
  openMap();
  gameUI().add(kCCB_GuozhanRankingPanel);
});
const Sample siege{kCCB_CityItem, openSiege};
const Sample report{kCCB_GuozhanZhanbaoPanel, openReport};
const Sample sides{kCCB_DefenseAndAttackPanel, openSides};

// A page on the map, which it covers.
void openPage(Key key) {
  openMap();
  auto* map = gameUI().get(kCCB_GuozhanMapItem);
  // The map is hidden and not removed, and only after half a second, while the page opens at once.
  map->after(0.5, [map] { map->setVisible(false); });
  gameUI().openOrGet(key);
}
void openHall() {
  openPage(kCCB_HallItem);
  HallQueryResultMessage told;
  told.set_ghname("瘸腿海鸥");
  told.set_logo(10110092);
  told.set_peonum(23);
  told.set_killnum(8640);
  told.set_halllevel(5);
  told.set_hallexp(4720);
  // Eleven troops led by heroes with successive ids, at levels 52 down to 42.
  for (int i = 0; i < 11; ++i) {
    const Row hero = config().cardinfo()[10000020 + i];
    auto& troop = *told.add_zhenrongs();
    troop.set_fid(std::to_string(i));
    troop.set_cardid(hero.id());
    troop.set_name(hero.text("cardName"));
    troop.set_cardlevel(52 - i);
  }
  Sample::hear(told);
}
void openCapital() {
  openPage(kCCB_MainCityItem);
  QueryMyCountryResultMessage told;
  told.mutable_mycountry()->set_countryid(1);
  told.mutable_mycountry()->set_havecitys(2);
  told.mutable_mycountry()->set_players(128);
  constexpr const char* names[] = {"瘸腿海鸥", "三把半刀", "今天也没赢", "骨头收购站", "迷路者互助会", "晚饭后再说"};
  for (int i = int(std::size(names)) - 1; i >= 0; --i) {  // the last one stands on top
    auto& guild = *told.add_itens();
    guild.set_ghid(1024 + i);
    guild.set_ghname(names[i]);
    // Four logos are used in turn, so guilds 4 and 5 repeat those of 0 and 1.
    guild.set_logo(10110091 + i % 4);
    // The figures fall with the index: guild 0 has 35 members, 18 troops and 8640 kills, guild 5
    // has 20, 8 and 1440.
    guild.set_membernum(35 - 3 * i);
    guild.set_zhenrongs(18 - 2 * i);
    guild.set_killnum(8640 / (i + 1));
  }
  Sample::hear(told);
}

// Barracks with troops, fallen generals and soldiers in the making.
void openBarracks(Key key) {
  openPage(key);
  ProduceQueryResultMessage told;
  const auto& cards = dataCenter().cardBagData();
  // The bag must hold at least seven cards: the first four lead troops and the seventh is the
  // fallen general.
  for (size_t i = 0; i < 4; ++i) {
    auto& troop = *told.add_zhenrongs();
    troop.set_fid(fmt::format("{}_{}", cards[i]->carduid(), cards[i]->cardid()));
    troop.set_cardid(cards[i]->cardid());
    troop.set_cardlevel(52);
    // Gives the states 4, 3, 2 and 4: at home, fighting, marching and at home again.
    troop.set_state(4 - int(i) % 3);
  }
  told.add_deadcards()->set_carduid(cards[6]->carduid());
  told.mutable_deadcards(0)->set_resttime(8000);
  for (int i = 0; i < 18; ++i) {
    auto& soldier = *told.add_soliders();
    soldier.set_carduid(std::to_string(i));
    // Six soldiers of the first kind, five of the second and seven of the third.
    soldier.set_cardid(i < 6 ? 10001023 : i < 11 ? 10001006 : 10000032);
    soldier.set_cardcolor(4);
    soldier.set_cardlevel(32);
    soldier.set_stage(i % 3);
    // The first five stand in the second troop, at places 1, 2, 3, 4 and 6; place 5 is left out.
    // The other thirteen have no fid and so count as free in troopPlan().
    if (i < 5) {
      soldier.set_fid(told.zhenrongs(1).fid());
      soldier.set_cardpos(i == 4 ? 6 : i + 1);
    }
  }
  // Only the first gate is given a batch. The second stays at its defaults, with card 0, and shows
  // as free.
  auto& batch = *told.mutable_produceone();
  batch.set_cardid(10001006);
  batch.set_num(6);
  batch.set_resttime(760);
  Sample::hear(told);
}
// The key is a template argument, so each page gets a function without parameters that can be
// handed to Sample.
template <Key const& key> void inBarracks() { openBarracks(key); }

void openWorkshop() {
  openPage(kCCB_TechItem);
  TechQueryResultMessage told;
  for (int tech = 1; tech < 6; ++tech) {
    told.add_techs()->set_id(tech);
    // Technologies 1 to 5 get the levels 1, 2, 3, 0 and 1.
    told.mutable_techs(tech - 1)->set_level(tech % 4);
  }
  // Technology 2 is being learned, with 1 hour, 27 minutes and 5 seconds left; the other slot is
  // not set.
  told.mutable_techone()->set_id(2);
  told.mutable_techone()->set_resttime(5225);
  Sample::hear(told);
}

const Sample troops{kCCB_FormationItem, inBarracks<kCCB_FormationItem>};
const Sample gates{kCCB_ProduceSoldierItem, inBarracks<kCCB_ProduceSoldierItem>};
const Sample soldiers(kCCB_ChoiceSoliderPanel, [] {
  openBarracks(kCCB_ProduceSoldierItem);
  // The panel is shown an empty answer, not the filled one that openBarracks() told the page.
  ProduceQueryResultMessage none;
  gameUI().openOrGet<ChoiceSoliderPanel>().show(none);
});
const Sample lineup(kCCB_GuozhanLineupPanel, [] {
  TroopPlan plan{.fID = "10000010"};
  // A general whose card id divides by 7, such as 10000011, rests for 8000 seconds; the others are
  // ready.
  for (auto& card : dataCenter().cardBagData())
    plan.generals.push_back({CardView::of(*card), card->cardid() % 7 ? 0 : 8000});
  for (int i = 1; i <= 4; ++i)
    plan.soldiers.push_back({{.card = {.id = i < 3 ? 10001023 : 10001006, .color = 4, .uid = std::to_string(i)}}, i});
  gameUI().openOrGet<GuozhanLineupPanel>().show(plan);
});
const Sample hall{kCCB_HallItem, openHall};
const Sample capital{kCCB_MainCityItem, openCapital};
const Sample whom(kCCB_ChoiceFormationPanel, [] {
  openHall();
  gameUI().openOrGet<ChoiceFormationPanel>().offer(
      {.kind = TroopChoice::ignition, .city = 8, .country = kWild, .ofHall = true});
});
const Sample viewer(kCCB_GuozhanFormationPanel, [] {
  openHall();
  gameUI().openOrGet(kCCB_GuozhanFormationPanel);
  CheckZhenrongQueryResultMessage troop;
  troop.set_playername("锅炉房老李");
  troop.set_gonghuiname("瘸腿海鸥");
  troop.set_level(50);
  troop.set_zhanli(128400);
  troop.set_headcardid(10000009);
  // Place 5 holds the card that headcardid names, in colour 5. The other five places repeat one
  // soldier in colour 4.
  for (int place = 1; place <= 6; ++place) {
    auto& card = *troop.add_items();
    card.set_cardpos(place);
    card.set_cardid(place == 5 ? 10000009 : 10001023);
    card.set_cardcolor(place == 5 ? 5 : 4);
    card.set_cardlevel(50);
  }
  Sample::hear(troop);
});
const Sample workshop{kCCB_TechItem, openWorkshop};
const Sample study(kCCB_TechLevelUpPanel, [] {
  openWorkshop();
  // The level is not given and stays 0, which agrees with what openWorkshop() tells of technology
  // 4. The popup therefore compares rank 0 with rank 1.
  gameUI().openOrGet<TechLevelUpPanel>().show({.technology = config().table("technologyConfig")[4]});
});

}  // namespace
