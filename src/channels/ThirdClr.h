// The channel's own login, payment and account: one machine for all channels, driven by the row of this build's.
#pragma once
#include "clr.h"
#include "http.h"
#include "json.h"
#include "order.h"
#include "row_words.h"
#include "sdk.h"

class ThirdClr : public Clr {
 public:
  ThirdClr();

  // The start screen.
  void thirdCheckGameUpdate();
  void thirdShowLogin(int code = 0);    // 1: with WeChat, 2: with QQ
  bool thirdLoginFlag = false;          // the channel's login service has let the player in
  Signal<bool> enterAllowed;            // its enter buttons
  Signal<> loggedOff;                   // who was on the way into the game goes no further
  Signal<const Json&, bool> httpLogin;  // the login service's answer; true: enter the game at once

  void thirdCharge(const Order& order);
  void thirdSubmitExtendData(const std::string& roleId, const std::string& roleName, int level,
                             const std::string& serverId, const std::string& serverName);
  void thirdExitGame();  // the back key
  void thirdChangeAccount();
  void thirdShowCenter();
  std::string userCentre();  // the name of its button; "" without one

  // What the SDK reports: a name such as "q360LoginStrCallBack", and its argument if there is one.
  void callBack(std::string_view name, const std::optional<std::string>& argument = {});
  std::function<void()> restart = [] {};  // of the game

 private:
  std::optional<int> sdk(const std::string& method, const std::vector<ChannelSdk::Value>& arguments = {});

  void loginAnswered(const std::string& text);
  void login(int number, const std::string& url, const std::string& text);
  void loginReplied(const Json& sdkAnswer, const Json& reply);
  void loginFailed();
  void holdEnter();
  void allowEnter();

  using Replied = std::function<void(const Json&)>;
  void post(const std::string& path, const Http::Fields& fields, std::string_view needs, Replied fn);
  void chargeAgain(const Order& order, PayValues values, const Json& first);
  void pay(const PayValues& values);
  void stopPaying(const char* why);
  void notify(const std::string& payData, const std::string& money, const std::string& billno);
  void notifyAgain();

  void changeAccount(Channel::Change change, bool told);
  void forget();  // who has logged in
  void toStartScreen(bool all);
  void openStartScreen(bool all);
  void logOff();

  const Channel& row_ = channel();
  int logins_ = 0, loggedOff_ = 0;        // the latest one counts, if the player hasn't logged off since
  std::string kept_;                      // of the login, for orders
  std::string payData_, money_, billno_;  // QQ and WeChat: of the login, and of the payment under way
  int64_t hintedAt_ = 0;                  // that a second press leaves the game
  bool paying_ = false;                   // until the SDK has the order
  Owner order_;                           // ends with its player
};
