#include "LoadGamePanel.h"

#include "LoginClr.h"
#include "ServerPanel.h"
#include "ThirdClr.h"
#include "account.pb.h"
#include "channel.h"
#include "data_center.h"
#include "game_ui.h"
#include "http.h"
#include "keys.h"
#include "local_storage.h"
#include "masks.h"
#include "net_constants.h"
#include "platform.h"
#include "rules.h"
#include "sound_handler.h"

namespace {

constexpr auto kNoServer = "未获取到服务器,请稍后";

// Tells the statistics that the game has started, and sets the phone's daily reminders.
void tellPlatform() {
  const auto label = build().DEBUG_IS_AS                        ? "dvkt_appstore"
                     : channel().subChannels && channel().ios() ? std::string(quickChannel())
                                                                : channel().CHANNEL_NAME;
  platform().report("onStart", {{"appId", build().CONS_STATISTICS_APP_ID}, {"channel", label}});
  platform().report("init", {{"appId", build().*channel().attribution}, {"label", "AppStore"}});
  static constexpr std::pair<const char*, const char*> reminders[] = {
      {"12:00", "丰富的午餐已经准备好了，快点大吃一顿补充一下体力吧！体力恢复好就可以继续战斗了！"},
      {"18:00", "晚餐早已上桌，速度来饱餐一顿！体力充沛才能继续这么任性！开动开动~"},
      {"21:00", "宵夜！宵夜！今天的宵夜限量供应，可让体力大增！过了时间可就不等你了噢！"}};
  for (auto& [time, text] : reminders) platform().report("addNotification", {{"time", time}, {"text", text}});
}

// Reports the first two starts to the advertisers of the App Store.
void sendIDFAToServer() {
  constexpr auto kStarts = "saveIDFA";
  const double start = localStorage().getFloatForKey(kStarts, 1);
  if (!channel().appStore || start > 2) return;
  localStorage().setFloatForKey(kStarts, start + 1);
  const auto id = platform().advertisingId();
  if (!id.empty()) http().get(build().statisticsHost + "/stat.php?idfa=" + percentEncode(id), [](auto&) {});
}

class LoadGamePanelScreen final : public Screen, public LoadGamePanel {
 public:
  static constexpr auto key = kCCB_LoadGamePanel;
  explicit LoadGamePanelScreen(Layout& layout);
  void didFinishLaunching() override;
  void onEnterGame() override { enter(); }
  void showHttpFailed() override;
  void setAccount(const Credentials& who) override;

 private:
  void onLogin();
  void onServer();
  void enter(int way = 0);  // 1: through WeChat, 2: through QQ
  void connect();
  void allowEnter(bool on);
  bool showVersionDialog();
  void loginFinished();
  void logIn(const Credentials& who, bool byPlayer);
  void requestServers();
  void requestRecentSerList();
  void suggestServer();
  void selectServer(const GameServer& server);
  void decorate();

  Label& accountBTF = outlet("accountBTF");
  Label& serverBTF = outlet("serverBTF");
  Sprite& flagSpr = outlet("flagSpr");
  Button& enterGameMBn = button("enterGameMBn", [this] { enter(); });
  Button& enterGameWXMBn = button("enterGameWXMBn", [this] { enter(1); });
  Button& enterGameQQMBn = button("enterGameQQMBn", [this] { enter(2); });
  Button& loginMBn = button("loginMBn", [this] { onLogin(); });
  Button& serverMBn = button("serverMBn", [this] { onServer(); });

