// Requests to the account service over HTTP. `answered` gets the answer, or nothing if none came or it made no sense.
// Wrap it in whileAlive() if it uses a screen.
#pragma once
#include "json.h"

struct Credentials {
  std::string account, password;
  bool operator==(const Credentials&) const = default;
};

namespace accountService {
using Fn = std::function<void(const Json&)>;

void login(const Credentials& who, Fn answered);
void regist(const Credentials& who, Fn answered);
void changePassword(const Credentials& who, const std::string& fresh, Fn answered);
void serverList(Fn answered);
void recentServers(const std::string& account, Fn answered);
void recordLogin(const std::string& account, int server);  // remembers where the player was
}  // namespace accountService

// Accounts of the App Store carry a mark that players never see: sent and kept with it, shown without.
std::string withAppstoreFlag(std::string account);
std::string withoutAppstoreFlag(std::string account);

// Says what is wrong with a name or a password; "" if nothing is.
std::string checkAccount(std::string_view account);
std::string checkPassword(std::string_view password);
std::string randomPassword();  // without letters and digits that can be taken for each other: some copy it by hand
