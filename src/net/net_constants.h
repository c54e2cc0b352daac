// The addresses of the HTTP services; their hosts are settings of the build.
#pragma once
#include "build.h"

struct NetConstants {
  // The account service.
  std::string loginUrl() const { return build().accountHost + "/game/Login.php"; }
  std::string registUrl() const { return build().accountHost + "/game/Register.php"; }
  std::string xiugaimimaUrl() const { return build().accountHost + "/game/ChangePswd.php"; }  // change of password
  std::string serverRecentloginUrl() const { return build().accountHost + "/game/RecentServer.php"; }
  std::string getRecordLoginUrl() const { return build().accountHost + "/game/RecordLogin.php"; }
  std::string guestRegistOfficialUrl() const { return build().accountHost + "/game/VisitorRegister.php"; }
  std::string helloUrl() const { return build().accountHost + "/connect/hello"; }  // is anybody there?

  std::string getALIPAYChongzhiUrl() const { return build().paymentHost + "/chongzhi/tb/index.php"; }
  std::string chargeRequestUrl() const { return build().paymentHost + "/chongzhi/common/chargeRequest.php"; }
  std::string serverStatusUrl() const;  // the server list of this distribution variant
  // The platform's data folder, and its files; none of them while the App Store looks at the game.
  std::string versionUrl() const;
  std::string versionProxyUrl() const { return versionUrl(); }
  std::string getLocalNoticeUrl() const { return dataUrl("notice"); }
  std::string getSwitchUrl() const { return dataUrl("switch"); }
  std::string getUpdateNoticeUrl() const { return dataUrl("update"); }
  std::string getHuodongUrl() const { return dataUrl("huodong"); }  // events
  std::string serviceUrl() const;  // customer service

 private:
  std::string dataUrl(std::string_view file) const;
};
inline constexpr NetConstants netConstants;

inline constexpr auto kCannotConnect = "对不起，无法连接服务器，请稍后重试";  // for the player who waits in vain
