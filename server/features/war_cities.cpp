// Sieges. A lit city burns for some minutes, is fought for in rounds of a few duels, and is protected afterwards:
//   peace -> lit -> fought for -> protected -> peace
// The other countries light cities, too.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "lists.h"
#include "strength.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

using City = CityQueryResultMessage;
using Round = ZhanbaoDetailQueryResultMessage;
constexpr int kRound = 40, kProtected = 60, kBetweenSieges = 90;  // seconds
constexpr int kDuels = 5;                                         // in a round
constexpr int kMostSieges = 2, kGuards = 3, kAllies = 2;
constexpr int kNoNextRound = 86400;                  // the client asks again when the next round is due
constexpr int kKills = 5, kCoins = 100, kPaid = 10;  // of a duel, for its winner; the coins of so many a day
constexpr int kGuardCards[] = {10000032, 10001006, 10001019};

std::string key(int id) { return std::to_string(id); }
City& cityOf(Player& player, int id) { return player.of<City>(key(id)); }
Row rowOf(Player& player, int id) { return player.world.tables.row("cityConfig", id); }
Row rules(Player& player) { return player.world.tables["guozhanGeneralConfig"]; }
Round& roundOf(Player& player, int cityID, int round) { return player.of<Round>(fmt::format("{} {}", cityID, round)); }
ZhanbaoQueryResultMessage& reportsOf(Player& player, int id) { return player.of<ZhanbaoQueryResultMessage>(key(id)); }

std::vector<int> cities(Player& player) {
  std::vector<int> ids;
  for (const Row row : player.world.tables["cityConfig"]) ids.push_back(row.id());
  return ids;
}

std::vector<int> neighbours(Player& player, int id) {
  std::vector<int> ids;
  std::istringstream list(rowOf(player, id).text("neighborCityId"));
  for (std::string one; std::getline(list, one, ',');) ids.push_back(std::atoi(one.c_str()));
  return ids;
}

bool borders(Player& player, int country, int id) {
  return std::ranges::any_of(neighbours(player, id),
                             [&](int near) { return cityOf(player, near).countryid() == country; });
}

void changed(Player& player, const City& city) {
  RefreshMapInfoResultMessage push;
  auto& now = *push.mutable_refreshcity();
  now.set_cityid(city.cityid());
  now.set_countryid(city.countryid());
  now.set_state(city.state());
  player.push(push);
}

void add(Troops* troops, Player& player, Troop troop, Place where) {
  if (find(troops, &Troop::fid, troop.fid())) return;
  troop.set_state(where);
  place(player, troop, where);
  *troops->Add() = std::move(troop);
}

// The city's own guards; their number and level stand in their id.
void post(Player& player, City& city) {
  const int level = std::max(1, player.role().level() - (city.countryid() == kWild ? 12 : 6));
  for (int n = 1; n <= kGuards; ++n) {
    Troop guard;
    guard.set_fid(fmt::format("NPC_{}_{}", level, n));
    guard.set_cardid(kGuardCards[size_t(n) % std::size(kGuardCards)]);
    guard.set_cardlevel(level);
    guard.set_name(fmt::format("守军{}队", n));
    add(city.mutable_defensezhenrongs(), player, guard, defending);
  }
}

// A siege

extern const Deadline siege;

void light(Player& player, City& city, int country, const std::vector<Troop>& attackers) {
  const bool wild = city.countryid() == kWild;
  const int minutes = int(rules(player).num(wild ? "alarmTimeYecheng" : "alarmTime"));
  city.set_state(all::CITY_PRE_FIGHT);
  city.set_attackcountryid(country);
  city.set_defensecountryid(city.countryid());
  city.clear_attackzhenrongs();
  for (auto& one : attackers) add(city.mutable_attackzhenrongs(), player, one, marching);
  for (auto& one : captainsOf(player, country, kAllies)) add(city.mutable_attackzhenrongs(), player, one, marching);
  if (!wild)
    for (auto& one : captainsOf(player, city.countryid(), 1))
      add(city.mutable_defensezhenrongs(), player, one, defending);
  auto& reports = reportsOf(player, city.cityid());
  reports.Clear();
  reports.set_attackcountryid(country);
  reports.set_defensecountryid(city.countryid());
  ++player.number(fmt::format("war sieges {}", city.cityid()));
  siege.start(player, std::max(1, minutes) * 60, city.cityid());
  changed(player, city);
}

