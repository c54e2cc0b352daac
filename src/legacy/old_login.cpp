/*
 * Logs in over older routes and moves the client's connection to another server. The login steps
 * hand on to LoginClr, which remembers the credentials and sends the requests; registration ends
 * in the same logIn() as a returning guest. KuafuHandler waits for the old connection to be cut
 * before it opens the next.
 */
#include "old_login.h"

#include "account.pb.h"
#include "battle_handler.h"
#include "loading_panel.h"
#include "login/LoginClr.h"
#include "login/ServerPanel.h"
#include "net_constants.h"
#include "platform.h"
#include "town.h"

namespace legacy {
namespace {

std::string registRefusal(int error) { return error == 1 ? "参数错误" : error == 2 ? "用户名已存在" : "其他错误"; }

const RegisterClr<OldLogin> registered;

}  // namespace

void OldLogin::reqVersion() {
  // The answer isn't looked at: the login follows whatever it says.
  ask(VersionRequestMessage(), [] { room<LoginClr>().reqLogin(); });
}

void OldLogin::chooseNameRequest(const std::string& name) {
  ChooseNameRequestMessage chosen;
  chosen.set_name(name);
  ask(chosen, [](const ChooseNameResultMessage& answer) {
    if (answer.state() == 0) client().send(LoadPlayerRequestMessage());  // which opens the main screen
  });
}

void OldLogin::onServerList(const Json& list) {
  gameUI().remove(kCCB_LoginPanel);
  gameUI().openOrGet<ServerPanel>().setData(ServerList(list), [](const GameServer& server) {
    dataCenter().serverId = server.id;
    room<LoginClr>().enter(server.ip, server.port);
  });
}

void OldLogin::regist(const Credentials& who) {
  accountService::regist(who, whileAlive([who](const Json& answer) {
                           if (answer["error"].isNull()) return addNotice(kCannotConnect);
                           // An error of 0 means success and leads straight to the login with the
                           // same credentials.
                           const int error = answer["error"].whole();
                           error ? addNotice(registRefusal(error)) : logIn(who);
                         }));
}

void OldLogin::logIn(const Credentials& who) {
  dataCenter().account = who.account;
  room<LoginClr>().remember(who);
  room<LoginClr>().reqHttpLogin(who, [](auto) {});
}

void OldLogin::onGuestRegister() {
  const auto account = withAppstoreFlag("@" + platform().deviceId());
  // The random password is known only from what logIn() had remembered, so a device with its
  // account still stored must log in with that and not register anew.
  const Credentials last = room<LoginClr>().remembered();
  last.account == account ? logIn(last) : regist({account, randomPassword()});
}

void KuafuHandler::changeSocket() {
  client().send(QuitGameRequestMessage());
  dataCenter().restartGameFlag = true;  // nobody needs to ask about this loss
  // Put off to a later call, because connect() stops cut_, the very connection whose handler is
  // running here.
  cut_ = client().cut.connect([this] { after(0, [this] { connect(host_, port_); }); });
}

void KuafuHandler::relogin() {
  const auto [host, port] = client().initIP();
  connect(host, port);
  LoadingPanel::show("正在重新连接...");
}

void KuafuHandler::connect(const std::string& host, int port) {
  // Stopped first, so that a later loss of the new connection doesn't start this change again.
  cut_.stop();
  dataCenter().restartGameFlag = false;
  town_.clear();
  battleHandler().clear();
  client().connect(host, port);
}

}  // namespace legacy
