#include "samples.h"

#include "SevenDayAwardPanel.h"
#include "config.h"
#include "daily_popups.h"
#include "event_popups.h"

namespace {

const Sample presents{kCCB_SevenDayAwardPanel, [] {
  gameUI().openOrGet<SevenDayAwardPanel>().show({{.id = 10410001, .num = 100}, {.id = 10300006, .num = 5}, {.id = 10110121}, {.id = 10500009, .num = 10}});
}};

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
  day.set_day(3), day.set_itemid(item), day.set_itemnum(count), day.set_doublevip(12);
  return day;
}
const Sample today{kCCB_GetSignInRewardPanel, [] { gameUI().openOrGet<GetSignInRewardPanel>().show(dayOf(10300006, 50)); }};
const Sample later{kCCB_SeeSignInRewardPanel, [] { gameUI().openOrGet<SeeSignInRewardPanel>().show(dayOf(10500009, 10)); }};

std::vector<AwardView> lastDay() { return awardViews(config().sevenDayConfig()[7].rows("tasks")[0].rows("awards")); }
const Sample heroes{kCCB_DrawSevenDayPanel, [] { gameUI().openOrGet<DrawSevenDayPanel>().show(7, 1, lastDay()); }};
const Sample bag{kCCB_SpringActivityChildPanel, [] {
  SpringActivityQueryResultMessage festival;
  festival.set_remindbigcount(1);
  gameUI().openOrGet<SpringActivityChildPanel>().show(festival, LuckyBag::big);
}};

const Sample boxes{kCCB_GoldBoxBuyPanel, [] { gameUI().openOrGet<GoldBoxBuyPanel>().show(kGoldBoxType); }};
const Sample contents{kCCB_GoldBoxShowPanel, [] { gameUI().openOrGet<GoldBoxShowPanel>().show(kFashionBoxType); }};
const Sample text{kCCB_ActivityDescPanel, [] {
  gameUI().openOrGet<ActivityDescPanel>().show(config().sysUsage()["checkin"].text("systemUsage"));
}};
const Sample remark{kCCB_ActivityRemarkPanel, [] { gameUI().openOrGet<ActivityRemarkPanel>().show(config().clientActivityConfig()[1]); }};
const Sample preview{kCCB_AwardItemPreviewPanel, [] { gameUI().openOrGet<AwardItemPreviewPanel>().show(lastDay()); }};

}  // namespace
