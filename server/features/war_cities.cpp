// The cities: whose they are, who guards them, and what the player can do there.
#include "account.pb.h"
#include "answers.h"
#include "lists.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

// Guards that post puts into a city, and captains who join a fire that the player lights.
constexpr int kGuards = 3, kAllies = 2;

Row rowOf(Player& player, int id) { return player.world.tables.row("cityConfig", id); }

// Goes by who holds the neighbours now, so a country can reach further as soon as it has taken a
// city.
bool borders(Player& player, int country, int id) {
  return std::ranges::any_of(neighbours(player, id),
                             [&](int near) { return cityOf(player, near).countryid() == country; });
}

City look(const CityQueryRequestMessage& asked, Player& player) {
  // This is a copy, while ignite and reinforce take a reference. What is set below goes into the
  // answer and leaves the stored city as it was.
  City city = openCity(player, asked.cityid());
  // One deadline serves the whole siege, so the state has to tell whether these seconds are the
  // burning or the protection.
  const int left = siege.left(player, city.cityid());
  city.set_ismycountrycity(city.countryid() == countryOf(player));
  if (city.state() == all::CITY_PRE_FIGHT) city.set_fightresttime(left);
  if (city.state() == all::CITY_PROTECT) city.set_protecttime(left);
  if (isCapital(player, city.cityid()) && !city.ismycountrycity()) {  // nobody can set fire to it
    city.set_state(all::CITY_PROTECT);
    city.set_protecttime(seasonLeft(player));
  }
  return city;
}

// Compares whole hours, both ends included: with an end of 22 it still passes at 22:59. The start
// may not be later than the end, or no hour passes.
bool mayLight(Player& player, bool wild) {
  const int hour = localTime(player.now()).tm_hour;
  const std::string end = wild ? "Yecheng" : "";
  return hour >= rules(player).num("startTime" + end) && hour <= rules(player).num("endTime" + end);
}

// The checks of the city come before muster, because muster takes the troops out of the hall and a
// refusal after that would come too late.
IgnitionResultMessage ignite(const IgnitionRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  const int country = countryOf(player);
  if (city.countryid() == country) throw Refused{"这是自己国家的城市"};
  if (isCapital(player, city.cityid())) throw Refused{"都城的城墙太厚，点不着"};
  if (city.state() != all::CITY_PEACE) throw Refused{"这座城市现在不能点火"};
  if (!borders(player, country, city.cityid())) throw Refused{"不是临城，不能点火"};
  if (!mayLight(player, city.countryid() == kWild)) throw Refused{"现在不是点火时间"};
  auto troops = muster(player, asked.formations());
  // The allies stand behind the player's troops. A siege takes its fighters from the front of the
  // list, so the player's own fight first.
  std::ranges::move(captainsOf(player, country, kAllies), std::back_inserter(troops));
  light(player, city, country, troops);
  IgnitionResultMessage result;
  // Lighting leaves the holder alone, so this is still the country under attack.
  result.set_countryid(city.countryid());
  result.set_cityid(city.cityid());
  return result;
}

FillFormationToCityResultMessage reinforce(const FillFormationToCityRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  const bool attacks = asked.type() == 1;
  // Attackers may join only a siege that their own country has begun. Defenders may come at any
  // time, in peace too.
  if (attacks ? !isBesieged(city) || city.attackcountryid() != countryOf(player)
              : city.countryid() != countryOf(player))
    throw Refused{"不能向这座城市增兵"};
  // A decided city keeps its state until the deadline runs out and end is called. A troop that
  // joined an emptied side before that would change who gets the city.
  if (city.state() == all::CITY_FIGHT && isDecided(player, city)) throw Refused{"战斗已结束!"};
  // During the fight both sides are fighting. Before it the attackers are on the march, and
  // defenders are simply defending.
  const Place where = city.state() == all::CITY_FIGHT ? fighting : attacks ? marching : defending;
  for (auto& one : muster(player, asked.formations()))
    add(attacks ? city.mutable_attackzhenrongs() : city.mutable_defensezhenrongs(), player, one, where);
  if (isBesieged(city)) changed(player, city);  // its reports count the armies
  return {};
}

