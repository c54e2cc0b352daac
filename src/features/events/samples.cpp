#include "samples.h"

#include "config.h"
#include "popups.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "keys.h"
#include "page.h"

namespace {

// The server tells what they show.
template <const Key& key, class Request> void asked() {
  gameUI().add(key);
  client().send(Request());
}
const Sample online{kCCB_OnlineAwardPanel, asked<kCCB_OnlineAwardPanel, OnlineAwardQueryRequestMessage>};
const Sample days{kCCB_SevenDayItem, asked<kCCB_SevenDayItem, SevenDayQueryRequestMessage>};
const Sample festival{kCCB_SpringActivityPanel, asked<kCCB_SpringActivityPanel, SpringActivityQueryRequestMessage>};

DailySignInSturct dayOf(int item, int count) {
  DailySignInSturct day;
  day.set_day(3);
  day.set_itemid(item);
  day.set_itemnum(count);
  day.set_doublevip(12);
  return day;
}
const Sample today{kCCB_GetSignInRewardPanel,
                   [] { gameUI().openOrGet<GetSignInRewardPanel>().show(dayOf(10300006, 50)); }};
const Sample later{kCCB_SeeSignInRewardPanel,
                   [] { gameUI().openOrGet<SeeSignInRewardPanel>().show(dayOf(10500009, 10)); }};

std::vector<AwardView> lastDay() {
  return awardViews(config().table("sevenDayConfig")[7].rows("tasks")[0].rows("awards"));
}
const Sample heroes{kCCB_DrawSevenDayPanel, [] { gameUI().openOrGet<DrawSevenDayPanel>().show(7, 1, lastDay()); }};
const Sample bag(kCCB_SpringActivityChildPanel, [] {
  SpringActivityQueryResultMessage festival;
  festival.set_remindbigcount(1);
  gameUI().openOrGet<SpringActivityChildPanel>().show(festival, LuckyBag::big);
});

const Sample boxes{kCCB_GoldBoxBuyPanel, [] { gameUI().openOrGet<GoldBoxBuyPanel>().show(kGoldBoxType); }};
const Sample contents{kCCB_GoldBoxShowPanel, [] { gameUI().openOrGet<GoldBoxShowPanel>().show(kFashionBoxType); }};
const Sample text(kCCB_ActivityDescPanel, [] {
  gameUI().openOrGet<ActivityDescPanel>().show(config().sysUsage()["checkin"].text("systemUsage"));
});
const Sample remark{kCCB_ActivityRemarkPanel,
                    [] { gameUI().openOrGet<ActivityRemarkPanel>().show(config().table("clientActivityConfig")[1]); }};
const Sample preview{kCCB_AwardItemPreviewPanel, [] { gameUI().openOrGet<AwardItemPreviewPanel>().show(lastDay()); }};

template <class List> void fill(List* list, std::initializer_list<std::pair<int, int>> things) {
  for (auto [id, count] : things) {
    auto& item = *list->Add();
    item.set_itemid(id);
    item.set_itemnum(count);
  }
}
const Sample fair(kCCB_RechargeActivityItem, [] {
  openPage(kCCB_RechargeActivityItem, kType_Small);
  client().send(RechargeAcitvityQueryRequestMessage());
});
const Sample found(kCCB_WabaoAndFishAwardPanel, [] {
  WabaoAndFishChoukaResultMessage five;
  five.set_type(10);
  fill(five.mutable_awards(), {{10300003, 1}, {10110121, 1}, {10300004, 10}, {10300006, 2}, {10500018, 5}});
  gameUI().openOrGet<WabaoAndFishAwardPanel>().show(five);
});
const Sample club(kCCB_HeroClubAwardPanel, [] {
  JulebuChooseResultMessage six;
  fill(six.mutable_item(), {{10500018, 5}, {10110121, 1}, {10300003, 2}, {10300006, 2}, {10500031, 5}, {10300005, 5}});
  gameUI().openOrGet<HeroClubAwardPanel>().show(six);
});

}  // namespace
