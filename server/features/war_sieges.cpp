// How a city is fought for. It burns for some minutes, so that both sides can send troops; then they meet one by one, a
// few in each round. Who wins goes on with the wounds that he has. Afterwards the city is left alone for an hour.
//   peace -> lit -> fought for -> protected -> peace
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "fighter.h"
#include "goods.h"
#include "lists.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

using Round = ZhanbaoDetailQueryResultMessage;
// What moveOn waits after a round, and after the end of the siege.
constexpr int kRound = 40, kProtected = 3600;        // seconds
constexpr int kDuels = 5;                            // in a round
constexpr int kNoNextRound = 86400;                  // the client asks again when the next round is due
constexpr int kDefenders = 2;                        // captains who come to their country's city when it burns
constexpr int kAttackers = 3, kMore = 3;             // who set out with a country: so many, and up to so many more
constexpr int kAtOnce = 2;                           // countries that set out at the same hour
constexpr int kKills = 5, kCoins = 100, kPaid = 10;  // of a duel, for its winner; the coins of so many a day

// Round 2 of city 8 is kept as "8 2". The key doesn't name the siege, so the next siege of this
// city uses the same ones.
Round& roundOf(Player& player, int cityID, int round) { return player.of<Round>(fmt::format("{} {}", cityID, round)); }
ZhanbaoQueryResultMessage& reportsOf(Player& player, int id) {
  return player.of<ZhanbaoQueryResultMessage>(std::to_string(id));
}
// Wounds and records of a city share the beginning "duel 8 ", so that forgetSiege can drop them
// together. Behind it stands a troop's id, a duel's index, or an index and a side.
std::string keptAs(int cityID, const auto& what) { return fmt::format("duel {} {}", cityID, what); }

// Wounds: what each of a troop's six places has lost of its health, in thousandths, ten bits for each.

constexpr int kAll = 1000, kBits = 10;

int64_t& woundsOf(Player& player, int cityID, const Troop& troop) { return player.number(keptAs(cityID, troop.fid())); }
// What a troop had lost when this duel began. The troop's own wounds change with its next duel, so
// a duel could not be shown again from them.
int64_t& woundsBefore(Player& player, int cityID, int index, const char* side) {
  return player.number(keptAs(cityID, fmt::format("{} {}", index, side)));
}

std::vector<Fighter> fightersOf(Player& player, const Troop& troop, int side, int64_t wounds) {
  std::vector<Fighter> all;
  for (auto& who : crewOf(player, troop)) {
    // If the second place has lost 250, it is stored as 250 << 10. Shifted back and masked it is
    // 250 again, and a hero with a limit of 2000 enters with 1500.
    const int lost = int(wounds >> kBits * (who.slot - 1) & ((1 << kBits) - 1));
    // The fallen don't enter at all, so their places stay empty for the rest of the siege.
    if (lost >= kAll) continue;
    auto& f = all.emplace_back(fighter(player, who, side));
    // Rounding down could leave nothing of a small limit, and a living fighter must start with at
    // least 1.
    f.card.set_hp(std::max(1, int(int64_t(f.card.hplimit()) * (kAll - lost) / kAll)));
  }
  return all;
}

// The reverse of fightersOf. Places of the attackers are positive and those of the defenders
// negative, so the side decides which fighters are counted.
int64_t woundsOf(const std::vector<Fighter>& all, bool attackers) {
  int64_t wounds = 0;
  for (int slot = 1; slot <= 6; ++slot) {
    const auto f = std::ranges::find(all, attackers ? slot : -slot, [](auto& one) { return one.card.pos(); });
    const int left = f == all.end() ? 0 : int(int64_t(f->card.hp()) * kAll / f->card.hplimit());
    const bool alive = f != all.end() && f->alive();
    // 1000 is kept for the dead and for places where nobody stood. A living fighter stops at 999:
    // with 1 of 5000 left he would round to 1000 and be missing from the next duel, but so he
    // returns with 5.
    wounds |= int64_t(alive ? std::min(kAll - left, kAll - 1) : kAll) << kBits * (slot - 1);
  }
  return wounds;
}

struct Duel {
  FightRecordResult record;
  int64_t wounds;  // of who has won
};

