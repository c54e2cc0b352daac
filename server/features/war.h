// The war of the six countries as one player's world has it: war.cpp knows the season, war_cities.cpp the map,
// war_sieges.cpp how a city is fought for, and war_troops.cpp by whom.
#pragma once
#include "days.h"
#include "fight.h"
#include "gonghui_fwd.h"
#include "guild.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"

namespace practice::war {

namespace own = netmessage::guozhan_pb;   // what a player is told of his own troops
namespace all = netmessage::guozhan2_pb;  // and of everybody's
using Troop = all::FormationStruct;
using Troops = google::protobuf::RepeatedPtrField<Troop>;

constexpr int kWild = 1111;  // the country of cities that have none
constexpr int kSoldierQuality = 4;
enum Place { inHall = 1, marching, fighting, atHome, defending };  // where a troop is

// The season
int countryOf(Player& player);                        // his guild's; 0: it has none yet
int needCountry(Player& player);                      // refuses without one
bool isSeason(Player& player);                        // the one that was begun still lasts
int seasonLeft(Player& player);                       // seconds
int guardBonus(Player& player, int country);          // percent, for the guards of the weakest
GuozhanQueryResultMessage warOf(Player& player);      // all that the chart shows
int killsBy(Player& player, const std::string& uid);  // since the season began
int killsOf(Player& player, const GHQueryResultMessage& guild);
void countKills(Player& player, const Troop& winner, int kills);
void leaveGuild(Player& player);  // his troops come home
void joinGuild(Player& player);   // of another country: all that he had for the war is lost

// The cities
using City = CityQueryResultMessage;
Row rules(Player& player);
std::vector<int> cities(Player& player);
std::vector<int> neighbours(Player& player, int id);
City& cityOf(Player& player, int id);
City& openCity(Player& player, int id);  // refuses without a country, and what is none
bool isCapital(Player& player, int id);
bool isBesieged(const City& city);
void noteCities(Player& player);   // whose they are, in numbers "war city ID"
void beginSeason(Player& player);  // as they are noted, or as they belong
int citiesOf(Player& player, int country);
void showCities(Player& player, google::protobuf::RepeatedPtrField<own::CityStruct>* cities);
void changed(Player& player, const City& city);  // tells the client
void add(Troops* troops, Player& player, Troop troop, Place where);
void post(Player& player, City& city);                   // its guards
bool leaveCity(Player& player, const std::string& fID);  // refuses in the middle of a siege; false: it is in none
const Troop* inCity(Player& player, int cityID, const std::string& fID);
void leaveCities(Player& player);  // all his troops, whatever goes on there

// Sieges
extern const Deadline siege;  // until a city's next state or round
void beginSieges(Player& player);
void keepSetOut(Player& player);  // the countries, by themselves
void light(Player& player, City& city, int country, const std::vector<Troop>& attackers);
bool isDecided(Player& player, const City& city);
void forgetSiege(Player& player, int cityID);

// The works
int rankOf(Player& player, int technology);
Training trainingOf(Player& player);                              // of all the player's troops
void showWorks(Player& player, ProduceQueryResultMessage& told);  // soldiers in the making, and how good they can get
void beginAnew(Player& player);                                   // no soldiers, nothing learnt

// The troops. Those of the player stand in his barracks; where they are sent, a copy goes.
ProduceQueryResultMessage& barracks(Player& player);
int soldierKind(Player& player, int n);  // a hero whom one of the technologies drills, each in turn
own::SoldierStruct& addSoldier(Player& player, int cardID, int stage);
void barracksChanged(Player& player);                             // tells the client
Troops& hall(Player& player);                                     // whom the guild's commander may send
int troopsIn(Player& player, const GHQueryResultMessage& guild);  // how many wait in its hall
std::vector<Stranger> crewOf(Player& player, const Troop& troop);
bool isOwn(Player& player, const Troop& troop);
std::optional<Troop> ownTroop(Player& player, const std::string& fID);  // wherever it is
// Takes them for a siege, the player's own from home and, for the commander, any from the hall: all or none.
std::vector<Troop> muster(Player& player, const google::protobuf::RepeatedPtrField<std::string>& ids);
void comeHome(Player& player);  // his troops are in no hall and no city any more, the others' have left the hall
void place(Player& player, const Troop& troop, Place where);  // only the player's own know where they are
void fall(Player& player, const Troop& troop);  // beaten: its soldiers are gone, its general is out for a while
// So many of them, each with a troop: of about the player's level, so that he can hold his own.
std::vector<Troop> troopsOf(Player& player, std::vector<const Captain*> captains, size_t count);
std::vector<Troop> captainsOf(Player& player, int country, int count);  // others who fight for this country

}  // namespace practice::war
