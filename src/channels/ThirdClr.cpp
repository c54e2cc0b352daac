/*
 * Runs the channel's login, account changes and SDK reports as the row behind row_ describes them.
 * thirdShowLogin asks the SDK for a login; its answer returns through callBack to loginAnswered,
 * which builds the address, may wait, and lets login ask the login service. loginReplied then
 * hands the reply on through httpLogin. The counters logins_ and loggedOff_ decide whether a
 * delayed step or a late reply still counts, so whatever throws a player out has to go through
 * forget.
 */
#include "ThirdClr.h"

#include "clock.h"
#include "data_center.h"
#include "game_ui.h"
#include "local_storage.h"
#include "log.h"
#include "masks.h"
#include "platform.h"
#include "sound_handler.h"
#include "tick_handler.h"
#include "ui_keys.h"

namespace {

constexpr int64_t kSecondPress = 2;      // seconds
// With RoleReport::minus5000 the server "5012" is reported as "12".
constexpr int kServersOfEdition = 5000;  // the channel counts without them

using RoleReport = Channel::RoleReport;
using Exit = Channel::Exit;
using Change = Channel::Change;
using Flow = Channel::Flow;

const RegisterClr<ThirdClr> registered;

}  // namespace

ThirdClr::ThirdClr() {
  // row_ was bound before this body runs, and learnChannel assigns to the object it refers to, so
  // row_ shows the renewed channel without being bound again.
  learnChannel();  // a login may have changed it
  keep(dataCenter().playerLeft.connect([this] {
    order_.endAll();
    paying_ = false;
  }));
}

std::optional<int> ThirdClr::sdk(const std::string& method, const std::vector<ChannelSdk::Value>& arguments) {
  // Without a bridge there is nobody to ask. The empty result compares unequal to any number, so
  // checks such as `== 1` fail as they would on a refusal.
  if (row_.bridge.empty()) return {};
  return callSdk(bridgeOf(row_), method, arguments);
}

// The login.

void ThirdClr::thirdCheckGameUpdate() {
  // This and thirdShowLogin call each other but can't go round: while verifyingUpdate is false the
  // SDK is asked here, and once it is true the login goes ahead. VerifyingUpdatePassCallBack sets
  // it.
  if (row_.special == ChannelRow::pp && !dataCenter().verifyingUpdate) sdk("checkGameUpdate");
  else thirdShowLogin();
}

void ThirdClr::thirdShowLogin(int code) {
  if (row_.special == ChannelRow::pp) {
    if (!dataCenter().verifyingUpdate) return thirdCheckGameUpdate();  // one that failed is tried again
    if (!gameUI().get(kCCB_LoadGamePanel)) return;
  }
  if (row_.special == ChannelRow::tencent) {
    // A code means that the player pressed a button. Code 0 is the automatic login, which runs
    // only while its flag is set.
    if (code) return void(sdk(code == 1 ? "showLogin" : "showLogin2"));
    if (!dataCenter().autoLoginFlag(row_.PLATFORM_IS_THIRD)) return;  // he wants another account
    if (!localStorage().getStringForKey(kStorageAccount).empty()) SmallLoading2::show();
    return void(sdk("autoLogin"));
  }
  if (row_.flow.maskAtStart) SmallLoading2::show();
  sdk(row_.ios() ? "showLoginAction" : "showLogin");
}

void ThirdClr::loginAnswered(const std::string& text) {
  // With the settings open, the answer comes from a player already in the game, so it counts as
  // leaving the account, not as a login.
  if (row_.special == ChannelRow::yinhe && gameUI().get(kCCB_SystemSetPanel)) return logOff();
  const auto url = text == "cancel" ? std::nullopt : loginUrl(row_, text);
  if (!url) {
    print("{}: no login, or one that lacks what the login service needs", row_.prefix);
    return allowEnter();
  }
  // Flows with afterDelay leave the buttons on during the wait; login() holds them when it is
  // over.
  if (row_.flow.enterOff == Flow::atAnswer) holdEnter();
  // The number travels with this attempt through the delay and the request, so that later steps
  // can tell whether it has been overtaken or logged off.
  const int number = ++logins_;
  if (row_.flow.delay == 0) return login(number, *url, text);
  after(row_.flow.delay, [=, this] { login(number, *url, text); });
}

