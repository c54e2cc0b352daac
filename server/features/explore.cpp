// Where one explores: four maps with a few fights a day, and one boss for all captains.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "explore.pb.h"
#include "fight.h"
#include "goods.h"
#include "letters.h"
#include "lineups.h"
#include "strength.h"
#include "tries.h"
#include "world.h"

namespace practice {
namespace {

constexpr int kFirstMap = 1001, kLastMap = 1004, kBossSystem = 1005, kBoss = 10719001;
constexpr int kFightsADay = 3, kRest = 300, kMapRounds = 10, kBossRounds = 15;

Row row(Player& player, const char* table, int64_t id) { return player.world.tables.row(table, id); }

// The maps

const Deadline rest{"exploration"};
int64_t& foughtIn(Player& player, int system) { return player.daily(fmt::format("explored {}", system)); }
int left(Player& player, int system) { return std::max(0, kFightsADay - int(foughtIn(player, system))); }

// The maps that are open to him, and the boss, whose name all may know.
ExploreQueryResultMessage list(const ExploreQueryRequestMessage&, Player& player) {
  ExploreQueryResultMessage result;
  for (int system = kFirstMap; system <= kBossSystem; ++system) {
    if (system != kBossSystem && player.role().level() < row(player, "exploreConfig", system).num("levelLimit"))
      continue;
    auto& one = *result.add_explores();
    one.set_id(system);
    if (system == kBossSystem) one.set_name(row(player, "exploreFBInfo", kBoss).text("fbName"));
    one.set_isexplore(system != kBossSystem && !left(player, system));
  }
  return result;
}

void checkMap(int system) {
  if (system < kFirstMap || system > kLastMap) throw Refused{"没有这张探险地图"};
}

ExploreMapQueryResultMessage showMap(const ExploreMapQueryRequestMessage& asked, Player& player) {
  checkMap(asked.systemid());
  ExploreMapQueryResultMessage result;
  result.set_systemid(asked.systemid());
  result.set_remaincount(left(player, asked.systemid()));
  result.set_cdtime(rest.left(player, asked.systemid()));
  return result;
}

Row stageOf(Player& player, int system, int stage) {
  const auto map = row(player, "exploreMapInfo", row(player, "exploreConfig", system).num("mapID"));
  for (const Row place : map.rows("mapItems"))
    if (place.num("fbID") == stage) return row(player, "exploreFBInfo", stage);
  throw Refused{"地图上没有这个地方"};
}

Awards foundIn(Player& player, int stage) {
  auto table = player.world.tables.row("exploreFBAward", fmt::format("{}_{}", stage, daysIntoWeek(player) + 1));
  if (!table) table = row(player, "exploreFBAward", stage);
  Awards found;
  for (auto& drop : awardsOf(table.rows("dropItems")))
    if (found.empty() || player.roll(2)) found.push_back({drop.id, 1 + player.roll(3), drop.quality});
  return found;
}

// Returns the experience. At the highest level it comes as gold, which joins what lies there already.
int64_t learn(Player& player, int64_t experience, Awards& spoils) {
  int64_t learnt = 0;
  for (auto& got : grant(player, coin::experience, experience)) {
    const auto same = std::ranges::find(spoils, got.id, &Award::id);
    if (got.id == coin::experience) learnt += got.count;
    else if (same != spoils.end()) same->count += got.count;
    else spoils.push_back(got);
  }
  return learnt;
}

ExploreStartFightResultMessage explore(const ExploreStartFightRequestMessage& asked, Player& player) {
  const int system = asked.systemid();
  checkMap(system);
  const auto stage = stageOf(player, system, asked.fbid());
  if (player.role().level() < stage.num("levelLimit"))
    throw Refused{fmt::format("本副本{}级开启", stage.num("levelLimit"))};
  if (!left(player, system)) throw Refused{"当前地图次数已用完!"};
  if (rest.left(player, system)) throw Refused{"冷却中........"};
  pay(player, coin::stamina, stage.num("costTili"));
  ++foughtIn(player, system);
  rest.start(player, kRest, system);
  did(player, deed::explored, system);
  const auto fight =
      makeFight(player, kCardPos_Explore1 + system - kFirstMap, enemiesOf(player, stage), {.rounds = kMapRounds});
  recordAt(player, asked.fbid(), damageIn(fight));
  auto result = outcomeOf<ExploreStartFightResultMessage>(fight, player);
  result.set_fbid(asked.fbid());
  result.set_systemid(system);
  if (!result.success()) return result;
  Awards spoils = grant(player, foundIn(player, asked.fbid()), From::fight);
  learn(player, stage.num("gainExp"), spoils);
  grant(player, coin::gold, stage.num("gainCoin"));
  show(spoils, result.mutable_awarditems());
  return result;
}

// The boss. It has one health for all, and sleeps it off at night. Captains are ranked by their best fight of the day.

const std::string kBest = "best fight against the boss", kHurt = "damage to the boss",
                  kCrowd = "crowd against the boss";  // the captains with whom he fought: overnight they grow
constexpr int kBossFightsADay = 2, kDaySeconds = 86400;

// The damage in a captain's best fight: it follows from his strength, and differs a little each day.
int64_t bestOf(const Captain& captain, int day) {
  std::mt19937 mood{uint32_t(day * 1000 + captain.rank)};
  return int64_t(captain.power) * (80 + mood() % 40) / 13;
}

struct Ranked {
  const Captain* captain = nullptr;  // none: the player
  int64_t hurt = 0;
};
std::vector<Ranked> ranking(Player& player, int day, int64_t crowd) {
  std::vector<Ranked> all;
  const int level = row(player, "exploreConfig", kBossSystem).num("levelLimit");
  for (auto& one : player.world.captains(crowd))
    if (one.level >= level) all.push_back({&one, bestOf(one, day)});
  if (const int64_t best = player.number(kBest)) all.push_back({nullptr, best});
  std::ranges::stable_sort(all, std::greater(), &Ranked::hurt);
  return all;
}
std::vector<Ranked> ranking(Player& player) { return ranking(player, player.today(), crowdOf(player)); }
int placeIn(const std::vector<Ranked>& all) {
  const auto me = std::ranges::find(all, nullptr, &Ranked::captain);
  return me == all.end() ? -1 : int(me - all.begin());
}
int place(Player& player) { return placeIn(ranking(player)); }

// Other captains hurt the boss all day; a quarter of its health is left at midnight.
Condition bossOf(Player& player) {
  int64_t others = 0;
  for (auto& one : ranking(player)) others += one.captain ? one.hurt * kBossFightsADay : 0;
  const std::tm clock = localTime(player.now());
  const int64_t passed = clock.tm_hour * 3600 + clock.tm_min * 60 + clock.tm_sec;
  const int64_t total = std::clamp<int64_t>(others * 4 / 3, 1'000'000, 2'000'000'000);
  const int64_t hp = total - others * passed / kDaySeconds - player.number(kHurt);
  return {int(std::max(total / 100, hp)), int(total)};
}

const Tries bossFights{"boss fights", kBossFightsADay};

WorldBossQueryResultMessage showBoss(const WorldBossQueryRequestMessage&, Player& player) {
  const auto boss = bossOf(player);
  WorldBossQueryResultMessage result;
  result.set_fbid(kBoss);
  result.set_currindex(place(player));
  result.set_remaincount(bossFights.left(player));
  result.set_buycount(int(bossFights.bought(player)));
  result.set_nowhp(boss.hp);
  result.set_totalhp(boss.limit);
  return result;
}

WorldBossFightResultMessage fightBoss(const WorldBossFightRequestMessage&, Player& player) {
  const auto stage = row(player, "exploreFBInfo", kBoss);
  if (player.role().level() < stage.num("levelLimit"))
    throw Refused{fmt::format("本副本{}级开启", stage.num("levelLimit"))};
  if (!bossFights.left(player)) throw Refused{"今日挑战次数已用完"};
  pay(player, coin::stamina, stage.num("costTili"));
  bossFights.use(player);
  did(player, deed::explored, kBossSystem);
  const int before = place(player);
  const auto fight =
      makeFight(player, kCardPos_Boss, enemiesOf(player, stage), {.rounds = kBossRounds, .giant = bossOf(player)});
  auto result = outcomeOf<WorldBossFightResultMessage>(fight, player);
  const int64_t hurt = damageIn(fight);
  player.number(kHurt) += hurt;
  player.number(kCrowd) = crowdOf(player);
  int64_t& best = player.number(kBest);
  best = std::max(best, hurt);
  result.set_currhurt(hurt);
  result.set_maxhurt(best);
  result.set_lastindex(before);
  result.set_currindex(place(player));
  Awards spoils = grant(player, foundIn(player, kBoss), From::fight);
  result.set_awardexp(int(learn(player, 20 * player.role().level(), spoils)));
  show(spoils, result.mutable_awarditems());
  return result;
}

BuyBossRemainCountResultMessage buyTry(const BuyBossRemainCountRequestMessage&, Player& player) {
  const int64_t bought = bossFights.bought(player);
  const auto price = row(player, "buyBoss", bought + 1);
  if (!price || bought >= row(player, "buyTiliCoinLimit", player.role().vip()).num("buyBossLimit"))
    throw Refused{"今日已经没有购买次数,明天再来吧!"};
  if (bossFights.left(player)) throw Refused{"今天的挑战次数还没有用完"};
  pay(player, coin::diamond, price.num("price"));
  bossFights.buy(player);
  BuyBossRemainCountResultMessage result;
  result.set_buycount(int(bossFights.bought(player)));
  result.set_remaincount(bossFights.left(player));
  return result;
}

BossRankResultMessage showRanking(const BossRankRequestMessage&, Player& player) {
  constexpr size_t kShown = 50, kLookedAt = 3;
  const auto all = ranking(player);
  BossRankResultMessage result;
  result.set_currindex(placeIn(all));
  result.set_currhurt(player.number(kBest));
  for (size_t i = 0; i < std::min(all.size(), kShown); ++i) {
    auto& one = *result.add_rankitems();
    one.set_rank(int(i) + 1);
    one.set_hurt(all[i].hurt);
    showWho(player, all[i].captain, one);
    if (all[i].captain) one.set_ghname(all[i].captain->guild);
    if (i >= kLookedAt) continue;
    auto& lineup = *result.add_zhenrongs();
    lineup.set_playeruid(one.playeruid());
    lineup.set_zhanli(all[i].captain ? all[i].captain->power : powerOf(player));
    showCrew(player, all[i].captain, lineup.mutable_cards());
  }
  return result;
}

// Everybody is paid for the place that he had at the end of the day on which he fought.
const OnNewDay prizes([](Player& player) {
  const int rank = placeIn(ranking(player, int(player.today() - player.nights), player.number(kCrowd))) + 1;
  if (!player.number(kBest)) return;
  player.number(kBest) = player.number(kHurt) = 0;
  Awards prize;
  for (const Row range : player.world.tables["worldBossRankAward"])
    if (range.num("rankUp") <= rank && rank <= range.num("rankDown")) prize = awardsOf(range.rows("awards"));
  write(player,
        {fmt::format("世界首领第{}名奖励", rank),
         fmt::format("船长：\n上次您把首领打得翻了个身，当天排在第{}名。\n这是您的那一份，请在它醒来之前收好。", rank),
         prize});
});

const Answers registered{list,     showMap,   explore, asKept<ExploreFightOverRequestMessage>,
                         showBoss, fightBoss, buyTry,  showRanking};

}  // namespace
}  // namespace practice
