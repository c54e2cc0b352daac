// A small channel and a small store of our own, for builds without a phone around them. What they show says so.
#pragma once
#include "purchases.h"
#include "screen.h"
#include "sdk.h"

std::shared_ptr<ChannelSdk> testChannel();
std::shared_ptr<Purchases> testStore();

struct ChannelLoginPanel {
  static constexpr Key key = "ChannelLoginPanel";
  virtual void ask(const std::string& name, std::function<void(const std::string& name)> fn) = 0;  // "": cancelled

 protected:
  ~ChannelLoginPanel() = default;
};

struct ChannelPayPanel {
  static constexpr Key key = "ChannelPayPanel";
  virtual void ask(const std::string& price, const std::string& what, std::function<void(bool pays)> fn) = 0;

 protected:
  ~ChannelPayPanel() = default;
};
