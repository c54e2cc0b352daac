// Requests that start a fight.
#include "account.pb.h"
#include "answers.h"
#include "arena.pb.h"
#include "fb.pb.h"
#include "fight.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "goods.h"
#include "guide.pb.h"
#include "lists.h"
#include "navigation.pb.h"
#include "rob.pb.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum Lineup { stages = 1, arena = 3, escort = 8, guild = 10 };

Row row(Player& player, const char* table, int id) { return player.world.tables.row(table, id); }

// The night when the lamps went out: legends of all peoples against those who took them.
FightRecordResult firstFight(const GuideFirstFightRequestMessage&, Player& player) {
  return makeFight(player, {{10000010, 2, 30, 6, 4}, {10000020, 1, 30, 6, 3}, {10000050, 3, 30, 6, 3}, {10000030, 4, 30, 6, 2}, {10000040, 6, 30, 6, 4}},
                   {{10001008, 1, 8, 5, 2}, {10001016, 2, 8, 5, 3}, {10001023, 3, 8, 5, 2}, {10001035, 5, 12, 6, 4}});
}

// The others are over at once.
template <class Result> Result fight(Player& player, int lineup, const std::vector<Stranger>& enemies, const Rules& rules = {}) {
  return outcomeOf<Result>(makeFight(player, lineup, enemies, rules), player);
}

int levelOf(Player& player) { return std::max(1, player.role().level()); }

template <class Asked, class Result, int lineup> Result fightCaptain(const Asked&, Player& player) {
  return fight<Result>(player, lineup, strangers(player, levelOf(player)));
}

GHFbStartFightResultMessage fightInGuild(const GHFbStartFightRequestMessage& asked, Player& player) {
  return fight<GHFbStartFightResultMessage>(player, guild, enemiesOf(row(player, "GHfbInfo", asked.fbid())),
                                          {.enemies = fmt::format("guild {}", asked.fbid())});
}

// Reports are kept under their keys: player.of<FightRecordResult>("rob 7"). Without one the last fight is shown again.
template <class Asked> FightRecordResult tellAgain(const Asked& asked, Player& player) {
  if (FightRecordResult report; !asked.historykey().empty() && player.read(report, asked.historykey())) return report;
  auto& last = player.of<FightRecordResult>();
  return last.selfcardinfo().empty() ? makeFight(player, arena, strangers(player, levelOf(player))) : last;
}

// "crew 10000010 10000016": these heroes, and nobody else, stand in the usual line-up.
const Command crew{"crew", [](Player& player, std::istream& words) {
  auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
  for (auto& card : cards) card.set_cardpos(0, 0);
  for (int id, slot = 1; slot <= 6 && words >> id; ++slot) {
    grant(player, id, 1, 7);
    if (auto* card = find(&cards, &OneCardItem::cardid, id)) card->set_cardpos(0, slot);
  }
}};

// "train": all heroes are as far as their captain.
const Command train{"train", [](Player& player, std::istream&) {
  for (auto& card : *player.of<CardBagQueryResultMessage>().mutable_cards()) {
    card.set_cardlevel(levelOf(player));
    changed(player, card);
  }
}};

const Answers registered{
    firstFight, fightInGuild,
    fightCaptain<RobFightRequestMessage, RobFightResultMessage, stages>,
    fightCaptain<NavStartFightRequestMessage, NavStartFightResultMessage, escort>,
    fightCaptain<GHQieCuoRequestMessage, GHQieCuoResultMessage, arena>,
    tellAgain<FightHistoryQueryRequest>, tellAgain<FightHistoryQueryGFestivalRequest>,
};

}  // namespace
}  // namespace practice
