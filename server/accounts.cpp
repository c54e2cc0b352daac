/*
 * Keeps the players' accounts in memory behind one mutex and answers with numbers, where 0 means
 * success. A login by password or by name alone ends in sign, which hands out a random signature
 * and keeps only its digest; admits later checks a signature against those digests. Passwords are
 * hashed slowly, so that is done while the mutex is free. Changes set a flag, and a new account or
 * password is also saved at once, after unlocking. Load and store carry the accounts from and to a
 * State.
 */
#include "accounts.h"
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace practice {
namespace {

constexpr int kSignatures = 8;  // so many devices may hold one
constexpr int kServers = 10;

std::string hex(std::string_view bytes) {
  std::string text;
  // The bytes are taken as unsigned, so that 0xff becomes "ff" and not a negative number.
  for (unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

// With these costs scrypt needs 128 * 8 * 16384 bytes, 16 MB, for each call. Changing any of them,
// or the length of the key, would make every stored hash stop matching.
std::string slowHash(const std::string& password, const std::string& salt) {
  std::string key(32, '\0');
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
                     1 << 14, 8, 1, 0, reinterpret_cast<unsigned char*>(key.data()), key.size()) != 1) {
    throw std::runtime_error("a password could not be hashed");  // every password would be the same
  }
  return hex(key);
}

bool wellFormed(const std::string& name, const std::string& password) {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789@_.-";
  return name.find_first_not_of(letters) == name.npos && !name.empty() && name.size() <= 64 && !password.empty() &&
         password.size() <= 64;
}

// Adds at the end, then turns the last to the front: 3, 1 with 7 added becomes 7, 3, 1. Beyond the
// limit the oldest drops off.
void putFirst(auto& list, auto value, int most) {
  list.Add(std::move(value));
  std::rotate(list.begin(), list.end() - 1, list.end());
  if (list.size() > most) list.RemoveLast();
}

void setPassword(Account& account, const std::string& password) {
  account.set_salt(randomHex(16));
  account.set_hash(slowHash(password, account.salt()));
}

}  // namespace

// Gives two digits for each byte, so 32 bytes make 64 characters. It throws when there is no
// randomness, because salts and signatures must not be guessable.
std::string randomHex(size_t bytes) {
  std::string random(bytes, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(random.data()), int(bytes)) != 1)
    throw std::runtime_error("no random numbers");
  return hex(random);
}

// Takes equally long wherever the first difference is, so the time doesn't tell how much of a
// guess was right.
bool same(const std::string& a, const std::string& b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string hexDigest(const char* kind, std::string_view bytes) {
  std::string digest(EVP_MAX_MD_SIZE, '\0');
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), &size,
             EVP_get_digestbyname(kind), nullptr);
  return hex(std::string_view(digest).substr(0, size));
}

// Returns 1 for a malformed name or password and 2 for a name already taken. The name is looked up
// and added under one lock, so two players can't both get it.
int Accounts::enroll(const std::string& name, const std::string& password) {
  if (!wellFormed(name, password)) return 1;
  Account account;
  setPassword(account, password);
  std::unique_lock lock(mutex_);
  if (accounts_.count(name)) return 2;
  account.set_uid(std::to_string(++lastUid_));
  accounts_[name] = account;
  changed = true;
  // Store takes the same mutex, which can't be locked twice by one thread, so saving has to wait
  // until it is free.
  lock.unlock();
  save();
  return 0;
}

// The lock must be held on entry and is held again on return, but not in between, so callers can't
// rely on what they read before. Returns 3 for an unknown name and 2 for a wrong password.
int Accounts::check(const std::string& name, const std::string& password, std::unique_lock<std::mutex>& lock) const {
  auto found = accounts_.find(name);
  if (found == accounts_.end()) return 3;
  const std::string salt = found->second.salt();
  lock.unlock();
  const std::string hash = slowHash(password, salt);
  lock.lock();
  // The hash is read after locking again. If the password was changed meanwhile, the old salt's
  // result no longer matches and the login fails.
  return same(found->second.hash(), hash) ? 0 : 2;
}