// All of the guild's troops go back to its hall; the guards stay.
BackFormationFromCityResultMessage withdraw(const BackFormationFromCityRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  if (!commands(player)) throw Refused{"只有军团长才能撤回部队"};
  // Once this has passed, the city is at peace or protected, so no duel can be counting on these
  // troops.
  if (city.countryid() != countryOf(player) || isBesieged(city)) throw Refused{"战斗中的部队不能撤回"};
  // Has to be a copy, because the list is emptied and then filled again from it.
  const Troops before = city.defensezhenrongs();
  city.clear_defensezhenrongs();
  for (auto& one : before) {
    // Guards are known by their missing playeruid, which post doesn't set. The others go through
    // add, which also changes the state in the barracks if the troop is the player's.
    if (one.playeruid().empty()) *city.add_defensezhenrongs() = one;
    else add(&hall(player), player, one, inHall);
  }
  BackFormationFromCityResultMessage result;
  result.set_countryid(city.countryid());
  result.set_cityid(city.cityid());
  return result;
}

const Answers registered{look, ignite, reinforce, withdraw};

}  // namespace

City& cityOf(Player& player, int id) { return player.of<City>(std::to_string(id)); }
Row rules(Player& player) { return player.world.tables["guozhanGeneralConfig"]; }
bool isCapital(Player& player, int id) { return rowOf(player, id).num("type") == 1; }
bool isBesieged(const City& city) { return city.state() == all::CITY_PRE_FIGHT || city.state() == all::CITY_FIGHT; }

// Ids that come from a request go through here, since cityOf doesn't look whether the table has
// such a city.
City& openCity(Player& player, int id) {
  needCountry(player);
  if (!rowOf(player, id)) throw Refused{"没有这座城市"};
  return cityOf(player, id);
}

std::vector<int> cities(Player& player) {
  std::vector<int> ids;
  for (const Row row : player.world.tables["cityConfig"]) ids.push_back(row.id());
  return ids;
}

// A cell of "3,7,12" gives 3, 7 and 12, in the order of the table.
std::vector<int> neighbours(Player& player, int id) {
  std::vector<int> ids;
  std::istringstream list(rowOf(player, id).text("neighborCityId"));
  for (std::string one; std::getline(list, one, ',');) ids.push_back(std::atoi(one.c_str()));
  return ids;
}

// Reads the holder and the state from the city, so call it after both are set.
void changed(Player& player, const City& city) {
  RefreshMapInfoResultMessage push;
  auto& now = *push.mutable_refreshcity();
  now.set_cityid(city.cityid());
  now.set_countryid(city.countryid());
  now.set_state(city.state());
  player.push(push);
}

// A troop that is already in the list is left as it is, and its place isn't changed either. The
// troop comes by value, so the new state doesn't reach the caller's copy.
void add(Troops* troops, Player& player, Troop troop, Place where) {
  if (find(troops, &Troop::fid, troop.fid())) return;
  troop.set_state(where);
  place(player, troop, where);
  *troops->Add() = std::move(troop);
}