void ThirdClr::login(int number, const std::string& url, const std::string& text) {
  // The player may have logged off during the delay. If login 4 was waiting, forget has set
  // loggedOff_ to 4 and it stops here, while login 5 passes.
  if (number <= loggedOff_) return;
  holdEnter();
  const auto answer = Json::parse(text).value_or(Json());
  if (!row_.keeps.empty()) kept_ = answer[row_.keeps].text();
  const bool sent = http().get(url, whileAlive([this, answer, number](const HttpResult& result) {
                                 // A reply to login 2 that arrives after login 3 has begun is
                                 // dropped, and the mask is left to the newer login. After a
                                 // log-off, forget has already removed it.
                                 if (number != logins_ || number <= loggedOff_) return;
                                 // A request that didn't complete and a body that isn't JSON end
                                 // alike, in loginFailed.
                                 const auto reply =
                                     result.state == HttpResult::completed ? Json::parse(result.body) : std::nullopt;
                                 reply ? loginReplied(answer, *reply) : loginFailed();
                               }),
                               SmallLoading2::kLongest);
  if (!sent) loginFailed();
  // This doesn't wait for the login service: the payment data comes from the SDK's answer alone.
  if (row_.special != ChannelRow::tencent) return;
  payData_ = answer["payData"].text();
  notifyAgain();
}

void ThirdClr::loginReplied(const Json& sdkAnswer, const Json& reply) {
  // A reply with an error is passed on to httpLogin as it is. One without an error must carry both
  // uid and sig, or it counts as a failed login.
  const bool refused = reply["error"].num() != 0;
  if (!refused && (reply["uid"].text().empty() || reply["sig"].text().empty())) return loginFailed();
  if (row_.special == ChannelRow::handsBack && !refused)
    sdk("onLoginInfoReceivd", {sdkAnswer["authcode"].text(), reply["username"].text(), reply["sdkuserid"].text(),
                               reply["access_token"].text(), reply["id"].text()});
  allowEnter();
  httpLogin(reply, dataCenter().reconnection);
}

void ThirdClr::loginFailed() {
  print("{}Login http请求失败", row_.prefix);
  allowEnter();
  client().screens.cannotConnect("登录失败，请稍后再试。");
}

// While the login runs the buttons that enter the game are off, and a mask covers the screen.
void ThirdClr::holdEnter() {
  if (row_.flow.enterOff != Flow::never) enterAllowed(false);
  // A mask may be up already, from thirdShowLogin or from the first call in loginAnswered, so it
  // is taken down before a new one is shown.
  SmallLoading2::remove();
  SmallLoading2::show();
}

// Called whenever a login has ended, so that the player can try again.
void ThirdClr::allowEnter() {
  SmallLoading2::remove();
  enterAllowed(true);
}

// The role, the user centre, the back key.

void ThirdClr::thirdSubmitExtendData(const std::string& roleId, const std::string& roleName, int level,
                                     const std::string& serverId, const std::string& serverName) {
  if (row_.report == RoleReport::none) return;
  std::string zone = serverId;
  if (row_.report == RoleReport::minus5000) zone = std::to_string(std::atoi(serverId.c_str()) - kServersOfEdition);
  if (row_.subChannel.timeAsZone) zone = std::to_string(dataCenter().serverTime);
  sdk("submitExtendData", {roleId, roleName, int64_t(level), zone, serverName});
}

std::string ThirdClr::userCentre() {
  if (row_.userCentre.empty() || !row_.PLATFORM_IS_THIRD) return "";
  const bool there = row_.ios() || sdk("isSupportUserCenter") == 1;
  return there ? std::string(row_.userCentre) : "";
}

void ThirdClr::thirdShowCenter() { sdk(row_.ios() ? "showCenterAction" : "showUserCenter"); }

void ThirdClr::thirdExitGame() {
  if (auto* page = gameUI().get(kCCB_RechargeWebViewPanel)) return page->close();
  if (row_.exit == Exit::sdk) return void(sdk("quitGameSDK"));
  // The first press only shows the hint. After a hint at second 100, a press at 102 still leaves
  // the game, and one at 103 shows the hint again.
  if (row_.exit != Exit::twoPresses) return;
  const int64_t now = wallClock().now();
  if (now - hintedAt_ <= kSecondPress) return platform().exit(0);
  hintedAt_ = now;
  createAutoCloseAlert("再按一次退出程序");
}

// Another account.

