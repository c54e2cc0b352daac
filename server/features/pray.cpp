// The wishing well takes fragments and the best gear, and pays in pray coins: twice as many on a lucky throw.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "equip2.pb.h"
#include "gear_types.h"
#include "goods.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum Page : int { heroFragments = 1, pieces = 2, gearFragments = 3 };
constexpr int kOrange = 5;

int64_t rate(Player& player, const char* name) { return player.world.tables["prayConfig"].num(name); }

// The day's luck, and what is left of the shop's prices: one of nine steps, in percent.
struct Scale {
  const char* name;
  int first, step;
};
constexpr Scale kLuck{"pray luck", 10, 5}, kRebate{saved::prayRebate, 100, -5};

// Always another one than before: nobody resets it for nothing.
int roll(Player& player, const Scale& scale) {
  auto& now = player.number(scale.name);
  const int64_t before = (now - scale.first) / scale.step;
  const int step = player.roll(8);
  return int(now = scale.first + scale.step * (step + (step >= before)));
}

const OnNewDay day([](Player& player) {
  roll(player, kLuck);
  roll(player, kRebate);
});

int left(Player& player, const char* free, const char* used) {
  return int(std::max<int64_t>(0, rate(player, free) - player.daily(used)));
}
int luckLeft(Player& player) { return left(player, "getCoinFreeRefreshCount", "pray luck"); }
int rebateLeft(Player& player) { return left(player, "prayShopFreeRefreshCount", saved::prayRebate); }

PrayQueryResultMessage query(const PrayQueryRequestMessage&, Player& player) {
  PrayQueryResultMessage result;
  result.set_todaypraybaojilv(int(player.number("pray luck")));
  result.set_remindprayrefreshcount(luckLeft(player));
  result.set_todayshoprebate(int(player.number(saved::prayRebate)));
  result.set_remindshoprefreshcount(rebateLeft(player));
  for (auto& heap : player.of<CardSuipianBagQueryResultMessage>().cardsuipian()) {
    auto& offer = *result.add_cardsplist();
    offer.set_itemid(heap.cardsuipianid());
    offer.set_itemnum(heap.number());
    offer.set_itemuid(std::to_string(heap.cardsuipianid()));
  }
  return result;
}

PrayBaojilvResetResultMessage resetLuck(const PrayBaojilvResetRequestMessage&, Player& player) {
  if (!luckLeft(player)) throw Refused{"今天的重置次数已用完"};
  ++player.daily("pray luck");
  PrayBaojilvResetResultMessage result;
  result.set_todaypraybaojilv(roll(player, kLuck));
  result.set_remindprayrefreshcount(luckLeft(player));
  return result;
}

PrayShopRebateResetResultMessage resetRebate(const PrayShopRebateResetRequestMessage&, Player& player) {
  if (!rebateLeft(player)) throw Refused{"今天的重置次数已用完"};
  ++player.daily(saved::prayRebate);
  PrayShopRebateResetResultMessage result;
  result.set_todayshoprebate(roll(player, kRebate));
  result.set_remindshoprefreshcount(rebateLeft(player));
  return result;
}

// How many coins one offering brings. Refuses what the well doesn't take.
int64_t worthOfPiece(Player& player, const EquipItem& piece) {
  const auto row = rowOf(player, piece);
  const auto type = row.num("type");
  if ((type > kBoots && type != kFashion) || row.num("colorID") != kOrange || !piece.onwhichcard().empty())
    throw Refused{"祈祷池不收这件装备"};
  return rate(player, type == kFashion ? "shizhuangRate" : "orangeEquipRate");
}

int64_t worthOfHeap(Player& player, Page page, const std::string& key) {
  const int id = std::atoi(key.c_str());
  const bool named =
      std::to_string(id) == key && kindOf(id) == (page == heroFragments ? thing::heroFragment : thing::gearFragment);
  if (!named || !owned(player, id)) throw Refused{"没有这种碎片"};
  if (page == heroFragments) return owned(player, id) * rate(player, "heroSpRate");
  const auto gear = player.world.tables.row("equipConfig", counterpart(id, thing::gear));
  if (gear.num("colorID") < kOrange) throw Refused{"祈祷池不收这种碎片"};
  return owned(player, id) * rate(player, gear.num("type") == kFashion ? "shizhuangSpRate" : "orangeEquipSpRate");
}

PrayExchangeResultMessage exchange(const PrayExchangeRequestMessage& asked, Player& player) {
  const Page page = Page(asked.type());
  const std::set<std::string> keys(asked.consumeuid().begin(), asked.consumeuid().end());
  if (keys.empty() || page < heroFragments || page > gearFragments) throw Refused{"请选择要兑换消耗的物品!"};
  int64_t coins = 0;
  for (auto& key : keys)
    coins += page == pieces ? worthOfPiece(player, gear(player, key)) : worthOfHeap(player, page, key);
  for (auto& key : keys) {
    if (page == pieces) remove(player, gear(player, key));
    else pay(player, std::atoi(key.c_str()), owned(player, std::atoi(key.c_str())));
  }
  const bool lucky = player.roll(100) < player.number("pray luck");
  if (lucky) coins *= 2;
  grant(player, coin::pray, coins);
  PrayExchangeResultMessage result;
  result.set_getpraycoin(int(coins));
  result.set_isbaoji(lucky);
  result.set_type(page);
  return result;
}

const Answers registered{query, resetLuck, resetRebate, exchange};

}  // namespace
}  // namespace practice