  ServerList servers_;
  std::optional<GameServer> server_;           // the chosen one
  bool picked_ = false;                        // by the player
  bool loggedIn_ = false, loggingIn_ = false;  // to the account service
  bool askingServers_ = false;
  bool entering_ = false;  // as soon as the account service has answered
};

LoadGamePanelScreen::LoadGamePanelScreen(Layout& layout) : Screen(layout) {
  tellPlatform();
  sendIDFAToServer();
  if (channel().appStore && !channel().PLATFORM_IS_THIRD) channel().CHANNEL = build().DEBUG_IS_AS ? 201 : 200;
  soundHandler().init();
  if (build().GAME_NUM != GAME_NUM_VESTRIN) soundHandler().playUIMusic(kMainMusic);
  for (auto name : {"ui_bt_back", "ui_bt_normal"}) soundHandler().preloadUISound(name);
  dataCenter().restartGameFlag = false;
  dataCenter().playerLeft();
  decorate();

  keep(room<ThirdClr>().enterAllowed.connect([this](bool on) { allowEnter(on); }));
  keep(room<LoginClr>().thirdLoggedIn.connect([this] { loginFinished(); }));
  on<LoginResultMessage>([this](auto& login) {
    if (login.result() == 3) enterGameMBn.setEnabled(false);  // the intro comes first
  });
  keep(client().cut.connect([this] { enterGameMBn.setEnabled(true); }));
}

void LoadGamePanelScreen::didFinishLaunching() {
  requestServers();
  const auto who = room<LoginClr>().remembered();
  const bool third = channel().PLATFORM_IS_THIRD, wantsAnother = !third && !dataCenter().autoLoginFlag(true);
  if (third) room<ThirdClr>().thirdCheckGameUpdate();
  else if (!who.account.empty() && !wantsAnother) logIn({withAppstoreFlag(who.account), who.password}, false);
  if (!showVersionDialog() && wantsAnother) gameUI().openOrGet(kCCB_LoginPanel);
}

void LoadGamePanelScreen::decorate() {
  for (auto motion : {"airTL", "farAirTL", "flockTL", "wingsTL", "seaTL", "crewTL", "starsTL"}) ui.run(motion);
  if (build().GAME_NUM == GAME_NUM_VESTRIN) {
    for (auto* blossom : {"yinghuaLSpr", "yinghuaMSpr", "yinghuaRSpr"}) ui.get<Node>(blossom).setVisible(true);
    ui.run("blossomTL");
  } else {
    sheet("ui_effect/ui_yanwuzuo/ui_yanwuzuo.plist");
    auto shine = [this] { effect("ui_yanwuzuo", ui.get<Node>("effectNod"), {}, {.scale = 0.9f}); };
    after(0.5, shine);
    every(4, shine);
  }
  if (build().GAME_QUDAO == 2 || build().GAME_QUDAO == 3) {
    const bool second = build().GAME_QUDAO == 2;
    ui.get<Sprite>("logoSpr").setFrame(second ? "lg_logo.png" : "lg_logo2.png");
    ui.get<Sprite>("bgSpr").setFrame(second ? "loadpnl_bg.jpg" : "loadpnl_bg2.jpg");
  }
  loginMBn.setVisible(!channel().PLATFORM_IS_THIRD);
  accountBTF.setVisible(!channel().PLATFORM_IS_THIRD);
  // QQ and WeChat players say first which of the two they are.
  if (channel().twoLogins && !room<ThirdClr>().thirdLoginFlag) {
    ui.get<Node>("tencentNod").setVisible(true);
    enterGameMBn.setVisible(false);
  }
  ui.get<Node>("topLogoNod").setVisible(channel().topLogoShown);
}

// True when the player has to install a new version first.
bool LoadGamePanelScreen::showVersionDialog() {
  if (!dataCenter().isNeedDownloadNewVersion) return false;
  confirm("需要安装新版本，是否前往？", [] {
    const auto file = build().platform == "android" ? "/download/draveth.apk" : "/download/draveth.ipa";
    platform().openUrl(build().staticHost + file);
  });
  return true;
}

void LoadGamePanelScreen::showHttpFailed() {
  const auto& why = dataCenter().httpError;
  say("更新失败，请检查网络设置!" + (why.empty() ? "" : "\n" + why));
}

void LoadGamePanelScreen::onLogin() {
  if (!showVersionDialog()) gameUI().openOrGet(kCCB_LoginPanel);
}

void LoadGamePanelScreen::onServer() {
  if (showVersionDialog()) return;
  if (servers_.servers().empty()) {
    requestServers();
    return void(say(kNoServer));
  }
  gameUI().openOrGet<ServerPanel>().setData(servers_, whileAlive([this](const GameServer& server) {
                                              picked_ = true;
                                              selectServer(server);
                                            }));
}

// The account.

void LoadGamePanelScreen::setAccount(const Credentials& who) {
  servers_.clearLogined();
  if (loggedIn_) picked_ = false;  // what was chosen before anybody logged in is meant for this account
  logIn(who, true);
}

void LoadGamePanelScreen::logIn(const Credentials& who, bool byPlayer) {
  accountBTF.setText(withoutAppstoreFlag(who.account));
  if (byPlayer) SmallLoading::show();
  loggingIn_ = true;
  room<LoginClr>().reqHttpLogin(who, whileAlive([this, byPlayer](LoginClr::Answer answer) {
                                  loggingIn_ = false;
                                  if (byPlayer) SmallLoading::remove();
                                  const bool entering = std::exchange(entering_, false);
                                  if (answer == LoginClr::Answer::accepted) {
                                    loggedIn_ = true;
                                    if (byPlayer) gameUI().remove(kCCB_LoginPanel);
                                    return entering ? connect() : requestRecentSerList();
                                  }
                                  const auto account = room<LoginClr>().remembered().account;
                                  if (!account.empty()) accountBTF.setText(withoutAppstoreFlag(account));
                                  if (answer == LoginClr::Answer::silence && (byPlayer || entering))
                                    client().screens.cannotConnect(kCannotConnect);
                                }));
}

void LoadGamePanelScreen::allowEnter(bool on) {
  for (auto* button : {&enterGameMBn, &enterGameWXMBn, &enterGameQQMBn}) button->setEnabled(on);
}

// Called when a channel's login has succeeded.
void LoadGamePanelScreen::loginFinished() {
  allowEnter(true);
  ui.get<Node>("tencentNod").setVisible(false);
  for (auto name : {"enterGameMBn", "serverBtNod", "serverMBn"}) ui.get<Node>(name).setVisible(true);
  loggedIn_ = true;
  requestRecentSerList();
}

// The server.

void LoadGamePanelScreen::requestServers() {
  if (std::exchange(askingServers_, true)) return;
  accountService::serverList(whileAlive([this](const Json& answer) {
    askingServers_ = false;
    servers_ = ServerList(answer);
    suggestServer();
    requestRecentSerList();
  }));
}

void LoadGamePanelScreen::requestRecentSerList() {
  if (!loggedIn_ || servers_.servers().empty()) return;
  const auto account = dataCenter().account;
  accountService::recentServers(account, whileAlive([this, account](const Json& answer) {
                                  if (account != dataCenter().account) return;
                                  servers_.setLogined(answer["server"]);
                                  suggestServer();
                                }));
}

void LoadGamePanelScreen::suggestServer() {
  if (const auto* server = servers_.suggested(); server && !picked_) selectServer(*server);
}

void LoadGamePanelScreen::selectServer(const GameServer& server) {
  server_ = server;
  dataCenter().serverId = server.id;
  dataCenter().serverName = server.name;
  serverBTF.setText(server.name);
  flagSpr.setFrame(server.xinfu ? "ser_xin.png" : "ser_baoman.png");
  flagSpr.setVisible(true);
}

// Entering.

void LoadGamePanelScreen::enter(int way) {
  if (server_ && server_->weihu && !build().DEBUG_IS_LAN)
    return void(say(server_->content.empty() ? "服务器维护中，请耐心等候..." : server_->content));
  if (channel().PLATFORM_IS_THIRD && !room<ThirdClr>().thirdLoginFlag) return room<ThirdClr>().thirdShowLogin(way);
  if (showVersionDialog()) return;
  const auto who = room<LoginClr>().remembered();
  if (who.account.empty()) return void(say("请先登录账号", [this] { onLogin(); }));
  if (!server_) {
    requestServers();
    return void(say(kNoServer));
  }
  SmallLoading2::show();
  if (!dataCenter().signature.empty()) return connect();
  entering_ = true;
  if (!loggingIn_) logIn({withAppstoreFlag(who.account), who.password}, false);
}

void LoadGamePanelScreen::connect() {
  picked_ = true;  // a suggestion that comes later is for nobody
  dataCenter().id = server_->id;
  room<LoginClr>().enter(server_->ip, server_->port);
}

const RegisterScreen<LoadGamePanelScreen> registered;

}  // namespace
