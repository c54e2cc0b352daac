// The accounts that the account service knows. The numbers that it answers are those for which the client has texts.
#pragma once
#include "pch.h"
#include "state.pb.h"
#include <atomic>
#include <mutex>

namespace practice {

class Accounts {
 public:
  struct Entry {
    int error = 0;
    std::string signature, uid;
  };
  int enroll(const std::string& name, const std::string& password);   // 0, or 1: bad input, 2: the name is taken
  Entry enter(const std::string& name, const std::string& password);  // 2 wrong password, 3 no such account
  Entry welcome(const std::string& name);                             // logged in by a channel; made if new
  // 1, 2 and 3 as above, 6 when both are the same.
  int changePassword(const std::string& name, const std::string& old, const std::string& fresh);
  bool admits(const std::string& name, const std::string& signature) const;
  int visited(const std::string& name, const std::string& uid, int server);
  std::vector<int> servers(const std::string& name) const;  // the last visited first

  void load(const State& from);
  void store(State& into) const;
  std::atomic<bool> changed = false;   // since it was saved last
  std::function<void()> save = [] {};  // at once, for a new name or password

 private:
  Entry sign(const std::string& name);  // under the lock
  // 0, 2, 3. The lock is open while the password is hashed; the answer holds for the account as it is then.
  int check(const std::string& name, const std::string& password, std::unique_lock<std::mutex>& lock) const;
  mutable std::mutex mutex_;
  std::map<std::string, Account> accounts_;
  int64_t lastUid_ = 100000;
};

std::string randomHex(size_t bytes);
bool same(const std::string& a, const std::string& b);            // takes equally long wherever they differ
std::string hexDigest(const char* kind, std::string_view bytes);  // "MD5", "SHA256"; lower-case

}  // namespace practice
