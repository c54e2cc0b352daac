#include "EventsClr.h"

#include "bag/BeibaoItem.h"
#include "account.pb.h"
#include "clock.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "popups.h"
#include "draws/arrival.h"
#include "draws/DrawCardAwardPanel.h"
#include "draws/DrawsClr.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "keys.h"
#include "local_storage.h"
#include "page.h"
#include "offers.h"
#include "RechargeActivityItem.h"
#include "draws/presents.h"
#include "sound_handler.h"

namespace {

constexpr size_t kTen = 10;
constexpr auto kSeen = "_Tips";  // after the player's UID: the day on which he last looked at the timed activities

void refreshPage() {
  if (auto* page = gameUI().get<RechargeActivityItem>()) page->refresh();
}

bool chargeActivityRuns() {
  const int64_t now = wallClock().now();
  for (Row activity : config().rechargeActivityConfig()) {
    for (Row child : activity.rows("child")) {
      const auto start = child.text("starTime");
      if (!start.empty() && getTimeByString(start) <= now && now <= getTimeByString(child.text("endTime"))) return true;
    }
  }
  return false;
}

std::string today() { return dateText("%x", wallClock().now()); }

}  // namespace

int priceOf(Hunt hunt) {
  const Row prices = config().choukaLimitConfig();
  return prices.num(eventOf(hunt) == kEventDig ? "wabaoDiamondNeed" : "fishDiamondNeed") * (isFive(hunt) ? 5 : 1);
}

EventsClr::EventsClr() {
  keep(dataCenter().playerChanged.connect([this] {
    events_ = {};
    boxes_ = {};
    firstChargeTips_ = false;
  }));
  on<LoadPlayerResultMessage>([this] {
    const auto seen = localStorage().getStringForKey(dataCenter().playerUID() + kSeen);
    firstChargeTips_ = firstChargeTips_ || (seen != today() && chargeActivityRuns());
    dataCenter().redChanged();
  });
  store<JulebuShowResultMessage>([](std::shared_ptr<JulebuShowResultMessage> club) {
    if (club->show()) dataCenter().heroClubData = std::move(club);
  });
  on<RechargeAcitvityQueryResultMessage>([this](auto& told) { open(told); });
  on<RechargeAcitvityDrawResultMessage>([this](auto& got) {
    soundHandler().playUISound("ui_getaward");
    events_.claimed();
    refreshPage();
    const auto awards = awardViews(got.awards());
    if (awards.size() == kTen)
      gameUI().openOrGet<DrawCardAwardPanel>().show({.kind = Draw::ten, .items = awards, .again = false});
    else showGiven(awards);
  });
  on<WabaoAndFishChoukaResultMessage>([this](auto& drawn) {
    events_.drew(drawn);
    gameUI().openOrGet<WabaoAndFishAwardPanel>().show(drawn);
    refreshPage();
  });
  on<BuyGrowUpFundResultMessage>([this] {
    events_.boughtFund(dataCenter().level());
    refreshPage();
  });
  on<GoldBoxQueryResultMessage>([this](auto& boxes) { count(boxes); });
  on<AllGoldBoxOpenResultMessage>([this](auto& boxes) { count(boxes); });
  on<GoldBoxOpenResultMessage>([this](auto& box) {
    count(box);
    gameUI().openOrGet<DrawCardAwardPanel>().show(
        {.kind = Draw::box, .items = {AwardView::of(box.award())}, .boxType = box.type()});
  });
  on<GoldBoxChengjiuDrawResultMessage>([this](auto& present) {
    count(present);
    gameUI().openOrGet<DrawCardAwardPanel>().show({.kind = Draw::prize, .items = {AwardView::of(present.award())}});
  });
  on<JulebuChooseResultMessage>([](auto& drawn) { gameUI().openOrGet<HeroClubAwardPanel>().show(drawn); });
}

// Opens the fair. A player who comes from using a golden box in his bag sees the boxes first.
void EventsClr::open(const RechargeAcitvityQueryResultMessage& told) {
  events_.set(told);
  const auto* bag = gameUI().get<BeibaoItem>();
  const bool boxes = bag && bag->isGoldBox();
  if (gameUI().hasLeft(kCCB_RechargeActivityItem)) return;
  if (!gameUI().get<RechargeActivityItem>()) openPage(kCCB_RechargeActivityItem, kType_Small);
  auto* page = gameUI().get<RechargeActivityItem>();
  if (!page) return;
  page->show();
  if (boxes) page->changeIndexByID(kEventGoldBox);
}

template <class M> void EventsClr::count(const M& boxes) {
  auto& now = boxes_[boxes.type() == kFashionBoxType];
  now.opened = boxes.current();
  if constexpr (requires { boxes.limit(); }) now.target = boxes.limit();
  refreshPage();
}

void EventsClr::chargeActivitySeen() {
  localStorage().setStringForKey(dataCenter().playerUID() + kSeen, today());
  firstChargeTips_ = false;
  dataCenter().redChanged();
}

void EventsClr::claim(int event, const std::string& key, int price) {
  rememberHeroes();
  events_.claims(event, key);
  RechargeAcitvityDrawRequestMessage request;
  request.set_id(key);
  client().send(request);
  if (event == kEventWeekly) reportPurchase("购买VIP周礼包 VIP" + key.substr(key.find('_') + 1), price);
}

void EventsClr::draw(Hunt hunt) {
  if (events_.ended(eventOf(hunt))) return createAutoCloseAlert("恭喜成功获得宝物，活动结束，下次活动再见！");
  rememberHeroes();
  WabaoAndFishChoukaRequestMessage request;
  request.set_type(int(hunt));
  client().send(request);
  static const std::map<Hunt, std::pair<const char*, int>> told = {{Hunt::digOnce, {"挖宝1", 30}},
                                                                   {Hunt::digFive, {"挖宝2", 150}},
                                                                   {Hunt::fishOnce, {"钓鱼一次", 30}},
                                                                   {Hunt::fishFive, {"钓鱼五次", 150}}};
  if (const auto found = told.find(hunt); found != told.end())
    reportPurchase(found->second.first, found->second.second);
}

void EventsClr::drawHero() {
  if (dataCenter().diamond() < config().choukaLimitConfig().num("julebuDiamondNeed")) return offerRecharge();
  rememberHeroes();
  reportPurchase("英雄俱乐部", 400);
  client().send(JulebuChooseRequestMessage());
}

namespace {
const RegisterClr<EventsClr> registered;
}
