// The tutorial: which of its modules a captain has done, and what the steps to come need.
#include "guide.pb.h"
#include "answers.h"
#include "deeds.h"
#include "goods.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum Module { drawOne = 2, drawTwo = 3, firstFight = 37, secondFight = 39, thirdFight = 41, last = 43 };
constexpr int kSoup = 10300004, kKnife = 10110011;

// After each fight a hero can grow: he eats, rises, and gets a weapon.
Awards giftFor(Player& player, int module) {
  if (module == firstFight) return {{kSoup, 5}};
  if (module == thirdFight) return {{kKnife}};
  if (module != secondFight) return {};
  const auto& first = player.of<CardBagQueryResultMessage>().cards(0);
  Awards pieces;
  const Row step = player.world.tables.row("cardGradeUpConfig", fmt::format("{}_{}", first.cardid(), first.colorid()));
  for (const Row piece : step.rows("needEquips")) pieces.push_back({piece.num()});
  return pieces;
}

bool finish(Player& player, int module) {
  auto& guide = player.of<GuideStateResultMessage>();
  const int at = int(std::ranges::find(guide.moduleid(), module) - guide.moduleid().begin());
  if (at >= guide.modulestate_size() || guide.modulestate(at)) return false;
  guide.set_modulestate(at, 1);
  grant(player, giftFor(player, module));
  return true;
}

// A talk that was written later has a module that his list doesn't hold yet.
GuideStateResultMessage query(const GuideStateRequestMessage&, Player& player) {
  auto& guide = player.of<GuideStateResultMessage>();
  int last = 0;
  for (const Row system : player.world.tables["clientSystemConfig"]) last = std::max(last, system.num("talkModule"));
  while (guide.moduleid_size() < last) {
    guide.add_moduleid(guide.moduleid_size() + 1);
    guide.add_modulestate(0);
  }
  return guide;
}

void done(const GuideDoneRequestMessage& asked, Player& player) { finish(player, asked.moduleid()); }

// The client doesn't report the two draws.
const OnDeed draws([](Player& player, Deed deed, int chest, int64_t) {
  if (deed == deed::drew && (chest == 1 || chest == 2) && finish(player, chest == 1 ? drawOne : drawTwo))
    player.push(player.of<GuideStateResultMessage>());
});
const Answers registered{query, done};

const Command over("guided", [](Player& player, std::istream&) {  // the tutorial has nothing more to show
  for (int module : {+drawOne, +drawTwo}) finish(player, module);
  for (int module = firstFight; module <= last; ++module) finish(player, module);
  player.push(player.of<GuideStateResultMessage>());
});

}  // namespace
}  // namespace practice
