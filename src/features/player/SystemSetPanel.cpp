#include "channel.h"
#include "data_center.h"
#include "game_ui.h"
#include "local_storage.h"
#include "login/LoginClr.h"
#include "page.h"
#include "platform.h"
#include "sound_handler.h"

namespace {

constexpr auto kSound = "open_sound";
constexpr int kBlackList = 3;      // among the friends' tabs

bool soundIsOn() { return localStorage().getStringForKey(kSound, "open") == "open"; }

// Channels whose SDK can change the account. The first three ask nothing before.
constexpr std::string_view kAtOnce[] = {PLATFORM_IOS_ves_yinhe, PLATFORM_IOS_ves_jikefu, PLATFORM_ANDROID_ves_360RongHe};
constexpr std::string_view kAsked[] = {
  PLATFORM_ANDROID_Tencent, PLATFORM_ANDROID_ves_tencent, PLATFORM_ANDROID_ves_kelt, PLATFORM_ANDROID_ves_quick,
  PLATFORM_ANDROID_ves_yinhe, PLATFORM_ANDROID_ves_huosu, PLATFORM_ANDROID_ves_bt, PLATFORM_ANDROID_ves_re185};
constexpr std::string_view kQuickWithout[] = {
  PLATFORM_ves_quick_sougou, PLATFORM_ves_quick_4399, PLATFORM_ves_quick_itools_android, PLATFORM_ves_quick_baidu,
  PLATFORM_ves_quick_yingyonghui, PLATFORM_ves_quick_wdj, PLATFORM_ves_quick_itools_ttyuyin, PLATFORM_ves_quick_anzhi,
  PLATFORM_ves_quick_haima_android};

bool changesAccounts() {
  const auto& name = channel().CHANNEL_NAME;
  if (name == PLATFORM_ANDROID_ves_quick && std::ranges::count(kQuickWithout, build().quickChannelID)) return false;
  return std::ranges::count(kAtOnce, name) || std::ranges::count(kAsked, name);
}

// Back to the start screen, where the channel asks who plays.
void thirdChangeAccount() {
  dataCenter().setAutoLoginFlag(false);
  room<LoginClr>().thirdLoginFlag = false;
  client().closeSocket();
  gameUI().clear();
  gameUI().openOrGet(kCCB_LoadGamePanel);
  platform().report("thirdChangeAccount", {});
}

class SystemSetPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SystemSetPanel;
  explicit SystemSetPanel(Layout& layout);

 private:
  void showSound();
  void onExchange();
  void onChangeAcount();
  // There the button for gift codes changes the account.
  const bool is360 = channel().PLATFORM_IS_THIRD && channel().CHANNEL_NAME == PLATFORM_ANDROID_360;
};

SystemSetPanel::SystemSetPanel(Layout& layout) : BasePanel(layout) {
  button("closeMBn", [this] { close(); });
  button("exchangeMBn", [this] { onExchange(); });
  button("voicesetMBn", [this] {
    const bool off = soundIsOn();
    soundHandler().setOnOff(off);
    localStorage().setStringForKey(kSound, off ? "close" : "open");
    showSound();
  });
  button("blacklistMBn", [this] {
    if (!isBuilt(kCCB_FriendItem)) return;
    Screen& friends = gameUI().openOrGet(kCCB_FriendItem);
    if (auto* page = dynamic_cast<BaseItem*>(&friends)) page->setHeadType(kType_Big);
    if (auto* tabs = dynamic_cast<Tabbed*>(&friends)) tabs->onChangeTag(kBlackList);
    close();
  });
  button("changeAcMBn", [this] { onChangeAcount(); }).setVisible(changesAccounts());
  ui.get<Node>("changeAcBTF").setVisible(changesAccounts());
  if (is360) ui.get<Label>("duihuanma2BTF").setText("切换账户");
  showSound();
}

void SystemSetPanel::showSound() {
  ui.get<Node>("labaSpr").setVisible(soundIsOn());
  ui.get<Node>("labagraySpr").setVisible(!soundIsOn());
}

void SystemSetPanel::onExchange() {
  close();
  if (is360) return thirdChangeAccount();
  gameUI().openOrGet(kCCB_ExchangePanel);
}

void SystemSetPanel::onChangeAcount() {
  if (std::ranges::count(kAtOnce, channel().CHANNEL_NAME)) return thirdChangeAccount();
  if (channel().CHANNEL_NAME == PLATFORM_ANDROID_ves_quick) platform().report("vesquickLogout", {});
  ::say("切换帐号，游戏将要重启", thirdChangeAccount);
}

const RegisterScreen<SystemSetPanel> registered;

}  // namespace
