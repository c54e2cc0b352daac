// The season of the country war: a guild chooses its country, the countries' cities feed it.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "goods.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

// Keeps the monthly season of the war for one player: which country his guild fights for, how the
// countries compare, and what grain their cities bring him. Most of it is worked out on request
// from members, captains, cities and the clock; what is stored are numbers under keys that begin
// with "war ", and the guild hall's message. keepSeason turns the month and fills in a missing
// choice, so openWar and join call it first, and capital and signIn get it through needCountry.
// leaveGuild and joinGuild are a pair around a change of guild and hand the old country over in
// "war served".
constexpr int kCountries = 6, kMap = 3, kChoice = 1;
constexpr int kWarLevel = 35, kSeasonHours = 30 * 24;
constexpr int kFoodPerCity = 15, kHour = 3600, kMostHours = 24;
constexpr std::string_view kTides[] = {"涨潮", "满潮", "退潮", "枯潮"};

// The six guilds fight for the countries of their numbers; one that the player founds chooses.
std::string choice(Player& player) { return fmt::format("war country {}", player.role().gonghuiid()); }

// Added up in 64 bits, since the strength of a whole guild may be more than an int holds.
int64_t power(Player& player, int country) {
  int64_t sum = 0;
  for (auto* one : membersOf(player, country)) sum += one->power;
  return sum;
}

// A country's place by strength; 1 is the strongest.
int placeOf(Player& player, int country) {
  int place = 1;
  // Counts the countries that are strictly stronger, so equals share a place: strengths 50, 50 and
  // 30 give 1, 1 and 3. The country itself adds nothing.
  for (int other = 1; other <= kCountries; ++other) place += power(player, other) > power(player, country);
  return place;
}

std::vector<GHQueryResultMessage> guildsOf(Player& player, int country) {
  std::vector<GHQueryResultMessage> guilds{guildBy(player, country)};
  // A guild with a number above six is an extra one beside the country's own guild. Those up to
  // six are already in the list, and adding them again would count their members twice.
  if (country == countryOf(player) && player.role().gonghuiid() > kCountries) guilds.push_back(guildOf(player));
  return guilds;
}

own::CountryStruct describe(Player& player, int country) {
  own::CountryStruct one;
  one.set_countryid(country);
  one.set_havecitys(citiesOf(player, country));
  int people = 0;
  for (auto& guild : guildsOf(player, country)) people += guild.members_size();
  one.set_players(people);
  one.set_currresourceindex(placeOf(player, country));
  one.set_iscanchoice(true);
  return one;
}

// A row of weakCountryAddConfig: the last one is for the weakest country. 0: it isn't weak.
int weakness(Player& player, int country) {
  const int rows = int(player.world.tables["weakCountryAddConfig"].size());
  // With three rows, place 6 gives row 3, place 4 gives row 1, and places 1 to 3 give 0. Wild
  // cities belong to nobody who could be weak.
  return country == kWild ? 0 : std::max(0, placeOf(player, country) - kCountries + rows);
}

// Numbers the months without a gap across years, so that two dates are in the same season exactly
// if the numbers are equal. January 2024 is 124 * 12 + 0 + 1 = 1489.
int month(Player& player) {
  const std::tm local = localTime(player.now());
  return local.tm_year * 12 + local.tm_mon + 1;
}

// Grain

int yieldOf(Player& player) { return kFoodPerCity * citiesOf(player, countryOf(player)); }

// Declared ahead because bringIn starts the same deadline that calls it; a const object needs
// extern to be declared before it is defined.
extern const Deadline harvest;
void bringIn(Player& player, int) {
  // Without a country the deadline isn't started again; openWar does that once there is one.
  if (!countryOf(player)) return;
  // The hour that has just ended, and one more for each full hour by which now is ahead of the
  // moment: 9000 seconds make 1 + 2 = 3 hours.
  const int64_t hours = 1 + (player.now() - player.moment()) / kHour;
  // With two cities, 3 hours bring 3 * 30 = 90. At most a day is paid for, but the next start
  // counts all the hours, so that none of them comes up again.
  grant(player, coin::food, std::min<int64_t>(hours, kMostHours) * yieldOf(player));
  harvest.start(player, hours * kHour);
}
const Deadline harvest{"harvest", bringIn};

