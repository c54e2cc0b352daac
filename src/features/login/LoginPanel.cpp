// The account dialog: log in, make an account, change the password.
#include "LoadGamePanel.h"
#include "LoginClr.h"
#include "bounds.h"
#include "channel.h"
#include "data_center.h"
#include "enter_key.h"
#include "game_ui.h"
#include "keys.h"
#include "masks.h"
#include "net_constants.h"
#include "platform.h"

namespace {

std::string checkRegistration(const std::string& account, const std::string& password, const std::string& again) {
  if (account.empty()) return "账号不能为空！";
  if (password.empty()) return "密码不能为空！";
  if (again.empty()) return "确认密码不能为空!";
  if (password != again) return "两次输入密码不一致!";
  if (password.size() < 6 || password.size() > 20) return "密码长度不符，请输入以字母或数字开头的6到20个非中文字符!";
  const auto wrong = checkAccount(account);
  return wrong.empty() ? checkPassword(password) : wrong;
}

std::string checkChange(const std::string& account, const std::string& old, const std::string& fresh,
                        const std::string& again) {
  if (account.empty() || old.empty() || fresh.empty() || again.empty()) return "账号和密码不能为空!";
  for (auto& password : {old, fresh})
    if (const auto wrong = checkPassword(password); !wrong.empty()) return wrong;
  if (old == fresh) return "新密码不能和旧密码一致，请重新输入!";
  return fresh != again ? "两次输入密码不一致，请重新输入!" : "";
}

// Keyboards put blanks into names, wherever they like.
std::string trim(std::string text) {
  for (std::string_view blank : {" ", "\u2006"})
    for (size_t at; (at = text.find(blank)) != text.npos;) text.erase(at, blank.size());
  return text;
}

std::string registRefusal(int error) {
  static constexpr const char* texts[] = {"参数错误", "账号已存在，请重新输入!"};
  return entryOr(texts, error - 1, "其他错误");
}

std::string changeResult(int error) {
  static constexpr const char* texts[] = {"修改密码成功!",  "输入错误!请重新输出！", "旧密码错误,请重新输入!",
                                          "用户名不存在!`", "用户已经被锁定",        "输入错误!请重新输出！",
                                          "新旧密码相同",   "无法修改密码",          "未知错误"};
  return entryOr(texts, error, "未知错误");
}

// The start screen logs in, and stays below until that has worked.
void logIn(const Credentials& who) {
  if (auto* start = gameUI().get<LoadGamePanel>()) start->setAccount(who);
}

class LoginPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_LoginPanel;
  explicit LoginPanel(Layout& layout);

 private:
  bool fits(const std::string& wrong);  // says what is wrong
  void show(Node& group);
  void onLogin();
  void onRegistAndLogin();
  void onGuest();
  void onChangePwd();

  Node& loginNod = outlet("loginNod");
  Node& registNod = outlet("registNod");
  Node& changeNod = outlet("changeNod");
  EditBox& account = outlet("account");
  EditBox& psw = outlet("psw");
  EditBox& regAccount = outlet("regAccount");
  EditBox& regPsw = outlet("regPsw");
  EditBox& pswAgain = outlet("pswAgain");
  EditBox& cpAccount = outlet("cpAccount");
  EditBox& cpOlgPsw = outlet("cpOlgPsw");
  EditBox& cpNewPsw = outlet("cpNewPsw");
  EditBox& cpPswAgain = outlet("cpPswAgain");
};

LoginPanel::LoginPanel(Layout& layout) : BasePanel(layout) {
  const Credentials last = room<LoginClr>().remembered();
  account.setText(withoutAppstoreFlag(last.account));
  psw.setText(last.password);
  const bool oneKey = last.account.empty() || build().DEBUG_IS_LAN;
  if (oneKey) ui.get<Label>("changeBTF").setText("一键登录");
  ui.get<Node>("guestTTF").setVisible(oneKey);

  button("loginMBn", [this] { onLogin(); });
  button("toRegistMBn", [this] { show(registNod); });
  button("registMBn", [this] { onRegistAndLogin(); });
  button("changeMBn", [this, oneKey] { oneKey ? onGuest() : show(changeNod); });
  button("changePwdMBn", [this] { onChangePwd(); });
  button("closeMBn", [this] { close(); });
  goOnAtEnter({&account, &psw}, [this] { onLogin(); });
  goOnAtEnter({&regAccount, &regPsw, &pswAgain}, [this] { onRegistAndLogin(); });
  goOnAtEnter({&cpAccount, &cpOlgPsw, &cpNewPsw, &cpPswAgain}, [this] { onChangePwd(); });
  show(loginNod);
}

void LoginPanel::show(Node& group) {
  for (Node* each : {&loginNod, &registNod, &changeNod}) each->setVisible(each == &group);
}

bool LoginPanel::fits(const std::string& wrong) {
  if (!wrong.empty()) say(wrong);
  return wrong.empty();
}

void LoginPanel::onLogin() {
  const Credentials who{trim(account.text()), trim(psw.text())};
  if (!build().DEBUG_IS_LAN && !fits(checkAccount(who.account))) return;
  if (!fits(checkPassword(who.password))) return;
  if (!fits(who.account.empty() ? "请先输入账号和密码!" : "")) return;
  logIn({withAppstoreFlag(who.account), who.password});
}

void LoginPanel::onRegistAndLogin() {
  const Credentials who{withAppstoreFlag(trim(regAccount.text())), regPsw.text()};
  if (!fits(checkRegistration(trim(regAccount.text()), regPsw.text(), pswAgain.text()))) return;
  SmallLoading::show();
  auto answered = whileAlive([this, who](const Json& answer) {
    SmallLoading::remove();
    if (answer["error"].isNull()) return client().screens.cannotConnect(kCannotConnect);
    if (const int error = answer["error"].whole()) return void(say(registRefusal(error)));
    room<LoginClr>().remember(who);
    platform().report("onRegister", {{"account", who.account}});
    logIn(who);
    close();
  });
  accountService::regist(who, room<LoginClr>().orElseLogin(who, std::move(answered)));
}

void LoginPanel::onGuest() {
  close();  // the answer finds its way without it
  room<LoginClr>().reqGuestRegistOfficial(logIn);
}

void LoginPanel::onChangePwd() {
  const std::string name = cpAccount.text(), old = cpOlgPsw.text(), fresh = cpNewPsw.text();
  if (!fits(checkChange(name, old, fresh, cpPswAgain.text()))) return;
  SmallLoading::show();
  const Credentials changed{withAppstoreFlag(name), fresh};
  auto answered = whileAlive([this, changed](const Json& answer) {
    SmallLoading::remove();
    if (answer["error"].isNull()) return client().screens.cannotConnect(kCannotConnect);
    const int error = answer["error"].whole();
    say(changeResult(error));
    if (error != 0) return;
    if (auto& login = room<LoginClr>(); login.remembered().account == changed.account) {
      login.remember(changed);      // the old one would keep him out
      dataCenter().signature = "";  // as would what it was signed with
    }
    account.setText("");
    psw.setText("");
    show(loginNod);
  });
  accountService::changePassword({changed.account, old}, fresh,
                                 room<LoginClr>().orElseLogin(changed, std::move(answered)));
}

const RegisterScreen<LoginPanel> registered;

}  // namespace
