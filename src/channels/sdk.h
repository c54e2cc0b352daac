// The bridge to a distribution channel's own software on the phone. A phone build fills it in, and hands what that
// software reports to `room<ThirdClr>().callBack(...)`. Without one, a small test channel of our own stands in its
// place.
#pragma once
#include "pch.h"

class ChannelSdk {
 public:
  using Value = std::variant<int64_t, std::string>;
  virtual ~ChannelSdk() = default;
  // Calls a static method of that class. What it gives back, if it is a number; nothing when the call failed.
  virtual std::optional<int> call(const std::string& bridge, const std::string& method,
                                  const std::vector<Value>& arguments) = 0;
};
ChannelSdk& channelSdk();
void setChannelSdk(std::shared_ptr<ChannelSdk> sdk);  // nullptr: the test channel
