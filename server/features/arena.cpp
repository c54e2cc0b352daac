// The arena. Whoever beats a better captain takes his place. A place better than all before brings diamonds once, and
// every place brings coins each morning.
#include "account.pb.h"
#include "arena.pb.h"
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "fight.h"
#include "goods.h"
#include "ladder.h"
#include "letters.h"
#include "lists.h"
#include "tries.h"
#include "world.h"

namespace practice {
namespace {

constexpr int kFights = 5, kRest = 600, kBetterPays = 10, kMostForClimb = 300, kVipThatBuys = 2, kShown = 50,
              kReports = 8;
constexpr int kSameRivals = 2;  // seconds: a page that opens asks twice

const Deadline rest{"arena"};

const std::string& self(Player& player) { return player.role().playeruid(); }
int ownRank(Player& player) { return rankOf(player, self(player)); }

const Tries fights{"arena fights", kFights};
int fightsInAll(Player& player) { return int(fights.used(player)) + fights.left(player); }

// Rivals who were shown can be fought until the player has fought one: while he sets his line-up, the page may ask
// anew.
const std::string kOffered = "arena offered ";

// Three captains ahead, the nearest in the middle. Near the top there are fewer ahead, so some come from behind.
void chooseRivals(Player& player, ArenaQueryResultMessage& now) {
  const int own = ownRank(player);
  std::set<int> taken{own};
  now.clear_playersimpleinfo();
  for (int percent : {84, 98, 72}) {
    int rank = std::max(1, own * percent / 100 - player.roll(own / 12 + 1));
    while (taken.contains(rank)) ++rank;
    taken.insert(rank);
    if (rank > lastRank(player)) continue;
    *now.add_playersimpleinfo() = introduce(player, uidAt(player, rank));
    player.number(kOffered + uidAt(player, rank)) = 1;
  }
}

const Moments rivalsChosen{"arena rivals chosen"};
void query(const ArenaQueryRequestMessage&, Player& player) {
  auto& now = player.of<ArenaQueryResultMessage>();
  auto& chosen = player.number("arena rivals chosen");
  if (now.playersimpleinfo().empty() || player.now() - chosen >= kSameRivals) {
    chooseRivals(player, now);
    chosen = player.now();
  }
  *now.mutable_playersimpleinfoofself() = introduce(player, self(player), kCardPos_Pvp_FS);
  now.set_challengetotal(fightsInAll(player));
  now.set_challengeremain(fights.left(player));
  now.set_alreadybuy(int(fights.bought(player)));
  now.set_cdtime(int64_t(rest.left(player)) * 1000);
}

// Makes room for one more report, and gives the key of its record. The player's own challenges and those of his
// visitors leave each other half of the paper.
std::string placeIn(google::protobuf::RepeatedPtrField<ArenaHistoryItemInfo>& paper) {
  if (paper.size() < kReports) return fmt::format("arena {}", paper.size());
  const bool visits = std::ranges::count(paper, true, &ArenaHistoryItemInfo::state) > kReports / 2;
  const auto oldest = std::ranges::find(paper, visits, &ArenaHistoryItemInfo::state);
  const std::string key = oldest->historykey();
  paper.erase(oldest);
  return key;
}

struct Outcome {
  bool won;
  int change;  // by how many places the player came up
  bool visit = false;
};
void report(Player& player, const Captain& other, const Outcome& end, int64_t when, const FightRecordResult& fight) {
  auto& all = *player.of<ArenaHistoryResultMessage>("reports").mutable_history();
  const auto key = placeIn(all);
  auto& one = *all.Add();
  one.set_timestamp(when);
  one.set_playeruid(other.uid);
  one.set_playername(other.name);
  one.set_playerlevel(other.level);
  one.set_headcardid(other.headCardID);
  one.set_ending(end.won);
  one.set_rankstate(end.change);
  one.set_state(end.visit);
  one.set_rank(ownRank(player));
  one.set_historykey(key);
  player.of<FightRecordResult>(key) = fight;
}

ArenaFightOverResultMessage challenge(const ArenaStartFightRequestMessage& asked, Player& player) {
  if (!player.number(kOffered + asked.playeruid())) throw Refused{"这位船长不在挑战名单里"};
  if (!fights.left(player)) throw Refused{"挑战次数不足!"};
  if (rest.left(player)) throw Refused{"还在冷却中"};
  const Captain& rival = captain(player, asked.playeruid());
  const int before = ownRank(player), theirs = rankOf(player, rival.uid);
  auto& best = player.number("arena best");
  if (!best) best = before;

  const auto fight = makeFight(player, kCardPos_Pvp_GJ, rival.crew);
  auto result = outcomeOf<ArenaFightOverResultMessage>(fight, player);
  fights.use(player);
  rest.start(player, kRest);
  did(player, deed::foughtArena);
  if (result.success()) did(player, deed::wonArena);
  if (result.success() && theirs < before) {
    changePlaces(player, before, theirs);
    result.set_killhighlevelaward(kBetterPays);
  }
  const int now = ownRank(player);
  result.set_lastrank(before);
  result.set_currank(now);
  if (now < best) {
    result.set_historyaward(std::min(kMostForClimb, 5 + 2 * int(best - now)));
    result.set_historyhighrank(now);
    best = now;
  }
  grant(player, coin::diamond, result.killhighlevelaward() + result.historyaward());
  report(player, rival, {result.success(), before - now}, player.now(), fight);
  player.forget(kOffered);
  chooseRivals(player, player.of<ArenaQueryResultMessage>());
  return result;
}

ArenaClearCDResultMessage clearRest(const ArenaClearCDRequestMessage&, Player& player) {
  if (rest.left(player)) pay(player, coin::diamond, player.world.tables["arenaChallengeCD"].num("needDiamond"));
  rest.stop(player);
  return {};
}

ArenaBuyChallengeResultMessage buyFight(const ArenaBuyChallengeRequestMessage&, Player& player) {
  const auto price = player.world.tables.row("arenaBuy", fights.bought(player) + 1);
  if (player.role().vip() < kVipThatBuys) throw Refused{"Vip2级开启购买次数!"};
  if (!price) throw Refused{"今日已经没有购买次数,明天再来吧!"};
  if (fights.left(player)) throw Refused{"今天的挑战次数还没有用完"};  // a page left open overnight doesn't know
  pay(player, coin::diamond, price.num("cost"));
  fights.buy(player);
  ArenaBuyChallengeResultMessage result;
  result.set_alreadybuy(int(fights.bought(player)));
  result.set_challengeremain(fights.left(player));
  result.set_challengetotal(fightsInAll(player));
  return result;
}

ArenaTop50QueryResultMessage best(const ArenaTop50QueryRequestMessage&, Player& player) {
  ArenaTop50QueryResultMessage result;
  for (int rank = 1; rank <= std::min(kShown, lastRank(player)); ++rank) {
    const auto who = introduce(player, uidAt(player, rank));
    auto& item = *result.add_rankitems();
    item.set_rank(rank);
    item.set_playeruid(who.playeruid());
    item.set_playername(who.playername());
    item.set_playerlevel(who.level());
    item.set_headcardid(who.headcardid());
  }
  return result;
}

ArenaHistoryResultMessage reports(const ArenaHistoryRequestMessage&, Player& player) {
  setRedDot(player, guide_pb::arena_zhanbao, false);
  auto result = player.of<ArenaHistoryResultMessage>("reports");
  for (auto& one : *result.mutable_history()) one.set_timestamp((player.now() - one.timestamp()) * 1000);
  return result;
}

QieCuoZhengrongResultMessage sparring(const QieCuoZhengrongRequestMessage& asked, Player& player) {
  QieCuoZhengrongResultMessage result;
  const auto who = introduce(player, asked.playeruid());
  auto& info = *result.mutable_playerinfo();
  info.set_playeruid(who.playeruid());
  info.set_playername(who.playername());
  info.set_level(who.level());
  info.set_zhanli(who.zhanli());
  info.set_headcardid(who.headcardid());
  info.set_gonghuiname(who.gonghuiname());
  *info.mutable_items() = who.items();
  return result;
}

// Someone from behind tries his luck against the defence.
void visit(Player& player, int64_t when) {
  const int own = ownRank(player), theirs = own + 1 + player.roll(4);
  if (theirs > lastRank(player)) return;
  const Captain& visitor = captain(player, uidAt(player, theirs));
  const auto last = player.of<FightRecordResult>();  // the player's own last fight stays the last
  const auto fight = makeFight(player, kCardPos_Pvp_FS, visitor.crew);
  player.of<FightRecordResult>() = last;
  if (!won(fight)) changePlaces(player, own, theirs);
  report(player, visitor, {won(fight), won(fight) ? 0 : own - theirs, true}, when, fight);
  setRedDot(player, guide_pb::arena_zhanbao, true);
}

// Each night is paid, also those on which nobody looked.
void payNights(Player& player) {
  const int rank = ownRank(player);
  const int64_t coins = player.nights * std::max(20, 400 - 2 * rank);
  player.number(saved::arenaCoins) += coins;
  const auto when = player.nights > 1 ? fmt::format("您不在的{}夜，每夜", player.nights) : "昨夜";
  write(player, {fmt::format("竞技场第{}名奖励", rank),
                 fmt::format("船长：\n{}收擂时您排在第{}名。\n奖金已数过两遍，请收好。", when, rank),
                 {{coin::arena, coins}},
                 mail_pb::arenaSender});
}

const OnNewDay morning([](Player& player) {
  if (!player.number("arena best")) return;
  payNights(player);
  // As many come as he may challenge: so each finds his place. They come one after the other since midnight.
  const int64_t midnight = player.now() + secondsUntil(player, player.today());
  for (int visitor = 1; visitor <= kFights; ++visitor)
    visit(player, midnight + (player.now() - midnight) * visitor / (kFights + 1));
});

const Answers registered{query, challenge, clearRest, buyFight, best, reports, sparring};

}  // namespace
}  // namespace practice
