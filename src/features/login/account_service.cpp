#include "account_service.h"

#include "channel.h"
#include "data_center.h"
#include "http.h"
#include "log.h"
#include "masks.h"
#include "net_constants.h"
#include "text_checks.h"

namespace {

Http::Fn reader(const std::string& what, accountService::Fn answered) {
  return [what, answered = std::move(answered)](const HttpResult& result) {
    auto json = result.state == HttpResult::completed ? Json::parse(result.body) : std::nullopt;
    if (!json || !json->isObject()) {
      print("http请求失败 {}: {}", what, result.error.empty() ? "no answer that makes sense" : result.error);
      json.reset();
    }
    if (answered) answered(json.value_or(Json()));
  };
}

void post(const std::string& url, Http::Fields fields, accountService::Fn answered) {
  auto fn = reader(url, std::move(answered));
  if (!http().post(url, fields, fn, SmallLoading2::kLongest)) fn({});
}

std::string encodeflag() { return channel().appStore ? "0" : "1"; }

Http::Fields formOf(const Credentials& who) {
  return {{"account", encrypt(who.account)},
          {"password", encrypt(who.password)},
          {"encodeflag", encodeflag()},
          {"channel", std::to_string(channel().CHANNEL)},
          {"qudao", std::to_string(build().GAME_QUDAO)}};
}

}  // namespace

namespace accountService {

void login(const Credentials& who, Fn answered) { post(netConstants.loginUrl(), formOf(who), std::move(answered)); }
void regist(const Credentials& who, Fn answered) { post(netConstants.registUrl(), formOf(who), std::move(answered)); }

void changePassword(const Credentials& who, const std::string& fresh, Fn answered) {
  post(netConstants.xiugaimimaUrl(),
       {{"account", encrypt(who.account)},
        {"old_password", encrypt(who.password)},
        {"new_password", encrypt(fresh)},
        {"encodeflag", encodeflag()},
        {"channel", std::to_string(channel().CHANNEL)}},
       std::move(answered));
}

void serverList(Fn answered) {
  const auto url = netConstants.serverStatusUrl();
  auto fn = reader(url, std::move(answered));
  if (!http().get(url, fn, SmallLoading2::kLongest)) fn({});
}

void recentServers(const std::string& account, Fn answered) {
  post(netConstants.serverRecentloginUrl(),
       {{"account", account}, {"game_id", channel().GAME_ID}, {"channel", std::to_string(channel().CHANNEL)}},
       std::move(answered));
}

void recordLogin(const std::string& account, int server) {
  post(netConstants.getRecordLoginUrl(),
       {{"account", account},
        {"uid", dataCenter().uid},
        {"server_id", std::to_string(server)},
        {"channel", std::to_string(channel().CHANNEL)},
        {"game_id", channel().GAME_ID}},
       {});
}

}  // namespace accountService

std::string withoutAppstoreFlag(std::string account) {
  if (!channel().appStore) return account;
  const auto flag = channel().APPSTORE_FLAG;
  for (size_t at; (at = account.find(flag)) != account.npos;) account.erase(at, flag.size());
  return account;
}

std::string withAppstoreFlag(std::string account) {
  if (!channel().appStore || account.empty()) return account;
  return withoutAppstoreFlag(std::move(account)) + std::string(channel().APPSTORE_FLAG);
}

namespace {

bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isPlain(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return isLetter(c) || (c >= '0' && c <= '9'); });
}

}  // namespace

std::string checkAccount(std::string_view account) {
  if (account.empty() || !isLetter(account[0]) || !isPlain(account)) return "账号只能由字母开头的字母或数字组成";
  return account.size() < 6 || account.size() > 23 ? "账号由6-23个字母或数字组成" : "";
}
std::string checkPassword(std::string_view password) {
  if (!isPlain(password)) return "密码只能由字母或数字组成";
  return password.size() < 6 || password.size() > 20 ? "密码需要由6-20个字母或数字组成" : "";
}

std::string randomPassword() {
  constexpr std::string_view letters = "abcdefghjkmnpqrstuvwxyz23456789";
  std::random_device random;
  std::uniform_int_distribution<size_t> any(0, letters.size() - 1);
  std::string password(10, ' ');
  for (char& c : password) c = letters[any(random)];
  return password;
}