// A new month is a new season: the cities go back to whom they belonged, and each guild chooses anew. If a clock has
// only shown it for a moment, the old one goes on.
// If somebody else commands the guild, he chooses for it: any country but the strongest.
void keepSeason(Player& player) {
  // The new month is stored before anything else happens, so isSeason already holds for the calls
  // below and a second call in the same month changes nothing.
  const int64_t now = month(player), last = std::exchange(player.number("war season"), now);
  if (last != now) {
    // The order matters: the owners are noted under "war city " before turn handles these numbers,
    // and beginSeason sets up the cities from the notes. The very first time last is 0, and there
    // is no old season to note.
    if (last) noteCities(player);
    for (auto* its : {"war country ", "war kills ", "war city "}) turn(player, its, last, now);
    beginSeason(player);
  }
  keepSetOut(player);
  // Guilds up to six have their country by number and leave here, as do players without a guild
  // and commanders, who choose by join.
  if (countryOf(player) || !player.role().gonghuiid() || commands(player)) return;
  const int country = 1 + player.roll(kCountries);
  // If the draw hits the strongest, the next number is taken, and 6 is followed by 1: 6 % 6 + 1 =
  // 1.
  player.number(choice(player)) = placeOf(player, country) > 1 ? country : country % kCountries + 1;
}

// Answers

int arenaRank(Player& player) {
  const int64_t strength = player.role().zhanli();
  // Only stronger captains count, so the player stands ahead of those who are equal to him.
  return 1 + int(std::ranges::count_if(captainsOf(player), [strength](auto& one) { return one.power > strength; }));
}

GuozhanQueryResultMessage openWar(const GuozhanQueryRequestMessage&, Player& player) {
  keepSeason(player);
  // Started only if it isn't running. Otherwise each look at the page would put the grain off by
  // another hour.
  if (countryOf(player) && !harvest.left(player)) harvest.start(player, kHour);
  return warOf(player);
}

JoinGuozhanResultMessage join(const JoinGuozhanRequestMessage& asked, Player& player) {
  // Has to come before countryOf, or the choice of last month would still bar the guild from
  // choosing.
  keepSeason(player);
  const int country = asked.countryid();
  if (countryOf(player)) throw Refused{"本赛季已经选择过国家"};
  if (!commands(player)) throw Refused{"您不是军团长不能加入国战!"};
  if (country < 1 || country > kCountries) throw Refused{"没有这个国家"};
  if (placeOf(player, country) == 1) throw Refused{"不能加入战力最高的国家!"};
  player.number(choice(player)) = country;
  player.number("war served") = 0;  // he keeps what he had for the war: nothing has told him otherwise
  return {};
}

// Others fight on other islands, too: by the end of a season they have done so much there.
int killsElsewhere(const Captain& one) {
  // The level above the threshold times 2 to 6, depending on the rank: level 40 and rank 7 give 6
  // * (7 % 5 + 2) = 24. This is the sum for a full season; killsBy takes the part that is due so
  // far.
  return one.level < kWarLevel ? 0 : (one.level - kWarLevel + 1) * (one.rank % 5 + 2);
}

QueryMyCountryResultMessage capital(const QueryMyCountryRequestMessage&, Player& player) {
  QueryMyCountryResultMessage result;
  const int country = needCountry(player);
  *result.mutable_mycountry() = describe(player, country);
  for (auto& guild : guildsOf(player, country)) {
    auto& row = *result.add_itens();
    row.set_ghid(guild.selfghitem().ghid());
    row.set_ghname(guild.selfghitem().name());
    row.set_logo(guild.selfghitem().logo());
    row.set_membernum(guild.members_size());
    row.set_zhenrongs(troopsIn(player, guild));
    row.set_killnum(killsOf(player, guild));
  }
  // The page shows the last one on top.
  std::sort(result.mutable_itens()->begin(), result.mutable_itens()->end(),
            [](auto& a, auto& b) { return a.killnum() < b.killnum(); });
  return result;
}

// Rankings