// Fights a duel, in the same way whenever it is shown. Only those with the player's own troops are kept: his troops
// change.
Duel duelOf(Player& player, int cityID, int index, const Troop& attack, const Troop& defence) {
  // Reads the wounds noted for this index, not the troop's present ones, so they must be noted
  // before the first call. The attackers go in first, and this order has to stay the same for the
  // fight to come out the same.
  auto all = fightersOf(player, attack, 1, woundsBefore(player, cityID, index, "attack"));
  std::ranges::move(fightersOf(player, defence, -1, woundsBefore(player, cityID, index, "defence")),
                    std::back_inserter(all));
  // The seed: duel 12 of the city's seventh siege gets 7012. light raises the number of the siege,
  // so the next siege's duels don't repeat these.
  const auto number = player.number(fmt::format("war sieges {}", cityID)) * 1000 + index;
  auto record = fightOut(all, FightRules{}.rounds, uint32_t(number));
  const auto wounds = woundsOf(all, won(record));
  return {std::move(record), wounds};
}

// A siege

void fightOne(Player& player, City& city, Round& round, int index) {
  const int id = city.cityid();
  auto &attack = *city.mutable_attackzhenrongs(), &defence = *city.mutable_defensezhenrongs();
  auto& one = *round.add_rounds();
  one.set_index(index);
  one.set_attackfid(attack[0].fid());
  one.set_defensefid(defence[0].fid());
  // Must come before duelOf, which starts from these numbers both now and when the duel is shown
  // later.
  woundsBefore(player, id, index, "attack") = woundsOf(player, id, attack[0]);
  woundsBefore(player, id, index, "defence") = woundsOf(player, id, defence[0]);
  const auto duel = duelOf(player, id, index, attack[0], defence[0]);
  one.set_isattackwin(won(duel.record));
  auto &winners = one.isattackwin() ? attack : defence, &losers = one.isattackwin() ? defence : attack;
  // Written under the troop's id, so the next duel of this troop begins with them.
  woundsOf(player, id, winners[0]) = duel.wounds;
  // Has to be asked while both troops are still in their lists.
  if (isOwn(player, attack[0]) || isOwn(player, defence[0])) {
    player.of<FightRecordResult>(keptAs(id, index)) = duel.record;
    did(player, deed::foughtInWar);
    // The first ten duels of a day with an own troop pay: 100 if it wins, 50 if it loses. Duels
    // between others don't use up the ten.
    if (player.daily("war duels")++ < kPaid) grant(player, coin::war, isOwn(player, winners[0]) ? kCoins : kCoins / 2);
  }
  countKills(player, winners[0], kKills);
  // The loser must still be in the list here. fall does nothing for troops that aren't the
  // player's.
  fall(player, losers[0]);
  losers.erase(losers.begin());
}

// Expects that the siege isn't decided, as moveOn checks. Then both sides have a troop and each
// round has at least one duel, which the index below relies on.
void fightRound(Player& player, City& city) {
  auto& reports = reportsOf(player, city.cityid());
  const int number = reports.roundzhanbao_size() + 1;
  int index = 0;
  // Duels are counted through the whole siege: if the first round had duels 1 to 5, the second
  // begins with 6. So city and index are enough to name one.
  if (number > 1) index = roundOf(player, city.cityid(), number - 1).rounds().rbegin()->index();
  auto& round = roundOf(player, city.cityid(), number);
  auto &attack = *city.mutable_attackzhenrongs(), &defence = *city.mutable_defensezhenrongs();
  // The key may still hold a round of an earlier siege of this city.
  round.Clear();
  // The armies are copied as they are before the first duel. Beaten troops leave the city's lists,
  // and tell needs to find them here.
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
  while (round.rounds_size() < kDuels && !attack.empty() && !defence.empty()) fightOne(player, city, round, ++index);
  // Counted after the duels, while the numbers above were taken before them.
  told.set_roundendattacknums(attack.size());
  told.set_roundenddefensenums(defence.size());
}

void end(Player& player, City& city) {
  // The attackers get the city only if no defender is left. If the rounds run out with troops on
  // both sides, it stays with its holder.
  if (city.defensezhenrongs().empty() && !city.attackzhenrongs().empty()) {
    city.set_countryid(city.attackcountryid());
    // After the swap the winners are the defenders and the list of attackers is empty, so the loop
    // below sends nobody home.
    city.mutable_defensezhenrongs()->Swap(city.mutable_attackzhenrongs());
  }
  for (auto& one : city.attackzhenrongs()) place(player, one, atHome);
  city.clear_attackzhenrongs();
  for (auto& one : *city.mutable_defensezhenrongs()) {
    one.set_state(defending);
    place(player, one, defending);
  }
  // Only the state is set here; moveOn starts the hour of protection.
  city.set_state(all::CITY_PROTECT);
}

// Called whenever the city's deadline runs out, and goes one step further each time. A siege of
// two rounds fights at once when the burning ends, again after 40 seconds, and ends 40 seconds
// later.
void moveOn(Player& player, int id) {
  auto& city = cityOf(player, id);
  const bool wasMine = city.countryid() == countryOf(player);
  // No else follows: the first round is fought in the same call. If one side has nobody by now,
  // the siege is decided already and ends without a round.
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
    // The reports can be read as long as the city is protected, and go only now.
    forgetSiege(player, id);
    post(player, city);
  }
  changed(player, city);
  if ((city.countryid() == countryOf(player)) != wasMine) player.push(warOf(player));  // it yields more or less now
}

