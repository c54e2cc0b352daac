#include "servers.h"

#include "channel.h"

namespace {

// Some servers are for the default channels only, some for all others.
bool shownHere(const Json& entry) {
  if (build().DEBUG_IS_LAN) return true;
  if (entry["is_inner"].num() != 0) return false;
  const auto limit = entry["limit"].num();
  return limit == 0 || limit == (channel().defaultServers ? 1 : 2);
}

GameServer read(const Json& entry) {
  const auto host = entry["hostname"].text();
  return {.id = entry["id"].whole(),
          .name = entry["name"].text(),
          .ip = build().GAME_IPVISON == 2 && !host.empty() ? host : entry["ip"].text(),
          .port = entry["port"].whole(),
          .xinfu = entry["xinfu"].num() == 1,
          .weihu = entry["weihu"].num() == 1,
          .content = entry["content"].text(),
          .qufu = entry["qufu"].whole()};
}

}  // namespace

ServerList::ServerList(const Json& file) {
  for (auto& [key, entry] : file["server_list"].fields())
    if (shownHere(entry)) servers_.push_back(read(entry));
  sort();
}

void ServerList::sort() {
  std::ranges::stable_sort(servers_, {}, &GameServer::id);
  if (build().GAME_NUM == GAME_NUM_VESTRIN && logined_.empty())
    std::ranges::stable_sort(servers_, {}, &GameServer::qufu);
}

void ServerList::setLogined(const Json& ids) {
  std::vector<int> known;
  for (auto& id : ids.items())
    if (find(id.whole())) known.push_back(id.whole());
  if (!known.empty()) logined_ = std::move(known);
  sort();
}

void ServerList::clearLogined() {
  logined_.clear();
  sort();
}

const GameServer* ServerList::find(int id) const {
  const auto at = std::ranges::find(servers_, id, &GameServer::id);
  return at == servers_.end() ? nullptr : &*at;
}

const GameServer* ServerList::suggested() const {
  if (servers_.empty()) return nullptr;
  return logined_.empty() ? &servers_.back() : find(logined_.front());
}
