// Who is who: other players at a look, and the ranking by stages with three stars.
#include "account.pb.h"
#include "answers.h"
#include "arena.pb.h"
#include "fb.pb.h"
#include "lineups.h"
#include "strength.h"
#include "world.h"

namespace practice {
namespace {

PlayerSimpleInfoQueryResultMessage introduce(const PlayerSimpleInfoQueryRequestMessage& asked, Player& player) {
  PlayerSimpleInfoQueryResultMessage result;
  auto& info = *result.mutable_playersimpleinfo();
  info.set_playeruid(asked.playeruid());
  auto& role = player.role();
  if (asked.playeruid() == role.playeruid()) {
    info.set_playername(role.playername()), info.set_level(role.level()), info.set_headcardid(role.headcardid());
    info.set_zhanli(powerOf(player));
    showCrew(player, nullptr, info.mutable_items());
    return result;
  }
  auto& other = captain(player, asked.playeruid());
  info.set_playername(other.name), info.set_level(other.level), info.set_headcardid(other.headCardID);
  info.set_rank(other.rank), info.set_zhanli(other.power), info.set_gonghuiname(other.legion);
  showCrew(player, &other, info.mutable_items());
  return result;
}

int starredStages(Player& player) {
  int count = 0;
  for (auto& map : player.of<FBQueryAllMapResultMessage>().mapinfo())
    for (auto& stage : map.fbitem()) count += stage.star() == 3;
  return count;
}

// The others have come as far as their level says.
FB3StartCountResultMessage rankStars(const FB3StartCountRequestMessage&, Player& player) {
  constexpr int kShown = 50;
  struct Line {
    const Captain* captain;
    int count;
  };
  std::vector<Line> all{{nullptr, starredStages(player)}};
  for (auto& one : player.world.captains()) all.push_back({&one, one.level * 9 / 10});
  std::ranges::stable_sort(all, std::greater(), &Line::count);
  FB3StartCountResultMessage result;
  for (int i = 0; i < std::min(kShown, int(all.size())); ++i) {
    auto& item = *result.add_items();
    item.set_rank(i + 1), item.set_count(all[size_t(i)].count);
    if (auto* captain = all[size_t(i)].captain) {
      item.set_playeruid(captain->uid), item.set_playername(captain->name);
      item.set_playerlevel(captain->level), item.set_headid(captain->headCardID);
    } else {
      auto& role = player.role();
      item.set_playeruid(role.playeruid()), item.set_playername(role.playername());
      item.set_playerlevel(role.level()), item.set_headid(role.headcardid());
    }
  }
  return result;
}

const Answers registered{introduce, rankStars};

}  // namespace
}  // namespace practice