// What the countries do by themselves

struct Plan {
  int city, country, appeal;
};

// Poor countries choose first. They go where there is more than at home and fewer troops defend it.
std::optional<Plan> planOf(Player& player) {
  std::optional<Plan> best;
  // Countries that are attacking already. Each has one siege at a time.
  std::set<int> busy;
  for (int id : cities(player))
    if (isBesieged(cityOf(player, id))) busy.insert(cityOf(player, id).attackcountryid());
  for (int id : cities(player)) {
    const auto& city = cityOf(player, id);
    if (city.state() != all::CITY_PEACE || isCapital(player, id)) continue;
    // A wild city has no country whose cities could be counted, so it passes for one with two.
    const int riches = city.countryid() == kWild ? 2 : citiesOf(player, city.countryid());
    for (int near : neighbours(player, id)) {
      const int country = cityOf(player, near).countryid();
      if (country == kWild || country == city.countryid() || busy.contains(country)) continue;
      // A holder with 5 cities, a neighbour with 2, 3 troops in defence and a roll of 4 give 4 * 3
      // - 3 + 4 = 13. The roll is from 0 to 7, so it can outweigh the difference of one city.
      const int appeal = 4 * (riches - citiesOf(player, country)) - city.defensezhenrongs_size() + player.roll(8);
      if (!best || appeal > best->appeal) best = {id, country, appeal};
    }
  }
  return best;
}

// Declared ahead because waitForHour starts this deadline, while its definition needs setOut,
// which calls waitForHour.
extern const Deadline others;

// The next of the hours at which the countries set out.
void waitForHour(Player& player) {
  std::tm then = localTime(player.moment());
  const Row hours = rules(player).rows("siegeHours");
  // The first hour of tomorrow, if none is left today. With the hours 12 and 20, 13 o'clock gives
  // 20, and 21 o'clock gives 36, which mktime turns into 12 of the next day. The first row must be
  // the earliest hour.
  int next = 24 + hours[0].num();
  for (const Row hour : hours)
    if (hour.num() > then.tm_hour) next = std::min(next, hour.num());
  then.tm_hour = next;
  then.tm_min = then.tm_sec = 0;
  then.tm_isdst = -1;  // the clocks may change before
  others.start(player, std::mktime(&then) - player.moment());
}

// A country that has only its capital left sends as many as may come.
void setOut(Player& player, int) {
  if (!isSeason(player)) return;  // the next one begins anew
  // The plan is made anew for each, since the siege just lit makes its city and its country drop
  // out of the choice.
  for (int n = 0; countryOf(player) && n < kAtOnce; ++n)
    if (const auto plan = planOf(player)) {
      // Usually 3 to 5 troops, or 6 from a country with one city, as far as it has that many
      // captains.
      const int more = citiesOf(player, plan->country) > 1 ? player.roll(kMore) : kMore;
      light(player, cityOf(player, plan->city), plan->country, captainsOf(player, plan->country, kAttackers + more));
    }
  // Also when nobody has set out, or the countries would stay at home from then on.
  waitForHour(player);
}
const Deadline others{"others move", setOut};

// Reports

ZhanbaoQueryResultMessage report(const ZhanbaoQueryRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  // A copy, because the line added below is only for this answer. A stored one would count as a
  // round that has been fought.
  auto reports = reportsOf(player, city.cityid());
  if (city.state() == all::CITY_PEACE) return reports;
  const bool goesOn =
      city.state() == all::CITY_PRE_FIGHT || (city.state() == all::CITY_FIGHT && !isDecided(player, city));
  auto& next = *reports.add_roundzhanbao();
  // The new line is counted already, so after two rounds this is 3.
  next.set_round(reports.roundzhanbao_size());
  // 1 for a round still to come, 2 when the siege is over; fightRound gives 0 to those that were
  // fought.
  next.set_type(goesOn ? 1 : 2);
  next.set_fighttime(goesOn ? siege.left(player, city.cityid()) : kNoNextRound);
  const auto attack = city.attackzhenrongs_size(), defence = city.defensezhenrongs_size();
  next.set_roundendattacknums(attack);
  next.set_roundenddefensenums(defence);
  // The line shows the armies as they were at the start of the first round, next to what is left
  // of them now. Before that round both are the same.
  const bool first = reports.roundzhanbao_size() == 1;
  next.set_prefightattacknums(first ? attack : reports.roundzhanbao(0).prefightattacknums());
  next.set_prefightdefensenums(first ? defence : reports.roundzhanbao(0).prefightdefensenums());
  return reports;
}

