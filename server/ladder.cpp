#include "ladder.h"

#include "account.pb.h"
#include "arena.pb.h"
#include "lineups.h"
#include "strength.h"
#include "world.h"

namespace practice {
namespace {

constexpr int kTitles = 3;

auto& ladder(Player& player) {
  auto& all = *player.of<ArenaTop50QueryResultMessage>("ladder").mutable_rankitems();
  if (all.empty()) {
    for (auto& one : captainsOf(player)) all.Add()->set_playeruid(one.uid);
    all.Add()->set_playeruid(player.role().playeruid());
  }
  return all;
}

}  // namespace

int rankOf(Player& player, const std::string& uid) {
  auto& all = ladder(player);
  const auto at = std::ranges::find(all, numberOf(uid), [](auto& one) { return numberOf(one.playeruid()); });
  if (at == all.end()) throw Refused{"没有这位船长"};
  return int(at - all.begin()) + 1;
}

const std::string& uidAt(Player& player, int rank) {
  auto& all = ladder(player);
  return all[std::clamp(rank, 1, all.size()) - 1].playeruid();
}

int lastRank(Player& player) { return ladder(player).size(); }

void changePlaces(Player& player, int one, int other) { ladder(player).SwapElements(one - 1, other - 1); }

PlayerSimpleInfo introduce(Player& player, const std::string& uid, int lineup) {
  PlayerSimpleInfo info;
  auto& role = player.role();
  info.set_playeruid(uid);
  info.set_rank(rankOf(player, uid));
  if (info.rank() <= kTitles) info.set_chenghaoid(info.rank());
  if (uid == role.playeruid()) {
    info.set_playername(role.playername());
    info.set_level(role.level());
    info.set_headcardid(role.headcardid());
    info.set_zhanli(powerOf(player, lineup));
    info.set_totalgain(int(player.number(saved::arenaCoins)));
    info.set_gonghuiname(role.gonghuiname());
    showCrew(player, nullptr, info.mutable_items());
    return info;
  }
  auto& other = captain(player, uid);
  info.set_playername(other.name);
  info.set_level(other.level);
  info.set_headcardid(other.headCardID);
  info.set_zhanli(other.power);
  info.set_gonghuiname(other.guild);
  info.set_totalgain(other.level * other.level * 3);
  showCrew(player, &other, info.mutable_items());
  return info;
}

}  // namespace practice
