// Diamonds for money: what has been paid for, the month card, and the VIP level that comes with it.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "goods.h"
#include "vip.pb.h"
#include "world.h"

namespace practice {
namespace {

enum ChargeType { monthCard = 1, diamonds = 2 };
constexpr int kUsualRate = 10, kBetterCardLevel = 6, kCardDays = 30;  // diamonds for a yuan

const Row cardRow(Player& player, int64_t id) { return player.world.tables.row("vipMonthCardConfig", id); }

// The month card that runs; without one, the card that the player may buy.
int64_t cardOf(Player& player) {
  if (player.number(saved::monthCardDays)) return player.number("month card");
  const int first = player.world.prices.perYuan == kUsualRate ? 1 : 3;
  return player.role().vip() >= kBetterCardLevel ? first + 1 : first;
}

// Channels with more diamonds for a yuan have larger packs at the same prices.
bool sells(Player& player, const Row& pack) {
  const auto rate = pack.num("perYuan");
  return (rate ? rate : kUsualRate) == player.world.prices.perYuan;
}

VipChargeQueryResult query(const VipChargeQueryRequest&, Player& player) {
  VipChargeQueryResult result;
  result.set_totalcharge(int(player.number("charged")));
  result.set_monthlycardid(int(cardOf(player)));
  result.set_monthlycardremaindrawday(int(player.number(saved::monthCardDays)));
  for (const Row row : player.world.tables["vipDiamondLibaoConfig"]) {
    if (!sells(player, row)) continue;
    auto& pack = *result.add_diamondlibaos();
    pack.set_id(row.id());
    pack.set_alreadybuy(player.number("pack " + row.key()) > 0);
  }
  return result;
}

// The card pays for each day that has begun, also for those on which nobody looked.
const OnNewDay cardPays([](Player& player) {
  auto& left = player.number(saved::monthCardDays);
  const int64_t due = std::min(player.nights, left);
  if (!due) return;
  grant(player, coin::diamond, due * cardRow(player, player.number("month card")).num("daily"));
  left -= due;
});

void rise(Player& player) {
  auto& role = player.role();
  int vip = 0;
  for (const Row row : player.world.tables["vipInfoConfig"])
    if (row.num("chargeMin") <= player.number("charged")) vip = std::max(vip, row.num("vip"));
  if (vip <= role.vip()) return;
  const auto limit = [&](int level, const char* name) {
    return player.world.tables.row("buyTiliCoinLimit", level).num(name);
  };
  const auto more = [&](const char* name) { return limit(vip, name) - limit(role.vip(), name); };
  role.set_remainbuytilicount(role.remainbuytilicount() + more("buyTiliLimit"));
  role.set_remainbuycoincount(role.remainbuycoincount() + more("buyCoinLimit"));
  role.set_remainbuyfoodcount(role.remainbuyfoodcount() + more("buyFoodLimit"));
  role.set_vip(vip);
}

bool isOnSale(Player& player, int type, int yuan) {
  const int64_t price = int64_t(yuan) * player.world.prices.perYuan;
  if (type == monthCard) return cardRow(player, cardOf(player)).num("needDiamond") == price;
  return type == diamonds && std::ranges::any_of(player.world.tables["vipDiamondLibaoConfig"], [&](const Row pack) {
           return sells(player, pack) && pack.num("needDiamond") == price;
         });
}

// Gives what was bought: a month card, a pack with its bonus, or just the diamonds.
void credit(Player& player, int type, int yuan) {
  const int64_t bought = int64_t(yuan) * player.world.prices.perYuan;
  if (type == monthCard) {
    const int64_t card = cardOf(player);
    player.number("month card") = card;
    player.number(saved::monthCardDays) += kCardDays - 1;
    grant(player, coin::diamond, cardRow(player, card).num("daily"));
  } else {
    int64_t bonus = 0;
    for (const Row row : player.world.tables["vipDiamondLibaoConfig"])
      if (sells(player, row) && row.num("needDiamond") == bought)
        bonus = row.num(player.number("pack " + row.key())++ ? "otherExtraGain" : "firstExtraGain");
    grant(player, coin::diamond, bought + bonus);
  }
  player.number("charged") += bought;
  did(player, deed::charged, 0, bought);
  rise(player);
  VipChargeDoneResult done;
  done.set_rmb(yuan);
  player.push(done);
}

const Answers registered{query};

const Command charge("charge", [](Player& player, std::istream& words) {
  int type = 0, yuan = 0;
  if (words >> type >> yuan && yuan > 0) credit(player, type, yuan);
});

// The next commands come from payment pages and stores, which sell only what is on sale.
const Command buy("buy", [](Player& player, std::istream& words) {
  int type = 0, yuan = 0;
  if (!(words >> type >> yuan) || !isOnSale(player, type, yuan)) throw std::invalid_argument("not on sale");
  credit(player, type, yuan);
});

// Orders wait in the captain's record, so that each is paid for once, whenever that is.
const Command order("order", [](Player& player, std::istream& words) {
  std::string billno;
  int type = 0, yuan = 0;
  if (!(words >> billno >> type >> yuan) || !isOnSale(player, type, yuan)) throw std::invalid_argument("no order");
  player.number("order " + billno) = yuan * int64_t(10) + type;
});

// A payment is told until the answer is heard: more than once, if need be.
void settle(Player& player, const std::string& payment, const std::string& billno) {
  if (player.number(payment)) return;
  const auto order = player.numbers().find("order " + billno);
  if (order == player.numbers().end() || order->second <= 0) throw std::invalid_argument("no such order");
  const int64_t what = std::exchange(player.number(order->first), 0);
  player.number(payment) = 1;
  credit(player, int(what % 10), int(what / 10));
}

const Command paid("paid", [](Player& player, std::istream& words) {
  std::string billno;
  words >> billno;
  settle(player, "paid " + billno, billno);
});

// A purchase in the device's store is told the same way.
const Command receipt("receipt", [](Player& player, std::istream& words) {
  std::string id, billno;
  words >> id >> billno;
  settle(player, "receipt " + id, billno);
});

}  // namespace
}  // namespace practice
