// What the device does for the game. The default does what a desktop can; tests and headless runs record instead.
#pragma once
#include "signal.h"

class Platform {
 public:
  virtual ~Platform() = default;
  Signal<> enterBackground, enterForeground;  // "APP_ENTER_BACKGROUND", "APP_ENTER_FOREGROUND"
  virtual void exit(int status);              // after this frame
  virtual void alert(const std::string& title, const std::string& text, const std::string& button);
  // In the browser; http and https only. `failed`: there is none.
  virtual void openUrl(const std::string& url, std::function<void()> failed = {});
  virtual bool playIntroVideo(std::function<void()> done);          // false: the device has none
  virtual void init(std::function<void(const std::string&)> done);  // answers "successed"
  virtual std::string deviceId();                                   // made once per installation
  virtual std::string advertisingId();                              // "" unless the device has one and its owner agrees
  // Analytics, install attribution, local notifications: named events with values, for whoever counts them.
  virtual void report(const std::string& event, const std::map<std::string, std::string>& values);
  std::optional<int> exitStatus;
};
Platform& platform();
void setPlatform(std::shared_ptr<Platform> platform);  // nullptr: the default