// In peace the city has its own guards, and the player's troops; other captains go home. The guards' level, their number
// and how much stronger those of a weak country are stand in their id.
void post(Player& player, City& city) {
  auto& troops = *city.mutable_defensezhenrongs();
  // Takes the old guards away too. Their ids hold a level, so after the player has risen add
  // wouldn't see them as the same, and they would stand beside the new ones.
  eraseIf(&troops, [&](auto& one) { return !isOwn(player, one); });
  // A player of level 40 meets guards of level 28 in a wild city and of 37 in a country's. Low
  // levels stop at 1.
  const int level = std::max(1, player.role().level() - (city.countryid() == kWild ? 12 : 3));
  const int stronger = guardBonus(player, city.countryid());
  for (int n = 1; n <= kGuards; ++n) {
    Troop guard;
    // For level 37 and a bonus of 10 the first is NPC_37_1_10. The number in the middle keeps the
    // three apart, or add would drop two of them. guardsOf reads the bonus back from behind the
    // last underscore.
    guard.set_fid(fmt::format("NPC_{}_{}_{}", level, n, stronger));
    guard.set_cardid(soldierKind(player, n));
    guard.set_cardlevel(level);
    guard.set_name(fmt::format("守军{}队", n));
    add(&troops, player, guard, defending);
  }
}

// Takes the player's troops out of both sides without asking about sieges, unlike leaveCity. Their
// state in the barracks isn't changed here; comeHome does that.
void leaveCities(Player& player) {
  for (int id : cities(player))
    for (auto* side : {cityOf(player, id).mutable_attackzhenrongs(), cityOf(player, id).mutable_defensezhenrongs()})
      eraseIf(side, [&](auto& one) { return isOwn(player, one); });
}

// Returns a reference, so noteCities writes through it and beginSeason reads the same number.
int64_t& noted(Player& player, int id) { return player.number(fmt::format("war city {}", id)); }
void noteCities(Player& player) {
  for (int id : cities(player)) noted(player, id) = cityOf(player, id).countryid();
}

void beginSeason(Player& player) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    // Everything of the last season goes, the troops included, so post finds an empty list below.
    city.Clear();
    // A noted holder comes first, then the country whose home it is, then nobody. With 3 noted and
    // home 2 the city goes to 3; with 0 noted it goes to 2.
    const int holder = int(noted(player, id)), home = rowOf(player, id).num("home");
    city.set_cityid(id);
    city.set_countryid(holder ? holder : home ? home : kWild);
    city.set_state(all::CITY_PEACE);
    // Needs the holder to be set, since the guards' level and bonus depend on him.
    post(player, city);
  }
  // The cities have just dropped the player's troops, so the barracks must have them at home
  // again. Then the old deadlines are stopped, or one of them would move a city that is now at
  // peace.
  comeHome(player);
  beginSieges(player);
}

int citiesOf(Player& player, int country) {
  return int(std::ranges::count_if(cities(player), [&](int id) { return cityOf(player, id).countryid() == country; }));
}

// Adds to the list that it is given, without emptying it first.
void showCities(Player& player, google::protobuf::RepeatedPtrField<own::CityStruct>* shown) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    auto& one = *shown->Add();
    one.set_cityid(id);
    one.set_countryid(city.countryid());
    one.set_state(city.state());
  }
}

// Returns false if the troop is in no city. It only leaves the city's list here; callBack sets its
// state in the barracks.
bool leaveCity(Player& player, const std::string& fID) {
  for (int id : cities(player)) {
    auto& city = cityOf(player, id);
    for (auto* side : {city.mutable_attackzhenrongs(), city.mutable_defensezhenrongs()}) {
      auto* troop = find(side, &Troop::fid, fID);
      if (!troop) continue;
      // Refuses before anything is erased, so the troop stays in the fight.
      if (isBesieged(city)) throw Refused{"战斗中的部队不能撤回"};
      erase(side, *troop);
      return true;
    }
  }
  return false;
}

// Searches the defenders first, then the attackers, and returns null if the troop is in neither
// list. The pointer leads into the city's own list, so copy the troop before that list changes.
const Troop* inCity(Player& player, int cityID, const std::string& fID) {
  auto& city = cityOf(player, cityID);
  auto* troop = find(city.mutable_defensezhenrongs(), &Troop::fid, fID);
  return troop ? troop : find(city.mutable_attackzhenrongs(), &Troop::fid, fID);
}

}  // namespace practice::war
