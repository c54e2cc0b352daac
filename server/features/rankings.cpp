// Who is who: other players at a look, and the ranking by stages with three stars.
#include "account.pb.h"
#include "answers.h"
#include "arena.pb.h"
#include "fb.pb.h"
#include "ladder.h"
#include "lineups.h"
#include "world.h"

namespace practice {
namespace {

PlayerSimpleInfoQueryResultMessage lookUp(const PlayerSimpleInfoQueryRequestMessage& asked, Player& player) {
  PlayerSimpleInfoQueryResultMessage result;
  *result.mutable_playersimpleinfo() = introduce(player, asked.playeruid());
  return result;
}

int starredStages(Player& player) {
  int count = 0;
  for (auto& map : player.of<FBQueryAllMapResultMessage>().mapinfo())
    for (auto& stage : map.fbitem()) count += stage.star() == 3;
  return count;
}

// The best fifty, and the player himself. How many stages another captain has won with three stars follows from his
// level.
FB3StartCountResultMessage rankStars(const FB3StartCountRequestMessage&, Player& player) {
  constexpr int kShown = 50;
  struct Line {
    const Captain* captain;
    int count;
  };
  std::vector<Line> all{{nullptr, starredStages(player)}};
  for (auto& one : captainsOf(player)) all.push_back({&one, one.level * 9 / 10});
  std::ranges::stable_sort(all, std::greater(), &Line::count);
  FB3StartCountResultMessage result;
  for (int i = 0; i < int(all.size()); ++i) {
    if (i >= kShown && all[size_t(i)].captain) continue;
    auto& item = *result.add_items();
    item.set_rank(i + 1);
    item.set_count(all[size_t(i)].count);
    showWho(player, all[size_t(i)].captain, item);
  }
  return result;
}

const Answers registered{lookUp, rankStars};

}  // namespace
}  // namespace practice