Accounts::Entry Accounts::enter(const std::string& name, const std::string& password) {
  if (!wellFormed(name, password)) return {5};
  std::unique_lock lock(mutex_);
  if (int error = check(name, password, lock)) return {error};
  return sign(name);
}

// Without a password nobody else gets in.
Accounts::Entry Accounts::welcome(const std::string& name) {
  // The password here only satisfies the check of the form; it is never stored.
  if (!wellFormed(name, "none")) return {5};
  std::lock_guard lock(mutex_);
  if (!accounts_.count(name)) accounts_[name].set_uid(std::to_string(++lastUid_));
  return sign(name);
}

// Needs the mutex held. The signature itself leaves only in the result, and a ninth login pushes
// out the oldest of the eight digests.
Accounts::Entry Accounts::sign(const std::string& name) {
  const std::string signature = randomHex(32);
  auto& account = accounts_[name];
  putFirst(*account.mutable_signatures(), hexDigest("SHA256", signature), kSignatures);
  changed = true;
  return {0, signature, account.uid()};
}

int Accounts::changePassword(const std::string& name, const std::string& old, const std::string& fresh) {
  if (!wellFormed(name, old) || !wellFormed(name, fresh)) return 1;
  Account renewed;
  // Hashed before locking, so that other players needn't wait for it.
  setPassword(renewed, fresh);
  std::unique_lock lock(mutex_);
  if (int error = check(name, old, lock)) return error;
  if (old == fresh) return 6;
  auto& account = accounts_[name];
  account.set_salt(renewed.salt());
  account.set_hash(renewed.hash());
  // Every device has to log in again with the new password.
  account.clear_signatures();
  changed = true;
  lock.unlock();
  save();
  return 0;
}

bool Accounts::admits(const std::string& name, const std::string& signature) const {
  std::string digest = hexDigest("SHA256", signature);
  std::lock_guard lock(mutex_);
  auto found = accounts_.find(name);
  if (found == accounts_.end()) return false;
  auto& given = found->second.signatures();
  return std::any_of(given.begin(), given.end(), [&](auto& one) { return same(one, digest); });
}

int Accounts::visited(const std::string& name, const std::string& uid, int server) {
  std::lock_guard lock(mutex_);
  auto found = accounts_.find(name);
  if (found == accounts_.end()) return 1;
  const bool channels = found->second.hash().empty();  // its players log in, and are told, by the name alone
  if (uid != (channels ? name : found->second.uid())) return 1;
  auto& servers = *found->second.mutable_servers();
  // Taken out before it is put first, so no server is listed twice: 3, 1, 2 becomes 2, 3, 1 after
  // a visit to 2.
  servers.erase(std::remove(servers.begin(), servers.end(), server), servers.end());
  putFirst(servers, server, kServers);
  changed = true;
  return 0;
}

std::vector<int> Accounts::servers(const std::string& name) const {
  std::lock_guard lock(mutex_);
  auto found = accounts_.find(name);
  if (found == accounts_.end()) return {};
  return {found->second.servers().begin(), found->second.servers().end()};
}

void Accounts::load(const State& from) {
  lastUid_ = std::max(lastUid_, from.lastuid());
  for (auto& [name, account] : from.accounts()) {
    accounts_[name] = account;
    // With a saved count of 5 and an account numbered 9, the next new one gets 10, so no number is
    // given twice.
    lastUid_ = std::max<int64_t>(lastUid_, std::atoll(account.uid().c_str()));  // the count itself may have been lost
  }
}

void Accounts::store(State& into) const {
  std::lock_guard lock(mutex_);
  for (auto& [name, account] : accounts_) (*into.mutable_accounts())[name] = account;
  into.set_lastuid(lastUid_);
}

}  // namespace practice
