// The game servers that this build may enter, and which of them the player gets without choosing.
#pragma once
#include "json.h"

struct GameServer {
  int id = 0;
  std::string name, ip;  // where to connect: its host name for builds that want one
  int port = 0;
  bool xinfu = false;   // new; the others are busy
  bool weihu = false;   // under maintenance
  std::string content;  // why
  int qufu = 0;         // one edition's order
};

class ServerList {
 public:
  ServerList() = default;
  explicit ServerList(const Json& file);  // without those that this build doesn't show
  const std::vector<GameServer>& servers() const { return servers_; }
  const std::vector<int>& logined() const { return logined_; }  // those entered last, the latest first
  void setLogined(const Json& ids);  // unknown ones are left out; with none known nothing changes
  void clearLogined();
  const GameServer* find(int id) const;
  const GameServer* suggested() const;  // nothing for an empty list

 private:
  void sort();
  std::vector<GameServer> servers_;
  std::vector<int> logined_;
};
