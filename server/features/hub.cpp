// What the main screen sells and shows.
#include "account.pb.h"
#include "answers.h"
#include "goods.h"
#include "shop.pb.h"
#include "vip.pb.h"
#include "world.h"

namespace practice {
namespace {

// Stamina or gold for diamonds; the price rises with each purchase of the day.
void buy(const VipBuyTiliCoinRequest& asked, Player& player) {
  auto& role = player.role();
  auto& tables = player.world.tables;
  auto limits = tables.row("buyTiliCoinLimit", role.vip());
  if (asked.type() == 1) {
    if (role.remainbuytilicount() <= 0) throw Refused{"今日体力购买次数已用完!"};
    auto row = tables.row("buyTili", limits.num("buyTiliLimit") - role.remainbuytilicount() + 1);
    payDiamonds(player, row.num("needDiamond"));
    role.set_tili(int(role.tili() + row.num("gainTili")));
    role.set_remainbuytilicount(role.remainbuytilicount() - 1);
  } else if (asked.type() == 2) {
    if (role.remainbuycoincount() <= 0) throw Refused{"今日金币购买次数已用完!"};
    auto row = tables.row("buyCoin", limits.num("buyCoinLimit") - role.remainbuycoincount() + 1);
    payDiamonds(player, row.num("needDiamond"));
    role.set_coin(role.coin() + row.num("gainCoin"));
    role.set_remainbuycoincount(role.remainbuycoincount() - 1);
  }
}

constexpr int64_t kForEver = -1;              // in place of the black market's end time

ShopHeishiQueryResultMessage blackMarket(const ShopHeishiQueryRequestMessage&, Player& player) {
  ShopHeishiQueryResultMessage result;
  auto end = player.number("blackMarketEnd");
  result.set_remaintime(int(end == kForEver ? kForEver : std::max<int64_t>(0, end - std::time(nullptr))));
  return result;
}

void keepBlackMarket(const ShopHeishiForEverRequestMessage&, Player& player) {
  payDiamonds(player, player.world.tables.record("shopHeishiForEver").num("needDiamond"));
  player.number("blackMarketEnd") = kForEver;
}

// A gift code is a key of ExchangeCodeResultMessage in the answers; each role takes it once.
ExchangeCodeResultMessage redeem(const ExchangeCodeRequestMessage& asked, Player& player) {
  ExchangeCodeResultMessage gift;
  if (asked.code().empty() || !player.world.fill(gift, asked.code()) || player.number("code " + asked.code())++) {
    gift.Clear();
    gift.set_ret(1);
  }
  for (auto& item : gift.items()) grant(player, item.itemid(), item.itemnum(), item.itemcolor());
  return gift;
}

const Answers registered{buy, blackMarket, keepBlackMarket, redeem};

const Command openBlackMarket{"blackmarket", [](Player& player, std::istream& words) {
  int seconds = 3600;
  words >> seconds;
  player.number("blackMarketEnd") = std::time(nullptr) + seconds;
}};

}  // namespace
}  // namespace practice