std::string keptAs(int cityID, int index) { return fmt::format("duel {} {}", cityID, index); }

// The same duel once more: its troops are what they were, except the player's own, whose fights are kept.
FightRecordResult duelOf(Player& player, int cityID, int index, const Troop& attack, const Troop& defence) {
  const auto number = player.number(fmt::format("war sieges {}", cityID)) * 1000 + index;
  return duel(player, crewOf(player, attack), crewOf(player, defence), uint32_t(number));
}

void fightRound(Player& player, City& city) {
  auto& reports = reportsOf(player, city.cityid());
  const int number = reports.roundzhanbao_size() + 1;
  int index = 0;
  if (number > 1) index = roundOf(player, city.cityid(), number - 1).rounds().rbegin()->index();
  auto& round = roundOf(player, city.cityid(), number);
  auto &attack = *city.mutable_attackzhenrongs(), &defence = *city.mutable_defensezhenrongs();
  round.Clear();
  round.set_round(number);
  *round.mutable_attack() = attack;
  *round.mutable_defense() = defence;
  round.set_totalattaknums(attack.size());
  round.set_totaldefensenums(defence.size());
  auto& told = *reports.add_roundzhanbao();
  told.set_round(number);
  told.set_type(0);
  told.set_prefightattacknums(attack.size());
  told.set_prefightdefensenums(defence.size());
  while (round.rounds_size() < kDuels && !attack.empty() && !defence.empty()) {
    auto& one = *round.add_rounds();
    one.set_index(++index);
    one.set_attackfid(attack[0].fid());
    one.set_defensefid(defence[0].fid());
    const auto record = duelOf(player, city.cityid(), index, attack[0], defence[0]);
    one.set_isattackwin(won(record));
    auto &winners = won(record) ? attack : defence, &losers = won(record) ? defence : attack;
    if (isOwn(player, attack[0]) || isOwn(player, defence[0])) {
      player.of<FightRecordResult>(keptAs(city.cityid(), index)) = record;
      did(player, deed::foughtInWar);
      if (player.daily("war duels")++ < kPaid)
        grant(player, money::war, isOwn(player, winners[0]) ? kCoins : kCoins / 2);
    }
    countKills(player, winners[0], kKills);
    fall(player, losers[0]);
    losers.erase(losers.begin());
  }
  told.set_roundendattacknums(attack.size());
  told.set_roundenddefensenums(defence.size());
}

bool isDecided(Player& player, const City& city) {
  return city.attackzhenrongs().empty() || city.defensezhenrongs().empty() ||
         reportsOf(player, city.cityid()).roundzhanbao_size() >= rules(player).num("guozhanRoundLimit");
}

void end(Player& player, City& city) {
  const bool taken = city.defensezhenrongs().empty() && !city.attackzhenrongs().empty();
  const Troops attackers = city.attackzhenrongs();
  city.clear_attackzhenrongs();
  if (taken) city.set_countryid(city.attackcountryid());
  for (auto& one : attackers) {
    if (taken) add(city.mutable_defensezhenrongs(), player, one, defending);
    else place(player, one, atHome);
  }
  city.set_state(all::CITY_PROTECT);
}

void moveOn(Player& player, int id) {
  auto& city = cityOf(player, id);
  if (city.state() == all::CITY_PRE_FIGHT) {
    city.set_state(all::CITY_FIGHT);
    for (auto* side : {city.mutable_attackzhenrongs(), city.mutable_defensezhenrongs()})
      for (auto& one : *side) {
        one.set_state(fighting);
        place(player, one, fighting);
      }
  }
  if (city.state() == all::CITY_FIGHT && !isDecided(player, city)) {
    fightRound(player, city);
    siege.start(player, kRound, id);
  } else if (city.state() == all::CITY_FIGHT) {
    end(player, city);
    siege.start(player, kProtected, id);
  } else {
    city.set_state(all::CITY_PEACE);
    reportsOf(player, id).clear_roundzhanbao();
    player.forget(fmt::format("duel {} ", id));
    post(player, city);
  }
  changed(player, city);
}
const Deadline siege{"siege", moveOn};

// What the others do

