// The list of game servers to choose from.
#pragma once
#include "keys.h"
#include "servers.h"

struct ServerPanel {
  static constexpr auto key = kCCB_ServerPanel;
  virtual void setData(const ServerList& list, std::function<void(const GameServer&)> choose) = 0;

 protected:
  ~ServerPanel() = default;
};
