// The bridge to a distribution channel's own software on the phone. A phone build fills it in, and hands what that
// software reports to `room<ThirdClr>().callBack(...)`. Without one, a small test channel of our own stands in its
// place.
#pragma once
#include "pch.h"

class ChannelSdk {
 public:
  using Value = std::variant<int64_t, std::string>;
  virtual ~ChannelSdk() = default;
  // Calls a static method of that class, and gives back what that does, if it is a number. Throws NativeError.
  virtual std::optional<int> call(const std::string& bridge, const std::string& method,
                                  const std::vector<Value>& arguments) = 0;
};
ChannelSdk& channelSdk();
void setChannelSdk(std::shared_ptr<ChannelSdk> sdk);  // nullptr: the test channel

// A call that never got through, by the number that the phone's own code has for the reason.
struct NativeError : std::runtime_error {
  explicit NativeError(int code);
};
// Nothing when the call failed; the log says why.
std::optional<int> callSdk(const std::string& bridge, const std::string& method,
                           const std::vector<ChannelSdk::Value>& arguments = {});