Round details(const ZhanbaoDetailQueryRequestMessage& asked, Player& player) {
  auto& city = openCity(player, asked.cityid());
  // Rounds count from 1. The upper bound also keeps out rounds of an earlier siege, which stay
  // stored when the reports are cleared.
  if (asked.round() < 1 || asked.round() > reportsOf(player, city.cityid()).roundzhanbao_size())
    throw Refused{"没有这场战报"};
  return roundOf(player, city.cityid(), asked.round());
}

FightRecordResult tell(Player& player, const std::string& historyKey) {
  int id = 0, index = 0;
  // CountryWar_8_12 is duel 12 of city 8.
  if (sscanf(historyKey.c_str(), "CountryWar_%d_%d", &id, &index) != 2) throw Refused{"没有这场战报"};
  // Duels with the player's troops come from the kept record. The others are fought again, from
  // the armies that their round has noted.
  if (FightRecordResult kept; player.read(kept, keptAs(id, index)) && kept.selfcardinfo_size()) return kept;
  openCity(player, id);
  for (int n = 1; n <= reportsOf(player, id).roundzhanbao_size(); ++n) {
    auto& round = roundOf(player, id, n);
    auto* duel = find(round.mutable_rounds(), &all::ZhanbaoStruct::index, index);
    if (!duel) continue;
    auto* attack = find(round.mutable_attack(), &Troop::fid, duel->attackfid());
    auto* defence = find(round.mutable_defense(), &Troop::fid, duel->defensefid());
    if (attack && defence) return duelOf(player, id, index, *attack, *defence).record;
  }
  throw Refused{"没有这场战报"};
}
const Reports sieges{"CountryWar_", tell};
const Answers registered{report, details};

// "siege 8 2": this city is lit by this country.
const Command siegeCommand("siege", [](Player& player, std::istream& words) {
  int id = 0, country = 0;
  words >> id >> country;
  if (countryOf(player) && player.world.tables.row("cityConfig", id))
    light(player, cityOf(player, id), country, captainsOf(player, country, kAttackers));
});

}  // namespace

const Deadline siege{"siege", moveOn};

// Doesn't ask whether the city may be lit: ignite and planOf have looked at that before. Attackers
// go into the list in the given order, which is the order in which they fight.
void light(Player& player, City& city, int country, const std::vector<Troop>& attackers) {
  const bool wild = city.countryid() == kWild;
  const int minutes = rules(player).num(wild ? "alarmTimeYecheng" : "alarmTime");
  city.set_state(all::CITY_PRE_FIGHT);
  city.set_attackcountryid(country);
  city.set_defensecountryid(city.countryid());
  city.clear_attackzhenrongs();
  for (auto& one : attackers) add(city.mutable_attackzhenrongs(), player, one, marching);
  if (!wild)
    for (auto& one : captainsOf(player, city.countryid(), kDefenders))
      add(city.mutable_defensezhenrongs(), player, one, defending);
  // Clears the reports, so it has to come before the two countries are written into them.
  forgetSiege(player, city.cityid());
  auto& reports = reportsOf(player, city.cityid());
  reports.set_attackcountryid(country);
  reports.set_defensecountryid(city.countryid());
  // A new number gives this siege's duels other seeds than the last one's.
  ++player.number(fmt::format("war sieges {}", city.cityid()));
  // The table counts minutes: 5 make 300 seconds. At least one minute passes, so that there is
  // time to send troops.
  siege.start(player, std::max(1, minutes) * 60, city.cityid());
  changed(player, city);
}

// With a limit of 10 the tenth report decides it, even if both sides still have troops.
bool isDecided(Player& player, const City& city) {
  return city.attackzhenrongs().empty() || city.defensezhenrongs().empty() ||
         reportsOf(player, city.cityid()).roundzhanbao_size() >= rules(player).num("guozhanRoundLimit");
}

// The blank at the end of the key keeps city 1 apart from city 10. The rounds themselves stay, and
// fightRound clears each one before it uses it again.
void forgetSiege(Player& player, int cityID) {
  reportsOf(player, cityID).Clear();
  player.forget(fmt::format("duel {} ", cityID));
}

void beginSieges(Player& player) {
  for (int id : cities(player)) {
    siege.stop(player, id);
    forgetSiege(player, id);
  }
  waitForHour(player);
}

// Starts the deadline only if none is running, so calling this often doesn't put off the hour.
void keepSetOut(Player& player) {
  if (!others.left(player)) waitForHour(player);
}

}  // namespace practice::war
