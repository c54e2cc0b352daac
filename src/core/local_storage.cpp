/*
 * Keeps the settings in a map that mirrors one JSON file, and the password apart in a sealed file.
 * A change goes to memory, marks its part as changed and starts a timer; flush writes the marked
 * parts. The first service and channel to store an account becomes the home. At any other,
 * elsewhere_ gives the account and the password names of their own, so load must settle it before
 * it reads the password.
 */
#include "local_storage.h"

#include "director.h"
#include "build.h"
#include "files.h"
#include "platform.h"
#include "protected_text.h"

namespace {
constexpr auto kFile = "settings.json", kHome = "accountHome";
constexpr double kFlushDelay = 1;

// The service and channel that an account belongs to. The port is left out: the practice server has another each time.
std::string accountPlace() {
  std::string host = build().accountHost;
  host.erase(0, host.find("://") == host.npos ? 0 : host.find("://") + 3);
  // An IPv6 address has colons itself, so the search for the port starts behind its bracket:
  // "[::1]:8080" leaves "[::1]". Without a bracket, npos + 1 wraps to 0 and the search starts at
  // the front.
  host.erase(std::min({host.find(':', host.find(']') + 1), host.find('/'), host.size()}));
  return host + " " + build().CONS_CHANNEL_NAME;
}
}  // namespace

LocalStorage::LocalStorage() {
  load();
  keep(platform().enterBackground.connect([this] { flush(); }));
}

void LocalStorage::load() {
  const auto stored = Json::parse(files().readWritable(kFile).value_or(""));
  if (!stored || !stored->isObject()) {
    const std::string aside = std::string(kFile) + ".broken";
    if (files().rename(kFile, aside))  // else there is none yet
      warn("the settings in {} can't be read: set aside as {}, starting with the defaults", kFile, aside);
  } else {
    for (auto& [key, value] : stored->fields()) values_[key] = value;
  }
  const auto home = values_.find(kHome);
  if (home != values_.end() && home->second.text() != accountPlace()) elsewhere_ = " " + accountPlace();
  password_ = readProtected(passwordFile());
  if (auto plain = values_.extract(kStoragePassword)) {  // from before it was protected
    // A password from the sealed file wins over the plain one. That has left the map through
    // extract, so the rewritten settings no longer hold it.
    if (password_.empty()) password_ = plain.mapped().text();
    changed_ = passwordChanged_ = true;
    flush();
  }
}

// Just the account's key depends on the place; the other settings are shared by all services and
// channels.
std::string LocalStorage::own(const std::string& key) const { return key == kStorageAccount ? key + elsewhere_ : key; }

std::string LocalStorage::getStringForKey(const std::string& key, const std::string& otherwise) const {
  if (key == kStoragePassword) return password_;
  auto at = values_.find(own(key));
  return at == values_.end() ? otherwise : at->second.text();
}

bool LocalStorage::getBoolForKey(const std::string& key, bool otherwise) const {
  auto at = values_.find(key);
  return at == values_.end() ? otherwise : at->second.flag();
}

int LocalStorage::getIntForKey(const std::string& key, int otherwise) const {
  auto at = values_.find(key);
  return at == values_.end() ? otherwise : at->second.whole();
}

double LocalStorage::getFloatForKey(const std::string& key, double otherwise) const {
  auto at = values_.find(key);
  return at == values_.end() ? otherwise : at->second.num();
}

void LocalStorage::store(const std::string& key, Json value) {
  if (key == kStoragePassword) {
    password_ = value.text();
    passwordChanged_ = true;
  } else {
    values_[own(key)] = std::move(value);
    if (key == kStorageAccount && elsewhere_.empty()) values_[kHome] = accountPlace();
    changed_ = true;
  }
  // A running timer isn't started again, so a stream of changes can't put off the writing. Without
  // a Director the change waits for another flush.
  if (Director::exists() && !soon_.running()) soon_ = after(kFlushDelay, [this] { flush(); });
}

// Writes what has changed. If that fails, the next call tries again.
void LocalStorage::flush() {
  soon_.stop();
  if (passwordChanged_) passwordChanged_ = !writeProtected(passwordFile(), password_);
  if (changed_) changed_ = !files().write(kFile, Json::object({values_.begin(), values_.end()}).dump(), 0600);
  if (changed_ || passwordChanged_) warnOnce("the settings can't be written to {}", files().writable().string());
}
