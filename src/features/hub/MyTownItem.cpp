#include "bag/keys.h"
#include "cardpro.pb.h"
#include "channel.h"
#include "config.h"
#include "game_ui.h"
#include "gear/keys.h"
#include "MainPanel.h"
#include "keys.h"
#include "page.h"
#include "raise/keys.h"

namespace {

void enter(int system, const char* name, Key screen) {
  if (levelOpens(config().sysOpen()[system].num("minLevel"), name) && isBuilt(screen)) gameUI().openOrGet(screen);
}

// The player's town: ways to make heroes and their equipment more than they are.
class MyTownItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_MyTownItem;
  explicit MyTownItem(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    button("awakenMBn", showAwakening);
    button("sparMBn", [] { enter(25, "晶石", kCCB_SparItem); });
    button("stoneMBn", showGems);
    button("prayMBn", [] {
      if (build().GAME_NUM == GAME_NUM_VESTRIN) enter(115, "祈祷", kCCB_PrayItem);
      else createAutoCloseAlert("功能暂未开启,敬请期待!");
    });
  }
};

const RegisterScreen<MyTownItem> registered;

}  // namespace

void showTown() { openPage(kCCB_MyTownItem, kType_Big); }
void showAwakening() {
  if (levelOpens(config().captainConfig().num("DIYLevelLimit"), "船长觉醒") && isBuilt(kCCB_CaptainAwakenItem))
    client().send(CaptainAwakenQueryRequestMessage());
}
void showGems() { enter(32, "宝石", kCCB_StoneItem); }
