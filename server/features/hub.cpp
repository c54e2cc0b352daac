// What the main screen sells and shows.
#include "account.pb.h"
#include "answers.h"
#include "deeds.h"
#include "goods.h"
#include "typed.h"
#include "vip.pb.h"
#include "world.h"

namespace practice {
namespace {

// What diamonds buy here; the price rises with each purchase of the day.
enum Purchase { stamina = 1, gold, food };
void buy(const VipBuyTiliCoinRequest& asked, Player& player) {
  auto& role = player.role();
  auto& tables = player.world.tables;
  auto limits = tables.row("buyTiliCoinLimit", role.vip());
  if (asked.type() == stamina) {
    if (role.remainbuytilicount() <= 0) throw Refused{"今日体力购买次数已用完!"};
    auto row = tables.row("buyTili", limits.num("buyTiliLimit") - role.remainbuytilicount() + 1);
    pay(player, coin::diamond, row.num("needDiamond"));
    grant(player, coin::stamina, row.num("gainTili"));
    did(player, deed::boughtStamina);
    role.set_remainbuytilicount(role.remainbuytilicount() - 1);
  } else if (asked.type() == gold) {
    if (role.remainbuycoincount() <= 0) throw Refused{"今日金币购买次数已用完!"};
    auto row = tables.row("buyCoin", limits.num("buyCoinLimit") - role.remainbuycoincount() + 1);
    pay(player, coin::diamond, row.num("needDiamond"));
    grant(player, coin::gold, row.num("gainCoin"));
    did(player, deed::boughtGold);
    role.set_remainbuycoincount(role.remainbuycoincount() - 1);
  } else if (asked.type() == food) {
    if (role.remainbuyfoodcount() <= 0) throw Refused{"今日粮草购买次数已用完!"};
    auto row = tables.row("buyFood", limits.num("buyFoodLimit") - role.remainbuyfoodcount() + 1);
    pay(player, coin::diamond, row.num("needDiamond"));
    grant(player, coin::food, row.num("gainFood"));
    role.set_remainbuyfoodcount(role.remainbuyfoodcount() - 1);
  }
  ++purchases(player, asked.type());
}

// A gift code is a key of ExchangeCodeResultMessage in the answers, in capitals; the player may type small letters.
// Each role takes it once.
ExchangeCodeResultMessage redeem(const ExchangeCodeRequestMessage& asked, Player& player) {
  ExchangeCodeResultMessage gift;
  std::string code = tidy(asked.code());
  std::ranges::transform(code, code.begin(), [](uint8_t letter) { return char(std::toupper(letter)); });
  if (code.empty() || !player.world.fill(gift, code) || player.number("code " + code)++) {
    gift.Clear();
    gift.set_ret(1);
  }
  grant(player, awardsOf(gift.items()));
  return gift;
}

const Answers registered{buy, redeem};

}  // namespace
}  // namespace practice
