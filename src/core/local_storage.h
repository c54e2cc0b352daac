// What the game remembers on this device: texts, flags and numbers under text keys. Values are in memory at once and
// reach the disk soon after, when the app goes to the background, and at the end.
#pragma once
#include "json.h"
#include "scheduler.h"
#include "service.h"

// Each service and channel has its own.
inline constexpr auto kStorageAccount = "kAccount";
inline constexpr auto kStoragePassword = "kPassword";  // sealed in a file of its own
inline constexpr auto kBgMusicValue = "bgMusicValue";
inline constexpr auto kEffectValue = "effectValue";
inline constexpr auto kOpenSound = "open_sound";            // "open" or "close"
inline constexpr auto kBackgroundTime = "backgroundTime_";  // when the app last left the screen, or came back

class LocalStorage : public Service<LocalStorage>, Owner {
 public:
  LocalStorage();
  ~LocalStorage() override { flush(); }

  std::string getStringForKey(const std::string& key, const std::string& otherwise = "") const;
  bool getBoolForKey(const std::string& key, bool otherwise = false) const;
  int getIntForKey(const std::string& key, int otherwise = 0) const;
  double getFloatForKey(const std::string& key, double otherwise = 0) const;
  void setStringForKey(const std::string& key, const std::string& value) { store(key, value); }
  void setBoolForKey(const std::string& key, bool value) { store(key, value); }
  void setIntForKey(const std::string& key, int value) { store(key, value); }
  void setFloatForKey(const std::string& key, double value) { store(key, value); }
  void flush();

 private:
  void load();
  std::string own(const std::string& key) const;
  std::string passwordFile() const { return "password" + elsewhere_; }
  void store(const std::string& key, Json value);
  std::map<std::string, Json> values_;
  std::string elsewhere_;  // put behind the account's key and file name; empty for the first service and channel
  std::string password_;
  bool changed_ = false, passwordChanged_ = false;
  Timer soon_;
};
inline LocalStorage& localStorage() { return LocalStorage::get(); }
