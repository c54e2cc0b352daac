#include "chat/keys.h"
#include "ThirdClr.h"
#include "channel.h"
#include "data_center.h"
#include "game_ui.h"
#include "keys.h"
#include "local_storage.h"
#include "page.h"
#include "sound_handler.h"
#include "ui_keys.h"

namespace {

constexpr int kBlackList = 3;  // among the friends' tabs

bool soundIsOn() { return localStorage().getStringForKey(kOpenSound, "open") == "open"; }

using Change = Channel::AccountChange;

// The player's settings: the sound, the account, and the ways to gift codes and blocked players.
class SystemSetPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SystemSetPanel;
  explicit SystemSetPanel(Layout& layout);

 private:
  void showSound();
  void onExchange();
  void onChangeAcount();
  const Change change = channel().accountChange;
};

SystemSetPanel::SystemSetPanel(Layout& layout) : BasePanel(layout) {
  button("closeMBn", [this] { close(); });
  button("exchangeMBn", [this] { onExchange(); });
  button("voicesetMBn", [this] {
    const bool on = !soundIsOn();
    soundHandler().setOnOff(on);
    localStorage().setStringForKey(kOpenSound, on ? "open" : "close");
    showSound();
  });
  button("blacklistMBn", [this] {
    Screen& friends = gameUI().openOrGet(kCCB_FriendItem);
    if (auto* page = dynamic_cast<BaseItem*>(&friends)) page->setHeadType(kType_Big);
    if (auto* tabs = dynamic_cast<Tabbed*>(&friends)) tabs->onChangeTag(kBlackList);
    close();
  });
  const bool offered = change == Change::asked || change == Change::atOnce;
  button("changeAcMBn", [this] { onChangeAcount(); });
  if (Node& last = ui.get<Node>("changeAcNod"); !offered) {
    last.setVisible(false);
    last.parent()->moveBy(last.width() / 2, 0);  // the others stand in the middle
  }
  if (change == Change::byGiftCodes) {
    ui.get<Button>("exchangeMBn").setFrames("sign_friends.png");
    ui.get<Label>("duihuanma2BTF").setText("切换账户");
  }
  showSound();
}

void SystemSetPanel::showSound() {
  ui.get<Node>("labaSpr").setVisible(soundIsOn());
  ui.get<Node>("labagraySpr").setVisible(!soundIsOn());
}

void SystemSetPanel::onExchange() {
  close();
  if (change == Change::byGiftCodes) return room<ThirdClr>().thirdChangeAccount();
  gameUI().openOrGet(kCCB_ExchangePanel);
}

void SystemSetPanel::onChangeAcount() {
  if (change == Change::atOnce) return room<ThirdClr>().thirdChangeAccount();
  confirm("切换帐号，游戏将要重启", [] { room<ThirdClr>().thirdChangeAccount(); });
}

const RegisterScreen<SystemSetPanel> registered;

}  // namespace
