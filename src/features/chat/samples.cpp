#include "samples.h"

#include "ChatDialog.h"
#include "ChatPanel.h"
#include "data_center.h"
#include "keys.h"
#include "talk.pb.h"

namespace {

const Sample chat(kCCB_ChatPanel, [] {
  gameUI().add(kCCB_ChatPanel);
  TalkResultMessage talk;
  const struct {
    const char *name, *text;
    int level, head;
  } lines[] = {{"锅炉房老李", "谁看见我的锅？炉子还在。", 33, 10000027},
               {"猫不理包子", "竞技场第44名招打。", 31, 10000016},
               {"", "马上来，先把汤喝完。", 32, 10000051},
               {"熊掌不外卖", "收第七灯之剑碎片，拿蜂蜜换。[color=ff0000]红的也收[/color]", 34, 10000054},
               {"骨头有点痒", "请问船怎么掉头？急，前面是礁石。我已经喊了三遍，礁石没有让开。", 12, 10000032},
               {"", "喊它的名字，它会回头。", 32, 10000051}};
  for (auto& [name, text, level, head] : lines) {
    auto& item = *talk.add_msgitem();
    item.set_type(1);
    item.set_msg(text);
    item.set_playerlevel(level);
    item.set_headid(head);
    item.set_fromplayeruid(*name ? "2000001" : dataCenter().playerUID());
    item.set_fromplayername(*name ? name : dataCenter().playerName());
  }
  Sample::hear(talk);
});
const Sample talker{kCCB_ChatDialog, [] { gameUI().add<ChatDialog>().show({"2000027", "锅炉房老李", 10000027, 33}); }};

}  // namespace