using Ranking = google::protobuf::RepeatedPtrField<all::RankStruct>;
// Sorts, cuts and only then numbers the rows from 1. The sort is stable, so rows with equal
// numbers stay as they were added, lower countries first.
void place(Ranking* rows, int most) {
  std::stable_sort(rows->begin(), rows->end(), [](auto& a, auto& b) { return a.killnum() > b.killnum(); });
  if (rows->size() > most) rows->DeleteSubrange(most, rows->size() - most);
  int index = 0;
  for (auto& row : *rows) row.set_index(++index);
}

// killnum is what place sorts by, whatever it counts: kills for guilds and persons, but cities for
// countries.
void add(Ranking* rows, const std::string& name, const std::string& logo, int number, int country) {
  auto& row = *rows->Add();
  row.set_name(name);
  row.set_logo(logo);
  row.set_killnum(number);
  row.set_countryid(country);
}

GuozhanRankQueryResultMessage rankings(const GuozhanRankQueryRequestMessage&, Player& player) {
  constexpr int kMost = 50;
  const auto& role = player.role();
  GuozhanRankQueryResultMessage result;
  for (int country = 1; country <= kCountries; ++country) {
    const auto row = player.world.tables.row("countryConfig", country);
    add(result.mutable_countryrank(), row.text("name"), row.text("pic"), citiesOf(player, country), country);
    for (auto& guild : guildsOf(player, country)) {
      const auto& about = guild.selfghitem();
      add(result.mutable_gonghuirank(), about.name(), std::to_string(about.logo()), killsOf(player, guild), country);
      for (auto& one : guild.members()) {
        const bool self = one.playeruid() == role.playeruid();  // the guild's list may have an old name of his
        // Persons without kills are left out, while countries and guilds are listed even with 0.
        if (const int kills = killsBy(player, one.playeruid()))
          add(result.mutable_personrank(), self ? role.playername() : one.playername(),
              std::to_string(self ? role.headcardid() : one.headid()), kills, country);
      }
    }
  }
  for (auto* rows : {result.mutable_countryrank(), result.mutable_gonghuirank(), result.mutable_personrank()})
    place(rows, kMost);
  return result;
}

// The daily sign-in, in the guild's hall

CountrySignInResultMessage signIn(const CountrySignInRequestMessage& asked, Player& player) {
  needCountry(player);
  const auto row = player.world.tables.row("countrySignConfig", asked.type());
  auto& hall = player.of<HallQueryResultMessage>();
  if (!row) throw Refused{"没有这种签到"};
  // All refusals stand before the payment, so a second try on the same day costs nothing.
  if (hall.issign()) throw Refused{"今天已经签到过了"};
  if (const auto price = row.num("consumeDiamond")) pay(player, coin::diamond, price);
  grant(player, coin::food, row.num("gainFood"));
  hall.set_issign(true);
  // The day's number is what lasts; the flag in the message is set from it again by the date
  // handler below.
  player.daily("signed in for the country") = 1;
  hall.set_hallexp(hall.hallexp() + row.num("gainActive"));
  return {};
}

const Dot notSignedYet{guide_pb::country_hall_sign, [](Player& player) {
                         return countryOf(player) && !player.of<HallQueryResultMessage>().issign();
                       }};

const OnDate today([](Player& player) {
  player.of<HallQueryResultMessage>().set_issign(player.daily("signed in for the country"));
});

const Answers registered{openWar, join, capital, rankings, signIn};

// "country 1": the player's own guild fights for it from now on.
const Command country("country", [](Player& player, std::istream& words) {
  // Has to come first: a choice written under an old season would be dropped when the month turns.
  // For a guild up to six the number has no effect, since countryOf goes by the guild's own.
  keepSeason(player);
  words >> player.number(choice(player));
});

}  // namespace