void ThirdClr::thirdChangeAccount() { changeAccount(row_.change, true); }

// `told`: the player knows why, from the SDK or because he asked for it.
void ThirdClr::changeAccount(Change change, bool told) {
  // The first three changes share a body: restartApp skips the logout, logOut skips the restart,
  // and logOutAndRestart does both in that order.
  switch (change) {
    case Change::none: return;
    case Change::restartApp:
    case Change::logOut:
    case Change::logOutAndRestart:
      dataCenter().setAutoLoginFlag(false);
      if (change != Change::restartApp) sdk("logout");
      if (change != Change::logOut) sdk("restartGame");
      return;
    // The old login is voided before the SDK asks who plays, so the answer to that question gets a
    // number above loggedOff_ and counts.
    case Change::startScreen: toStartScreen(false); return void(sdk("changeAccountSDK"));
    case Change::disconnect:
      forget();
      client().closeSocket();
      after(3, [this] {
        if (gameUI().get(kCCB_MainPanel)) openStartScreen(false);  // who has logged in since stays so
      });
      return;
    case Change::restartIfPlaying:
      after(1, [this, told] {
        if (!told) forget();
        else if (gameUI().get(kCCB_MainPanel)) restart();
      });
      return;
    case Change::restartSoon: after(3, [this] { restart(); }); return;
    case Change::logOff: return logOff();
  }
}

void ThirdClr::forget() {
  // Voids each login begun so far, whether it is waiting or at the service. Its reply will be
  // ignored and can't lift the mask, hence allowEnter here.
  loggedOff_ = logins_;
  allowEnter();
  thirdLoginFlag = false;
  loggedOff();
}

void ThirdClr::toStartScreen(bool all) {
  forget();
  openStartScreen(all);
}

void ThirdClr::openStartScreen(bool all) {
  client().screens.leaveFight();
  gameUI().clear(all);
  gameUI().removeNow(kCCB_LoadGamePanel);
  client().closeSocket();
  tickHandler().clear();
  gameUI().openOrGet(kCCB_LoadGamePanel, kUIDepth_low);
}

void ThirdClr::logOff() {
  // The light way, for rows that want it while the start screen is open, rebuilds that screen but
  // leaves the socket, the fight and the tick handler alone.
  if (!row_.logOff.lightAtStart || !gameUI().get(kCCB_LoadGamePanel)) return toStartScreen(row_.logOff.all);
  forget();
  gameUI().clear(row_.logOff.allAtStart);
  gameUI().removeNow(kCCB_LoadGamePanel);
  gameUI().openOrGet(kCCB_LoadGamePanel, kUIDepth_low);
}

// What the SDK reports.

void ThirdClr::callBack(std::string_view name, const std::optional<std::string>& argument) {
  const auto text = argument.value_or("");
  const int number = std::atoi(text.c_str());
  // These names and thirdSetChannelCallBack carry no channel prefix, so they are handled before
  // the prefix is checked.
  if (name == "thirdGameOnResumeCallBack" || name == "thirdGameOnPauseCallBack") {
    if (row_.keepsMusic) return;
    return name == "thirdGameOnPauseCallBack" ? soundHandler().pauseMusic() : soundHandler().resumeMusic();
  }
  if (name == "thirdSetChannelCallBack") {
    print("-------------------设置渠道号为:{}", text);
    channel().CHANNEL = row_.appStore ? 200 : number;
    return;
  }
  // Each name starts with an empty prefix, so a channel without one has to be turned away
  // separately. With "q360", "q360LogOffCallBack" becomes "LogOffCallBack".
  if (row_.prefix.empty() || !name.starts_with(row_.prefix)) return print("not this channel's: {}", name);
  name.remove_prefix(row_.prefix.size());
  if (name == "LoginStrCallBack") return loginAnswered(text);
  if (name == "LogOffCallBack") return logOff();
  if (name == "ChangeAccount") return changeAccount(row_.change, argument.has_value());
  if (name == "ExchangeGoodsCallback") return notify(text, money_, billno_);
  if (name == "RechargeCallBack") return print("payment: {}", number);
  if (name == "QuitGameCallBack" && number != 0) return platform().exit(0);
  if (name != "VerifyingUpdatePassCallBack") return;
  // Has to be set before the call, or thirdShowLogin would send the player back to the update
  // check.
  dataCenter().verifyingUpdate = true;
  thirdShowLogin();
}
