#include "samples.h"

#include "MailContentPanel.h"

namespace {

MailItem letter() {
  MailItem letter;
  letter.set_timestamp(1783728000000), letter.set_title("海怪啃断缆绳的补偿");
  letter.set_msg("船长：\n\n昨夜浪大，海怪把缆绳当面条吃了，停航两小时。缆绳已换成铁的，海怪说口感一般，以后不来了。\n一点心意，请收下。\n\n　　　　灯塔管理处");
  for (auto [id, count] : {std::pair{10410001, 200}, {10410002, 50000}, {10410006, 50}, {10000005, 1}, {10300006, 5}, {10300003, 2}, {10110121, 1}}) {
    auto& gift = *letter.add_mailaward();
    gift.set_itemid(id), gift.set_itemnum(count);
  }
  return letter;
}
const Sample content{kCCB_MailContentPanel, [] { gameUI().openOrGet<MailContentPanel>().show(letter()); }};

}  // namespace
