#include "samples.h"

#include "SevenDayAwardPanel.h"
#include "config.h"
#include "event_popups.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "item.pb.h"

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

const Sample boxes{kCCB_GoldBoxBuyPanel, [] { gameUI().openOrGet<GoldBoxBuyPanel>().show(kGoldBoxType); }};
const Sample contents{kCCB_GoldBoxShowPanel, [] { gameUI().openOrGet<GoldBoxShowPanel>().show(kFashionBoxType); }};
const Sample text{kCCB_ActivityDescPanel, [] {
  gameUI().openOrGet<ActivityDescPanel>().show(config().sysUsage()["checkin"].text("systemUsage"));
}};
const Sample remark{kCCB_ActivityRemarkPanel, [] { gameUI().openOrGet<ActivityRemarkPanel>().show(config().clientActivityConfig()[1]); }};
const Sample preview{kCCB_AwardItemPreviewPanel, [] {
  gameUI().openOrGet<AwardItemPreviewPanel>().show(awardViews(config().sevenDayConfig()[7].rows("tasks")[0].rows("awards")));
}};

}  // namespace
