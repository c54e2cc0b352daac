// The guild's dungeon: what one member does to its monsters stays done for all, until the week is over.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "fb.pb.h"
#include "fight.h"
#include "ghfb.pb.h"
#include "goods.h"
#include "guild.h"
#include "lineups.h"
#include "strength.h"
#include "tries.h"
#include "world.h"

namespace practice {
namespace {

using namespace netmessage::ghfb_pb;

constexpr int kFightsADay = 2, kStarsNeeded = 15, kShown = 10, kCoins = 100, kDay = 24 * 3600;
enum MapState { open = 1, lacksStars, closed };

std::string name(const char* what, int id) { return fmt::format("guild {} {}", what, id); }

// The chapters

std::vector<int> chapters(Player& player) {
  std::vector<int> ids;
  for (const Row row : player.world.tables["GHFbMapInfo"]) ids.push_back(row.id());
  std::ranges::sort(ids);
  return ids;
}
std::vector<int> stagesOf(Player& player, int map) {
  std::vector<int> ids;
  for (const Row spot : player.world.tables.row("GHFbMapInfo", map).rows("mapItems")) ids.push_back(spot.num("fbID"));
  std::ranges::sort(ids);
  return ids;
}
int64_t& cleared(Player& player, int map) { return player.number(name("stages cleared", map)); }

// How many stars the player has in the story's chapter of the same number.
int starsIn(Player& player, size_t chapter) {
  auto& maps = player.of<FBQueryAllMapResultMessage>().mapinfo();
  int stars = 0;
  if (chapter < size_t(maps.size()))
    for (auto& stage : maps[int(chapter)].fbitem()) stars += stage.star();
  return std::min(stars, kStarsNeeded);
}

MapState stateOf(Player& player, int map) {
  const auto all = chapters(player);
  const auto at = size_t(std::ranges::find(all, map) - all.begin());
  if (at >= all.size()) throw Refused{"没有这个章节"};
  if (at == 0) return open;
  if (stateOf(player, all[at - 1]) != open) return closed;
  return starsIn(player, at) < kStarsNeeded ? lacksStars : open;
}

int progress(Player& player, int map) {
  const auto all = stagesOf(player, map).size();
  return all ? int(cleared(player, map) * 100 / int64_t(all)) : 100;
}

// Its monsters

std::vector<Stranger> enemies(Player& player, int stage) {
  return enemiesOf(player, player.world.tables.row("GHfbInfo", stage));
}

Condition conditionOf(Player& player, int stage, const Stranger& who) {
  auto now = practice::conditionOf(player, name("monsters", stage), std::to_string(who.slot));
  if (!now.limit) now.hp = now.limit = strengthOf(player.world.tables, who).hp;
  return now;
}

struct Health {
  int64_t left = 0, full = 0;
};
Health healthOf(Player& player, int stage) {
  Health sum;
  for (auto& who : enemies(player, stage)) {
    const auto now = conditionOf(player, stage, who);
    sum.left += now.hp;
    sum.full += now.limit;
  }
  return sum;
}

int current(Player& player, int map) {
  const auto all = stagesOf(player, map);
  return all.empty() ? 0 : all[std::min(size_t(cleared(player, map)), all.size() - 1)];
}

const Moments firstCleared{"guild first cleared "};

// A stage's monsters are gone: the next stage is due, and the time of the first victory is kept.
void clear(Player& player, int map, int stage) {
  ++cleared(player, map);
  auto& first = player.number(name("first cleared", stage));
  if (!first) first = player.now();
}

void fill(Player& player, int map) {
  cleared(player, map) = 0;
  for (int stage : stagesOf(player, map)) heal(player, name("monsters", stage));
}

// Answers

GHFbQueryResultMessage list(const GHFbQueryRequestMessage&, Player& player) {
  guildOf(player);
  GHFbQueryResultMessage result;
  const auto all = chapters(player);
  for (size_t at = 0; at < all.size(); ++at) {
    auto& map = *result.add_ghfbmaps();
    map.set_mapid(all[at]);
    map.set_mapstate(stateOf(player, all[at]));
    map.set_progress(progress(player, all[at]));
    map.set_star(starsIn(player, at));
  }
  return result;
}

Tries fights(int map) { return {name("fights", map), kFightsADay}; }

GHFbMapInfoResultMessage show(const GHFbMapInfoRequestMessage& asked, Player& player) {
  guildOf(player);
  const int map = asked.mapid();
  if (stateOf(player, map) != open) throw Refused{"本章还没有开启"};
  GHFbMapInfoResultMessage result;
  result.set_mapid(map);
  result.set_fbid(current(player, map));
  result.set_progress(progress(player, map));
  const auto health = healthOf(player, result.fbid());
  result.set_fbprogress(health.full ? int(100 - 100 * health.left / health.full) : 0);
  result.set_remaincount(fights(map).left(player));
  result.set_buycount(int(fights(map).bought(player)));
  result.set_donecount(int(fights(map).used(player)));
  result.set_isfinished(player.number(name("fought in", map)) > 0);  // who knows the way may skip
  for (int stage : stagesOf(player, map)) {
    auto& info = *result.add_ghfbs();
    info.set_fbid(stage);
    for (auto& who : enemies(player, stage)) {
      const auto now =
          stage < result.fbid() || result.progress() == 100 ? Condition{0, 1, 0} : conditionOf(player, stage, who);
      auto& enemy = *info.add_enemys();
      enemy.set_cardid(who.cardID);
      enemy.set_cardlevel(who.level);
      enemy.set_cardcolor(who.quality);
      enemy.set_stage(who.stage);
      enemy.set_cardpos(-who.slot);
      enemy.set_anger(now.rage);
      enemy.set_hp(now.hp);
      enemy.set_hplimit(now.limit);
    }
  }
  return result;
}

GHFbStartFightResultMessage fight(const GHFbStartFightRequestMessage& asked, Player& player) {
  guildOf(player);
  const int map = asked.mapid(), stage = asked.fbid();
  if (stateOf(player, map) != open || progress(player, map) == 100 || stage != current(player, map))
    throw Refused{"这个副本现在不能挑战"};
  if (!fights(map).left(player)) throw Refused{"本章剩余挑战次数不足"};
  const auto record = makeFight(player, kCardPos_GhFB, enemies(player, stage), {.enemies = name("monsters", stage)});
  auto result = outcomeOf<GHFbStartFightResultMessage>(record, player);
  fights(map).use(player);
  ++player.number(name("fought in", map));
  const int64_t hurt = damageIn(record);
  player.number(name("hurt in", map)) += hurt;
  recordAt(player, stage, hurt);

  result.set_fbid(stage);
  result.set_hurt(hurt);
  result.set_coin(500 * player.role().level());
  Awards won{{coin::guild, kCoins}};
  if (practice::won(record)) {
    clear(player, map, stage);
    for (auto& drop : awardsOf(player.world.tables.row("GHfbAward", stage).rows("dropItems"))) won.push_back(drop);
  }
  grant(player, coin::gold, result.coin());
  practice::show(grant(player, won, From::fight), result.mutable_awarditems());
  stir(player, 20);
  did(player, deed::foughtInGuild, stage);
  return result;
}

void buy(const GHFbBuyRequestMessage& asked, Player& player) {
  guildOf(player);
  if (stateOf(player, asked.mapid()) != open || progress(player, asked.mapid()) == 100)
    throw Refused{"这个副本现在不能挑战"};
  const Tries tries = fights(asked.mapid());
  const int64_t bought = tries.bought(player);
  if (bought >= player.world.tables.row("buyTiliCoinLimit", player.role().vip()).num("buyJuntuanFbLimit"))
    throw Refused{"今日购买次数已用完!"};
  pay(player, coin::diamond, player.world.tables.row("buyghfb", bought + 1).num("juntuanFbPrice"));
  auto& result = player.of<GHFbBuyResultMessage>();
  tries.buy(player);
  result.set_buycount(int(tries.bought(player)));
  result.set_remaincount(tries.left(player));
}

// Rankings

// `who`: nullptr is the player.
GHFbRankStruct line(Player& player, const Captain* who, const std::string& guild, int64_t hurt) {
  GHFbRankStruct line;
  showWho(player, who, line);
  line.set_ghname(guild);
  line.set_hurt(hurt);
  return line;
}
template <class Lines> void rank(std::vector<GHFbRankStruct> all, Lines* into) {
  std::erase_if(all, [](auto& one) { return one.hurt() <= 0; });
  std::ranges::stable_sort(all, std::greater(), &GHFbRankStruct::hurt);
  for (auto& one : all) {
    one.set_rank(into->size() + 1);
    *into->Add() = one;
  }
}

// All damage that isn't the player's is shared among the other members; the strong ones did more of it.
GHFbMapRankResultMessage rankMap(const GHFbMapRankRequestMessage& asked, Player& player) {
  const auto& guild = guildOf(player).selfghitem().name();
  const auto mates = matesOf(player);
  const int64_t theirs = player.number(name("hurt by others in", asked.mapid()));
  int64_t power = 1;
  for (auto* one : mates) power += one->power;
  std::vector<GHFbRankStruct> all{line(player, nullptr, guild, player.number(name("hurt in", asked.mapid())))};
  for (auto* one : mates) all.push_back(line(player, one, guild, theirs * one->power / power));
  GHFbMapRankResultMessage result;
  rank(std::move(all), result.mutable_rankitems());
  return result;
}

std::string dateOf(int64_t seconds) {
  const std::tm day = localTime(seconds);
  return fmt::format("{}年{:02}月{:02}日 {:02}:{:02}", day.tm_year + 1900, day.tm_mon + 1, day.tm_mday, day.tm_hour,
                     day.tm_min);
}

// Which guild was the first to clear a stage, and when. The strongest one has been everywhere except at the end of the
// dungeon's last chapter.
GHItemStruct whoWasFirst(Player& player, int map, int stage) {
  GHItemStruct first;
  const auto maps = chapters(player);
  const bool last = !maps.empty() && map == maps.back();
  auto& when = player.number(name("first cleared", stage));
  if (!last && !player.number(name("cleared by others", stage))) {
    player.number(name("cleared by others", stage)) = 1;
    when = player.now() - kDay * (30 - stage % 10) - stage % 1000 * 60;
  }
  if (!when) return first;
  const auto& best = captainsOf(player).front();
  auto* own = last ? &guildOf(player).selfghitem() : nullptr;
  first.set_name(own ? own->name() : best.guild.empty() ? guildName(1) : best.guild);
  first.set_logo(own ? own->logo() : 10110021);
  first.set_finishtime(dateOf(when));
  return first;
}

// What a captain's crew does to the enemies of this stage, in its best wave.
int64_t bestOf(Player& player, const Captain& captain, const Row& stage) {
  int64_t best = 0;
  for (int wave = 1;; ++wave) {
    const auto enemies = enemiesOf(player, stage, wave);
    if (enemies.empty()) return best;
    best = std::max(best, damageIn(duel(player, captain.crew, enemies, uint32_t(stage.id() + captain.rank))));
  }
}

// The most damage that each has done in one fight at this stage.
std::vector<GHFbRankStruct> records(Player& player, const Row& stage) {
  std::vector<GHFbRankStruct> all{line(player, nullptr, player.role().gonghuiname(), recordAt(player, stage.id()))};
  for (auto& one : captainsOf(player))
    if (all.size() <= size_t(kShown)) all.push_back(line(player, &one, one.guild, bestOf(player, one, stage)));
  return all;
}

void showLineup(Player& player, const std::string& uid, ZhenrongStruct& lineup) {
  const auto* captain = uid == player.role().playeruid() ? nullptr : &practice::captain(player, uid);
  lineup.set_playeruid(uid);
  lineup.set_zhanli(captain ? captain->power : powerOf(player));
  showCrew(player, captain, lineup.mutable_cards());
}

// The stage may be the dungeon's, the story's or an exploration's.
GHFbRankQueryResultMessage rankStage(const GHFbRankQueryRequestMessage& asked, Player& player) {
  const int stage = asked.fbid();
  Row row;
  for (auto* table : {"GHfbInfo", "fbInfo", "exploreFBInfo"})
    if (!row) row = player.world.tables.row(table, stage);
  if (!row) throw Refused{"没有这个关卡"};
  GHFbRankQueryResultMessage result;
  result.set_fbname(row.text("fbName"));
  *result.mutable_firstfinishitem() = whoWasFirst(player, asked.mapid(), stage);
  rank(records(player, row), result.mutable_randitems());
  for (auto& one : result.randitems())
    if (one.rank() <= 3) showLineup(player, one.playeruid(), *result.add_zhenrongs());
  return result;
}

// Where nothing is left to fight, the monsters are back in the morning.
const OnDate day{[](Player& player) {
  for (int map : chapters(player))
    if (progress(player, map) == 100) fill(player, map);
}};
const OnWeek week{beginDungeon};

const Answers registered{list, show, fight, buy, rankMap, rankStage};

}  // namespace

// The monsters come back, and the week's damage is forgotten. Who had cleared what first stays known.
void beginDungeon(Player& player) {
  for (int map : chapters(player)) {
    fill(player, map);
    player.number(name("hurt in", map)) = player.number(name("hurt by others in", map)) = 0;
  }
}

// Together they take a third of the health of whatever stands in the way of the newest chapter. The last blow is the
// player's.
void fightOn(Player& player) {
  int map = 0;
  for (int id : chapters(player))
    if (!map && stateOf(player, id) == open && progress(player, id) < 100) map = id;
  const int stage = map ? current(player, map) : 0;
  for (auto& who : enemies(player, stage)) {
    auto now = conditionOf(player, stage, who);
    const int hurt = std::min(now.hp - 1, now.limit / 3);
    if (hurt <= 0) continue;
    now.hp -= hurt;
    setCondition(player, name("monsters", stage), std::to_string(who.slot), now);
    player.number(name("hurt by others in", map)) += hurt;
  }
}

}  // namespace practice
