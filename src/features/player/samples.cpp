#include "samples.h"

#include "ExchangeSuccessPanel.h"
#include "LevelUpPanel.h"
#include "guide.pb.h"
#include "keys.h"
#include "ui_keys.h"

namespace {

const Sample gift(kCCB_ExchangeSuccessPanel, [] {
  gameUI().add<ExchangeSuccessPanel>().setData({{10410001, 500}, {10300005, 12}, {10110121}, {10500051, 5}});
});
const Sample levelUp{kCCB_LevelUpPanel, [] { gameUI().add<LevelUpPanel>().setData({.level = 20, .oldLevel = 19}); }};
const Sample news(kCCB_NoticePanel, [] {
  GuideGonggaoResultMessage news;
  news.set_msg(
      "风已备好，船长，起锚吧。\n\n【新船长礼包】\n兑换码 "
      "SEACARDS，每位船长可领一次。点左上角的头像，再点“兑换码”。\n\n"
      "【失物招领】\n左脚靴子一只，请失主与深海女王联系。\n\n港口管理处");
  Sample::hear(news);
});

}  // namespace