// Some city at peace, which isn't a capital, and a country next to it.
void lightSomewhere(Player& player) {
  std::vector<std::pair<int, int>> chances;
  int burning = 0;
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    burning += city.state() == all::CITY_PRE_FIGHT || city.state() == all::CITY_FIGHT;
    if (city.state() != all::CITY_PEACE || rowOf(player, id).num("type") == 1) continue;
    for (int near : neighbours(player, id)) {
      const int country = cityOf(player, near).countryid();
      if (country != kWild && country != city.countryid() && country != countryOf(player))
        chances.push_back({id, country});
    }
  }
  if (chances.empty() || burning >= kMostSieges) return;
  const auto [id, country] = chances[size_t(player.roll(int(chances.size())))];
  light(player, cityOf(player, id), country, captainsOf(player, country, 1 + player.roll(3)));
}

extern const Deadline others;
void othersMove(Player& player, int) {
  if (countryOf(player)) lightSomewhere(player);
  others.start(player, kBetweenSieges);
}
const Deadline others{"others move", othersMove};

// Answers

City& openCity(Player& player, int id) {
  needCountry(player);
  if (!rowOf(player, id)) throw Refused{"没有这座城市"};
  return cityOf(player, id);
}

City look(const CityQueryRequestMessage& asked, Player& player) {
  City city = openCity(player, asked.cityid());
  const int left = siege.left(player, city.cityid());
  city.set_ismycountrycity(city.countryid() == countryOf(player));
  if (city.state() == all::CITY_PRE_FIGHT) city.set_fightresttime(left);
  if (city.state() == all::CITY_PROTECT) city.set_protecttime(left);
  return city;
}

ZhanbaoQueryResultMessage report(const ZhanbaoQueryRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  auto reports = reportsOf(player, city.cityid());
  if (city.state() == all::CITY_PEACE) return reports;
  const bool goesOn =
      city.state() == all::CITY_PRE_FIGHT || (city.state() == all::CITY_FIGHT && !isDecided(player, city));
  auto& next = *reports.add_roundzhanbao();
  next.set_round(reports.roundzhanbao_size());
  next.set_type(goesOn ? 1 : 2);
  next.set_fighttime(goesOn ? siege.left(player, city.cityid()) : kNoNextRound);
  const auto attack = city.attackzhenrongs_size(), defence = city.defensezhenrongs_size();
  next.set_roundendattacknums(attack);
  next.set_roundenddefensenums(defence);
  const bool first = reports.roundzhanbao_size() == 1;
  next.set_prefightattacknums(first ? attack : reports.roundzhanbao(0).prefightattacknums());
  next.set_prefightdefensenums(first ? defence : reports.roundzhanbao(0).prefightdefensenums());
  return reports;
}

Round details(const ZhanbaoDetailQueryRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  if (asked.round() < 1 || asked.round() > reportsOf(player, city.cityid()).roundzhanbao_size())
    throw Refused{"没有这场战报"};
  return roundOf(player, city.cityid(), asked.round());
}

FightRecordResult tell(Player& player, const std::string& historyKey) {
  int id = 0, index = 0;
  if (sscanf(historyKey.c_str(), "CountryWar_%d_%d", &id, &index) != 2) throw Refused{"没有这场战报"};
  if (FightRecordResult kept; player.read(kept, keptAs(id, index)) && kept.selfcardinfo_size()) return kept;
  openCity(player, id);
  for (int n = 1; n <= reportsOf(player, id).roundzhanbao_size(); ++n) {
    auto& round = roundOf(player, id, n);
    auto* duel = find(round.mutable_rounds(), &all::ZhanbaoStruct::index, index);
    if (!duel) continue;
    auto* attack = find(round.mutable_attack(), &Troop::fid, duel->attackfid());
    auto* defence = find(round.mutable_defense(), &Troop::fid, duel->defensefid());
    if (attack && defence) return duelOf(player, id, index, *attack, *defence);
  }
  throw Refused{"没有这场战报"};
}
const Reports sieges{"CountryWar_", tell};

bool mayLight(Player& player, bool wild) {
  const int hour = localTime(player.now()).tm_hour;
  const std::string end = wild ? "Yecheng" : "";
  return hour >= rules(player).num("startTime" + end) && hour <= rules(player).num("endTime" + end);
}

