// The festival of lucky bags, and the counter that sells gold boxes. Diamonds that are spent and fights that are won
// bring points; points buy bags.
#include "account.pb.h"
#include "answers.h"
#include "deeds.h"
#include "goods.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "item.pb.h"
#include "world.h"

namespace practice {
namespace {

constexpr int kFromLevel = 20, kForFight = 5;

int64_t& points(Player& player) { return player.number("festival points"); }
int64_t& bought(Player& player, int bag) { return player.daily(fmt::format("lucky bags {}", bag)); }
Row bagOf(Player& player, int bag) { return player.world.tables.row("luckyBag", bag); }
int left(Player& player, int bag) {
  return int(std::max<int64_t>(0, bagOf(player, bag).num("daily") - bought(player, bag)));
}

SpringActivityShowResultMessage runs(const SpringActivityShowRequestMessage&, Player& player) {
  SpringActivityShowResultMessage result;
  result.set_isshow(player.role().level() >= kFromLevel);
  return result;
}

SpringActivityQueryResultMessage festival(const SpringActivityQueryRequestMessage&, Player& player) {
  const std::tm date = localTime(player.now());
  SpringActivityQueryResultMessage result;
  result.set_currentscore(int(points(player)));
  result.set_remindbigcount(left(player, 1));
  result.set_remindmiddlecount(left(player, 2));
  result.set_remindsmallcount(left(player, 3));
  result.set_todayindex(date.tm_mday);
  result.set_datestr(fmt::format("{0}月1日至{0}月底", date.tm_mon + 1));
  return result;
}

BuyAndUseSpringFestivalItemResultMessage openBag(const BuyAndUseSpringFestivalItemRequestMessage& asked,
                                                 Player& player) {
  const Row bag = bagOf(player, asked.type());
  const auto prizes = awardsOf(bag.rows("awards"));
  if (prizes.empty()) throw Refused{"没有这种福袋"};
  if (!left(player, asked.type())) throw Refused{"今日该福袋的兑换次数已用完!"};
  if (points(player) < bag.num("price")) throw Refused{"积分不足!"};
  points(player) -= bag.num("price");
  ++bought(player, asked.type());
  const Award prize = prizes[size_t(player.roll(int(prizes.size())))];
  grant(player, {prize});
  BuyAndUseSpringFestivalItemResultMessage result;
  show(prize, result.mutable_award());
  return result;
}

GoldBoxBuyResultMessage buyBoxes(const GoldBoxBuyRequestMessage& asked, Player& player) {
  const bool ten = asked.type() == 2, fashion = asked.goodstype() == 1;
  if (asked.type() < 1 || asked.type() > 2 || asked.goodstype() < 0 || asked.goodstype() > 1)
    throw Refused{"没有这种箱子"};
  const Row prices = player.world.tables["choukaLimitConfig"];
  const int64_t price =
      prices.num(fashion ? (ten ? "tenFashionBoxPrice" : "oneFashionBoxPrice") : (ten ? "tenBoxPrice" : "oneBoxPrice"));
  pay(player, coin::diamond, price);
  grant(player, fashion ? 10310051 : 10300051, ten ? 10 : 1);
  return {};
}

const OnDeed earned([](Player& player, Deed deed, int which, int64_t count) {
  if (deed == deed::spent && which == coin::diamond) points(player) += count;
  if (deed == deed::wonFight) points(player) += kForFight * count;
  if (deed == deed::rose && player.role().level() >= kFromLevel) player.push(runs({}, player));
});
const Answers registered{runs, festival, openBag, buyBoxes};

const Command give("points", [](Player& player, std::istream& words) {
  int64_t more = 0;
  words >> more;
  points(player) += more;
});

}  // namespace
}  // namespace practice
