// Older ways to a server: asked for its version before the login, chosen from a list that the game server sent, entered
// with an account of the device's own. And the way to other servers' fights.
#pragma once
#include "login/account_service.h"
#include "clr.h"

namespace legacy {

class TownHandler;

class OldLogin : public Clr {
 public:
  void reqVersion();  // of the connected server; then it logs in
  void chooseNameRequest(const std::string& name);
  static void onServerList(const Json& list);
  void regist(const Credentials& who);        // and logs in with it
  static void logIn(const Credentials& who);  // remembered before the answer
  void onGuestRegister();                     // the device's own account
};

class KuafuHandler : Owner {
 public:
  KuafuHandler(TownHandler& town, std::string host, int port) : town_(town), host_(std::move(host)), port_(port) {}
  void changeSocket();  // to the other server, as soon as this one has let go
  void relogin();       // to the last one

 private:
  void connect(const std::string& host, int port);
  TownHandler& town_;
  const std::string host_;
  const int port_;
  Connection cut_;
};

}  // namespace legacy
