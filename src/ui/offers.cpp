/*
 * Sells stamina, coins and food for diamonds, with a limit per day. A small table names the config
 * columns and the counter for each kind, so one path serves them all. askFor() first checks what
 * is left today, then finds the price row, asks the player through buy() and sends the request.
 * The public functions add the wording and the purchase report.
 */
#include "offers.h"

#include "account.pb.h"
#include "alerts.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "platform.h"
#include "vip.pb.h"

namespace {

struct Offer {
  const char *name, *limit, *gain, *prices;
  int32_t (RoleBaseInfo::*left)() const;
};
// Indexed by the value of Purchase less 1, so the rows must keep the order of that enum. The same
// value goes to the server as the request's type.
const Offer& offerOf(Purchase what) {
  static constexpr Offer offers[] = {
      {"体力", "buyTiliLimit", "gainTili", "buyTili", &RoleBaseInfo::remainbuytilicount},
      {"金币", "buyCoinLimit", "gainCoin", "buyCoin", &RoleBaseInfo::remainbuycoincount},
      {"粮草", "buyFoodLimit", "gainFood", "buyFood", &RoleBaseInfo::remainbuyfoodcount},
  };
  return offers[int(what) - 1];
}

// Without held data this is an empty record; its counters are 0, so nothing is on offer.
RoleBaseInfo role() {
  const auto held = dataCenter().roleBaseInfo();
  return held ? *held : RoleBaseInfo();
}

// What the next purchase brings and costs today; no row: there is none.
Row nextOf(Purchase what) {
  return (role().*offerOf(what).left)() > 0 ? config().table(offerOf(what).prices)[boughtToday(what, role()).times + 1]
                                            : Row();
}

std::string question(Purchase what, const char* why) {
  const Row next = nextOf(what);
  if (!next) return "";
  const auto [times, limit] = boughtToday(what, role());
  return fmt::format("{}花费{}钻石购买{}{},\n是否继续？(今日已购{}/{})", why, next.num("needDiamond"),
                     next.num(offerOf(what).gain), offerOf(what).name, times, limit);
}

// The question is built later from the bare pointer why, so the text must outlive this call; the
// callers pass literals. sent may be empty, and otherwise runs right after the request is sent,
// without waiting for the answer.
void askFor(Purchase what, const char* why, std::function<void(int diamonds)> sent) {
  if ((role().*offerOf(what).left)() <= 0) {
    auto more = what == Purchase::jinbi ? "" : "\n（提高VIP等级可增加购买次数）";
    return addNotice(fmt::format("{}今日{}购买次数已用完!{}", why, offerOf(what).name, more));
  }
  const Row next = nextOf(what);
  if (!next) return;
  const int diamonds = next.num("needDiamond");
  buy([what, why] { return question(what, why); }, diamonds,
      [what, diamonds, sent = std::move(sent)] {
        VipBuyTiliCoinRequest request;
        request.set_type(int(what));
        client().send(request);
        if (sent) sent(diamonds);
      });
}

}  // namespace

// The record holds what is left, not what was bought, so the limit of the VIP level is needed to
// work it out.
BoughtToday boughtToday(Purchase what, const RoleBaseInfo& role) {
  const int limit = config().buyTiliCoinLimit()[role.vip()].num(offerOf(what).limit);
  return {limit - (role.*offerOf(what).left)(), limit};
}

void offerPurchase(Purchase what, std::function<void(int diamonds)> sent) { askFor(what, "", std::move(sent)); }
void buyjinbi() {
  offerPurchase(Purchase::jinbi, [](int diamonds) { reportPurchase("购买金币", diamonds); });
}
void buytili() {
  offerPurchase(Purchase::tili, [](int diamonds) { reportPurchase("购买体力", diamonds); });
}
void lackOfStamina() {
  askFor(Purchase::tili, "体力不足,", [](int diamonds) { reportPurchase("购买体力", diamonds); });
}

void offerRecharge() { gameUI().openOrGet("DialogPanel"); }

void reportPurchase(const std::string& item, int diamonds) {
  platform().report("onPurchase", {{"item", item}, {"count", "1"}, {"price", std::to_string(diamonds)}});
}

// The limit itself is already too many: with 3 allowed, 2 bought passes, while 3 shows the alert
// and gives false. limit is the name of a column in the row of the player's VIP level.
bool mayBuy(const char* limit, int bought) {
  if (bought < config().buyTiliCoinLimit()[dataCenter().vip()].num(limit)) return true;
  createAutoCloseAlert("今日已经没有购买次数,明天再来吧!");
  return false;
}
