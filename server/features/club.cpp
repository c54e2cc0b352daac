// The heroes' club: six things for a fixed price, among them the heroes it shows. It is open all the week.
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "huodong.pb.h"
#include "world.h"

namespace practice {
namespace {

constexpr int kPrizes = 6;

Awards clubList(Player& player, const char* list) {
  return awardsOf(player.world.tables.row("heroClub", list).rows("awards"));
}

JulebuShowResultMessage show(const JulebuShowRequestMessage&, Player& player) {
  JulebuShowResultMessage result;
  result.set_show(true);
  result.set_remainday(7 - daysIntoWeek(player));
  for (auto& hero : clubList(player, "heroes")) result.add_upcard(hero.id);
  for (auto& fragment : clubList(player, "fragments")) result.add_downcard(fragment.id);
  return result;
}

// One in twelve is a hero, every third a fragment of one.
Award prize(Player& player) {
  const int at = player.roll(12);
  const Awards awards = clubList(player, at == 0 ? "heroes" : at <= 4 ? "fragments" : "things");
  return awards.at(size_t(player.roll(int(awards.size()))));
}

JulebuChooseResultMessage draw(const JulebuChooseRequestMessage&, Player& player) {
  pay(player, coin::diamond, player.world.tables["choukaLimitConfig"].num("julebuDiamondNeed"));
  Awards awards;
  for (int i = 0; i < kPrizes; ++i) awards.push_back(prize(player));
  grant(player, awards);
  bestLast(awards);
  JulebuChooseResultMessage result;
  practice::show(awards, result.mutable_item());
  return result;
}

const OnDate oneLess([](Player& player) { player.push(show({}, player)); });
const Answers registered{show, draw};

}  // namespace
}  // namespace practice
