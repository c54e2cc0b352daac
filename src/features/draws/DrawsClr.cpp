#include "DrawsClr.h"

#include "arrival.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "DrawCardAwardPanel.h"
#include "huodong.pb.h"
#include "item.pb.h"
#include "keys.h"
#include "masks.h"
#include "offers.h"

namespace {

// The server's clock may be a little ahead: a free draw offered too early would be refused.
constexpr int64_t kLate = 10000;

int64_t untilFree(int64_t told, std::string_view which) {
  return told > 0 ? std::min(told + kLate, int64_t(config().choukaLimitConfig().num(which)) * 1000) : 0;
}

// A draw's own answer tells its clock, too: a free one isn't free any more while the answer for all clocks is on the way.
void setClock(int64_t DrawCardData::*clock, int64_t untilFree) {
  if (auto& known = dataCenter().drawCardData) *known.*clock = untilFree + (wallClock().now() - known->nowTime) * 1000;
}

template <class Request> void draw(const char* bought = nullptr, int price = 0) {
  rememberHeroes();
  SmallLoading2::show();
  client().send(Request());
  if (bought) reportPurchase(bought, price);
  SmallLoading2::removeWhenAnswered();
}

void show(const DrawResult& result) {
  client().send(ChoukaQueryRequestMessage());  // the clocks and the count have changed
  gameUI().remove(kCCB_DrawCardBigPanel);
  gameUI().openOrGet<DrawCardAwardPanel>().show(result);
}

}  // namespace

DrawsClr::DrawsClr() {
  store<ChoukaQueryResultMessage>([](auto& now) {
    dataCenter().drawCardData =
        DrawCardData{untilFree(now.daojucdtime(), "daojuCDTime"), untilFree(now.diamondcdtime(), "diamondCDTime"),
                     now.remaincount(), wallClock().now()};
  });
  store<ChoukaDaojuChooseResultMessage>([](auto& drawn) {
    if (drawn.has_daojucdtime()) setClock(&DrawCardData::daojuCDTime, drawn.daojucdtime());
  });
  on<ChoukaDaojuChooseResultMessage>(
      [](auto& drawn) { show({.kind = Draw::token, .items = {AwardView::of(drawn.item())}}); });
  store<ChoukaDiamondChooseResultMessage>([](auto& drawn) {
    if (drawn.has_diamondcdtime()) setClock(&DrawCardData::diamondCDTime, drawn.diamondcdtime());
    if (auto& known = dataCenter().drawCardData) known->remainCount = drawn.remaincount();
  });
  on<ChoukaDiamondChooseResultMessage>([](auto& drawn) {
    show({.kind = Draw::diamond, .items = {AwardView::of(drawn.item())}, .remainCount = drawn.remaincount()});
  });
  on<ChoukaDiamondChooseTenResultMessage>(
      [](auto& drawn) { show({.kind = Draw::ten, .items = awardViews(drawn.item())}); });
}

void DrawsClr::ChoukaDaojuChooseRequest() { draw<ChoukaDaojuChooseRequestMessage>(); }
void DrawsClr::ChoukaDiamondChooseRequest() { draw<ChoukaDiamondChooseRequestMessage>("钻石单抽", 100); }
void DrawsClr::ChoukaDiamondChooseTenRequest() { draw<ChoukaDiamondChooseTenRequestMessage>("钻石十连抽", 900); }

namespace {
const RegisterClr<DrawsClr> registered;
}