GuozhanQueryResultMessage warOf(Player& player) {
  GuozhanQueryResultMessage result;
  const int country = countryOf(player), season = month(player);
  result.set_iscreator(commands(player));
  result.set_type(country ? kMap : kChoice);
  result.set_openjointime("");
  for (int one = 1; one <= kCountries; ++one) *result.add_allcountrys() = describe(player, one);
  // Without a country only the list to choose from is filled; all that follows needs one.
  if (!country) return result;
  *result.mutable_mycountryinfo() = describe(player, country);
  showCities(player, result.mutable_allcitys());
  result.set_food(int(owned(player, coin::food)));
  result.set_foodyield(yieldOf(player));
  // The month of the year and its tide: 1489 gives 1488 % 12 + 1 = 1 and 1489 % 4 = 1, the second
  // tide. As 12 is a multiple of 4, a calendar month has the same tide each year.
  result.set_seasonstr(fmt::format("第{}季·{}", (season - 1) % 12 + 1, kTides[size_t(season) % std::size(kTides)]));
  result.set_rank(arenaRank(player));
  result.set_addkey(weakness(player, country));
  result.set_openresettime(0);
  return result;
}

int killsOf(Player& player, const GHQueryResultMessage& guild) {
  int sum = 0;
  for (auto& one : guild.members()) sum += killsBy(player, one.playeruid());
  return sum;
}

// Adds what was counted in this world and, if the uid is a captain's, what he has done elsewhere
// by now. The second part grows by the hour without being stored, so it starts again at 0 on the
// first of the month.
int killsBy(Player& player, const std::string& uid) {
  const auto here = player.numbers().find("war kills " + uid);
  // Numbers of a past season may still be there until keepSeason has run, so they count only if
  // the season is the current one.
  int kills = isSeason(player) && here != player.numbers().end() ? int(here->second) : 0;
  const auto& all = captainsOf(player);
  const std::tm now = localTime(player.now());
  const int hours = (now.tm_mday - 1) * 24 + now.tm_hour;
  if (const auto one = std::ranges::find(all, uid, &Captain::uid); one != all.end())
    kills += killsElsewhere(*one) * hours / kSeasonHours;
  return kills;
}

int countryOf(Player& player) {
  const int guild = player.role().gonghuiid();
  // No guild has the number 0 and so gives 0, no country. Guilds 1 to 6 never look at a stored
  // choice.
  return guild <= kCountries ? guild : int(player.number(choice(player)));
}

bool isSeason(Player& player) { return player.number("war season") == month(player); }

int seasonLeft(Player& player) {
  std::tm end = localTime(player.now());
  // Midnight on the first of the next month, by local time. mktime carries month 12 over to
  // January of the next year, and -1 lets it find out about summer time itself.
  end = {.tm_mday = 1, .tm_mon = end.tm_mon + 1, .tm_year = end.tm_year, .tm_isdst = -1};
  return int(std::mktime(&end) - player.now());
}

int guardBonus(Player& player, int country) {
  return player.world.tables.row("weakCountryAddConfig", weakness(player, country)).num("npcAttack");
}

int needCountry(Player& player) {
  // The season comes first, so last month's choice isn't taken for a valid one. As it also chooses
  // for guilds that others command, only a player without a guild or a commander who hasn't chosen
  // is refused.
  keepSeason(player);
  const int country = countryOf(player);
  if (!country) throw Refused{"请选择您要加入的国家!"};
  return country;
}

// Must run while the player still has the old guild's number, as countryOf reads it from his role.
// Without a season there is nothing of the war to leave.
void leaveGuild(Player& player) {
  if (!player.number("war season")) return;
  // Kept for joinGuild, which compares it with the new guild's country.
  if (const int country = countryOf(player)) player.number("war served") = country;
  leaveCities(player);
  comeHome(player);
  player.of<HallQueryResultMessage>().set_hallexp(0);  // it is the guild's
}

// Must run when the role already has the new guild's number. The old country is taken out of "war
// served" only if the new guild has one to compare; until then it is kept. In the same country he
// loses nothing.
void joinGuild(Player& player) {
  const int country = countryOf(player);
  const int64_t served = country ? std::exchange(player.number("war served"), 0) : 0;
  if (!served || served == country) return;
  beginAnew(player);
  // Pays all the grain he owns, which leaves him none.
  pay(player, coin::food, owned(player, coin::food));
}

void countKills(Player& player, const Troop& winner, int kills) {
  // The key must be the one that killsBy reads.
  if (!winner.playeruid().empty())
    player.number("war kills " + winner.playeruid()) += kills;  // the cities' guards have no name
}

}  // namespace practice::war