IgnitionResultMessage ignite(const IgnitionRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  const int country = countryOf(player);
  if (city.countryid() == country) throw Refused{"这是自己国家的城市"};
  if (rowOf(player, city.cityid()).num("type") == 1) throw Refused{"都城的城墙太厚，点不着"};
  if (city.state() != all::CITY_PEACE) throw Refused{"这座城市现在不能点火"};
  if (!borders(player, country, city.cityid())) throw Refused{"不是临城，不能点火"};
  if (!mayLight(player, city.countryid() == kWild)) throw Refused{"现在不是点火时间"};
  light(player, city, country, muster(player, asked.formations()));
  IgnitionResultMessage result;
  result.set_countryid(city.countryid());
  result.set_cityid(city.cityid());
  return result;
}

FillFormationToCityResultMessage reinforce(const FillFormationToCityRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  const bool attacks = asked.type() == 1,
             besieged = city.state() == all::CITY_PRE_FIGHT || city.state() == all::CITY_FIGHT;
  if (attacks ? !besieged || city.attackcountryid() != countryOf(player) : city.countryid() != countryOf(player))
    throw Refused{"不能向这座城市增兵"};
  if (city.state() == all::CITY_FIGHT && isDecided(player, city)) throw Refused{"战斗已结束!"};
  const Place where = city.state() == all::CITY_FIGHT ? fighting : attacks ? marching : defending;
  for (auto& one : muster(player, asked.formations()))
    add(attacks ? city.mutable_attackzhenrongs() : city.mutable_defensezhenrongs(), player, one, where);
  return {};
}

// All of the guild's troops go back to its hall; the guards stay.
BackFormationFromCityResultMessage withdraw(const BackFormationFromCityRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  if (!commands(player)) throw Refused{"只有军团长才能撤回部队"};
  if (city.countryid() != countryOf(player) || city.state() == all::CITY_PRE_FIGHT || city.state() == all::CITY_FIGHT)
    throw Refused{"战斗中的部队不能撤回"};
  const Troops before = city.defensezhenrongs();
  city.clear_defensezhenrongs();
  for (auto& one : before) {
    if (one.playeruid().empty()) *city.add_defensezhenrongs() = one;
    else add(&hall(player), player, one, inHall);
  }
  BackFormationFromCityResultMessage result;
  result.set_countryid(city.countryid());
  result.set_cityid(city.cityid());
  return result;
}

const Answers registered{look, report, details, ignite, reinforce, withdraw};

// "siege 8 2": this city is lit by this country.
const Command siegeCommand("siege", [](Player& player, std::istream& words) {
  int id = 0, country = 0;
  words >> id >> country;
  if (countryOf(player) && rowOf(player, id))
    light(player, cityOf(player, id), country, captainsOf(player, country, 3));
});

}  // namespace

void leaveCities(Player& player) {
  for (int id : cities(player))
    for (auto* side : {cityOf(player, id).mutable_attackzhenrongs(), cityOf(player, id).mutable_defensezhenrongs()})
      side->erase(std::remove_if(side->begin(), side->end(), [&](auto& one) { return isOwn(player, one); }),
                  side->end());
}

void beginSeason(Player& player) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    city.Clear();
    siege.stop(player, id);
    const int home = int(rowOf(player, id).num("home"));
    city.set_cityid(id);
    city.set_countryid(home ? home : kWild);
    city.set_state(all::CITY_PEACE);
    reportsOf(player, id).Clear();
    post(player, city);
  }
  comeHome(player);
  others.start(player, kBetweenSieges);
}

int citiesOf(Player& player, int country) {
  return int(std::ranges::count_if(cities(player), [&](int id) { return cityOf(player, id).countryid() == country; }));
}

void showCities(Player& player, google::protobuf::RepeatedPtrField<own::CityStruct>* shown) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    auto& one = *shown->Add();
    one.set_cityid(id);
    one.set_countryid(city.countryid());
    one.set_state(city.state());
  }
}

bool leaveCity(Player& player, const std::string& fID) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    for (auto* side : {city.mutable_attackzhenrongs(), city.mutable_defensezhenrongs()}) {
      auto* troop = find(side, &Troop::fid, fID);
      if (!troop) continue;
      if (city.state() == all::CITY_PRE_FIGHT || city.state() == all::CITY_FIGHT) throw Refused{"战斗中的部队不能撤回"};
      erase(side, *troop);
      return true;
    }
  }
  return false;
}

const Troop* inCity(Player& player, int cityID, const std::string& fID) {
  auto& city = cityOf(player, cityID);
  auto* troop = find(city.mutable_defensezhenrongs(), &Troop::fid, fID);
  return troop ? troop : find(city.mutable_attackzhenrongs(), &Troop::fid, fID);
}

}  // namespace practice::war
