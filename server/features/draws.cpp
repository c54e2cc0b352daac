// The two chests. Each opens for nothing once its clock has run out; else one takes search orders, the other diamonds.
// After nine bought draws the next one brings a hero of five stars, and a captain's first draw from a chest brings a
// hero.
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "dots.h"
#include "goods.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "world.h"

namespace practice {
namespace {

enum Chest { wooden = 1, red = 2 };
constexpr int kToken = 10300003, kBought = 9, kBestStar = 5, kMonster = 1;

const Deadline clocks{"free draw"};
const Dot freeDraw{guide_pb::chouka,
                   [](Player& player) { return !clocks.left(player, wooden) || !clocks.left(player, red); }};

Row prices(Player& player) { return player.world.tables["choukaLimitConfig"]; }

int64_t& untilBest(Player& player) { return player.number("draws since the best"); }
int remaining(Player& player) { return int(kBought - std::min<int64_t>(kBought, untilBest(player))); }

// The heroes with this many stars that the chests may bring.
Award heroOf(Player& player, int64_t star) {
  std::vector<Award> heroes;
  for (const Row hero : player.world.tables["cardInfo"])
    if (hero.num("star") == star && hero.num("cardType") != kMonster && hero.num("id") >= 10000001 &&
        hero.num("id") <= 10000120)
      heroes.push_back({hero.num("id"), 1, hero.num("colorID")});
  if (heroes.empty()) throw Refused{"宝箱是空的"};
  return heroes[size_t(player.roll(int(heroes.size())))];
}

Award drawn(Player& player, Chest chest, bool best) {
  if (best) return heroOf(player, kBestStar);
  const bool first = !counted(player, deed::drew, chest);
  std::vector<Row> kinds;
  int sum = 0;
  for (const Row kind : player.world.tables["drawAwards"])
    if (kind.num("chest") == chest && (!first || kind.num("star"))) {
      kinds.push_back(kind);
      sum += kind.num("chance");
    }
  int64_t at = player.roll(std::max(1, sum));
  for (auto& kind : kinds) {
    if ((at -= kind.num("chance")) >= 0) continue;
    if (auto star = kind.num("star")) return heroOf(player, star);
    const auto awards = awardsOf(kind.rows("awards"));
    return awards[size_t(player.roll(int(awards.size())))];
  }
  throw Refused{"宝箱是空的"};
}

Award open(Player& player, Chest chest, bool bought) {
  const bool best = chest == red && !remaining(player);
  const Award award = drawn(player, chest, best);
  if (best) untilBest(player) = 0;
  else if (chest == red && bought) ++untilBest(player);
  grant(player, {award});
  did(player, deed::drew, chest);
  return award;
}

// True if the draw was free: then its clock has started anew.
bool opensFree(Player& player, Chest chest, const char* seconds) {
  if (clocks.left(player, chest)) return false;
  clocks.start(player, prices(player).num(seconds), chest);
  return true;
}

ChoukaQueryResultMessage query(const ChoukaQueryRequestMessage&, Player& player) {
  ChoukaQueryResultMessage result;
  result.set_daojucdtime(int64_t(clocks.left(player, wooden)) * 1000);
  result.set_diamondcdtime(int64_t(clocks.left(player, red)) * 1000);
  result.set_remaincount(remaining(player));
  return result;
}

ChoukaDaojuChooseResultMessage drawForToken(const ChoukaDaojuChooseRequestMessage&, Player& player) {
  if (!opensFree(player, wooden, "daojuCDTime")) pay(player, kToken);
  ChoukaDaojuChooseResultMessage result;
  show(open(player, wooden, false), result.mutable_item());
  result.set_daojucdtime(int64_t(clocks.left(player, wooden)) * 1000);
  return result;
}

ChoukaDiamondChooseResultMessage drawForDiamonds(const ChoukaDiamondChooseRequestMessage&, Player& player) {
  const bool free = opensFree(player, red, "diamondCDTime");
  if (!free) pay(player, coin::diamond, prices(player).num("oneDiamondNeed"));
  ChoukaDiamondChooseResultMessage result;
  show(open(player, red, !free), result.mutable_item());
  result.set_diamondcdtime(int64_t(clocks.left(player, red)) * 1000);
  result.set_remaincount(remaining(player));
  return result;
}

ChoukaDiamondChooseTenResultMessage drawTen(const ChoukaDiamondChooseTenRequestMessage&, Player& player) {
  pay(player, coin::diamond, prices(player).num("tenDiamondNeed"));
  Awards awards;
  for (int i = 0; i < 10; ++i) awards.push_back(open(player, red, true));
  bestLast(awards);
  ChoukaDiamondChooseTenResultMessage result;
  show(awards, result.mutable_item());
  return result;
}

// Draws with all search orders at once.
UseAllTreasureResultMessage useAll(const UseAllTreasureRequestMessage&, Player& player) {
  const int64_t tokens = owned(player, kToken);
  pay(player, kToken, std::max<int64_t>(1, tokens));
  UseAllTreasureResultMessage result;
  for (int64_t i = 0; i < tokens; ++i) show(open(player, wooden, false), result.add_items());
  return result;
}

const Answers registered{query, drawForToken, drawForDiamonds, drawTen, useAll};

}  // namespace
}  // namespace practice
