// Protecting the princess: sixteen waves, and what the crew has suffered in one it carries into the next.
#include "protect.pb.h"
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "fight.h"
#include "goods.h"
#include "guild.h"
#include "lineups.h"
#include "lists.h"
#include "strength.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum State { open = 0, chest = 1, finished = 3 };
constexpr int kWaves = 16, kResets = 1, kGuards = 5;
const std::string kCrew = "protection", kEnemies = "besiegers", kMercenary = "mercenary";

using Siege = ProtectQueryResultMessage;
Siege& siege(Player& player) { return player.of<Siege>(); }
Row waveRow(Player& player, int wave) { return player.world.tables.row("protectWave", wave); }

// The level of a wave's enemies: at first half of the captain's, in the end a quarter more than his.
int levelOf(Player& player, int wave) { return std::max(1, int(player.number("siege level")) * (46 + 5 * wave) / 100); }

std::vector<Stranger> enemiesOf(Player& player, int wave) {
  const auto row = waveRow(player, wave);
  const int level = levelOf(player, wave), guards = std::min(kGuards, 1 + wave / 3);
  auto enemies = escorted(row.num("leader"), level, guards);
  for (size_t i = 1; i < enemies.size(); ++i) enemies[i].cardID = row.num("guard");
  return enemies;
}

void begin(Player& player) {
  auto& now = siege(player);
  heal(player, kCrew);
  heal(player, kEnemies);
  now.set_curgate(1);
  now.set_gatestate(open);
  now.clear_gyjinfo();
  now.clear_gateinfo();
  player.number("siege level") = std::max(1, player.role().level());
  for (int wave = 1; wave <= kWaves; ++wave) {
    auto& gate = *now.add_gateinfo();
    gate.set_gateid(wave);
    gate.set_level(levelOf(player, wave));
    gate.set_headcardid(waveRow(player, wave).num("leader"));
  }
}

// Tells how the crew is after the last fight.
void query(const ProtectQueryRequestMessage&, Player& player) {
  auto& now = siege(player);
  if (!now.curgate()) begin(player);
  now.clear_selfcardrecord();
  for (auto& card : player.of<CardBagQueryResultMessage>().cards()) {
    const auto condition = conditionOf(player, kCrew, card.carduid());
    if (!condition.limit) continue;
    auto& one = *now.add_selfcardrecord();
    one.set_carduid(card.carduid());
    one.set_anger(condition.rage);
    one.set_hp(condition.hp);
    one.set_hplimit(condition.limit);
  }
}

void checkWave(Player& player, int wave) {
  auto& now = siege(player);
  if (!now.curgate()) begin(player);
  if (wave != now.curgate() || now.gatestate() != open) throw Refused{"这一波敌人还没有到"};
}

ProtectCheckEnemyResultMessage spy(const ProtectCheckEnemyRequestMessage& asked, Player& player) {
  checkWave(player, asked.gate());
  ProtectCheckEnemyResultMessage result;
  result.set_gate(asked.gate());
  result.set_enemylevel(levelOf(player, asked.gate()));
  for (auto& who : enemiesOf(player, asked.gate())) {
    auto& one = *result.add_enemys();
    const auto strength = strengthOf(player.world.tables, who);
    const auto before = conditionOf(player, kEnemies, std::to_string(who.slot));
    one.set_cardid(who.cardID);
    one.set_cardpos(who.slot);
    one.set_cardlevel(who.level);
    one.set_cardcolor(who.quality);
    one.set_hplimit(strength.hp);
    one.set_hp(before.limit ? before.hp : strength.hp);
    one.set_anger(before.rage);
    result.set_fightdata(result.fightdata() + power(strength));
  }
  result.set_headcardid(result.enemys(0).cardid());
  result.set_enemyname(player.world.tables.row("cardInfo", result.headcardid()).text("cardName"));
  return result;
}

// The player has won if one of his heroes still stands after the last round, however many enemies do.
bool holds(Player& player) {
  const auto& hired = siege(player).gyjinfo();
  return (hired.pos() > 0 && hired.hp() > 0) ||
         std::ranges::any_of(player.of<CardBagQueryResultMessage>().cards(), [&](auto& card) {
           return slotIn(card, kCardPos_PP_GJ) && conditionOf(player, kCrew, card.carduid()).hp > 0;
         });
}

FightRecordResult fight(const ProtectStartFightRequestMessage& asked, Player& player) {
  checkWave(player, asked.gate());
  FightRules rules{.crew = kCrew, .enemies = kEnemies};
  auto& now = siege(player);
  auto& hired = *now.mutable_gyjinfo();
  if (!hired.carduid().empty() && hired.pos() > 0) {
    auto& ally = rules.allies.emplace_back(captain(player, hired.playerid()).crew.front());
    ally.slot = hired.pos();
    ally.who = kMercenary;
  }
  const auto record = makeFight(player, kCardPos_PP_GJ, enemiesOf(player, asked.gate()), rules);
  if (const auto after = conditionOf(player, kCrew, kMercenary); after.limit) {
    hired.set_hp(after.hp);
    hired.set_anger(after.rage);
  }
  did(player, deed::protectedPrincess);
  if (!won(record) && !holds(player)) return record;
  heal(player, kEnemies);
  did(player, deed::wonFight);
  now.set_gatestate(chest);
  return record;
}

// Chests

struct Chest {
  int64_t gold = 0, coins = 0;
  Awards things;
};
Chest openChest(Player& player, int wave) {
  Chest chest{1000 + 250 * wave, 10 + 2 * wave, {}};
  grant(player, {{coin::gold, chest.gold}, {coin::princess, chest.coins}});
  chest.things = grant(player, awardsOf(waveRow(player, wave).rows("awards")));
  return chest;
}

ProtectDrawAwardResultMessage draw(const ProtectDrawAwardRequestMessage&, Player& player) {
  auto& now = siege(player);
  if (now.gatestate() != chest) throw Refused{"现在没有宝箱可以领取"};
  ProtectDrawAwardResultMessage result;
  show(openChest(player, now.curgate()).things, result.mutable_awards());
  result.set_coin(player.role().coin());
  result.set_protectcoin(player.role().protectcoin());
  now.set_gatestate(now.curgate() < kWaves ? open : finished);
  if (now.curgate() < kWaves) now.set_curgate(now.curgate() + 1);
  else now.set_iscansweep(true);
  return result;
}

// Opens the last chest for the player if he has left it closed.
void takeLastChest(Player& player) {
  if (siege(player).gatestate() == chest) draw({}, player);
}

ProtectResetResultMessage reset(const ProtectResetRequestMessage&, Player& player) {
  auto& now = siege(player);
  if (now.remainresetcount() <= 0) throw Refused{"重置次数已用完！"};
  now.set_remainresetcount(now.remainresetcount() - 1);
  ++player.daily("sieges begun anew");
  takeLastChest(player);
  begin(player);
  return {};
}

// Fights all sixteen waves at once, once a day.
ProtectSweepResultMessage sweep(const ProtectSweepRequestMessage&, Player& player) {
  auto& now = siege(player);
  const int vip = player.world.tables["protectSweepConfig"].num("vipLimit");
  if (!now.iscansweep() || player.role().vip() < vip) throw Refused{"保卫公主通关，扫荡功能开启，每天限定一次"};
  if (now.sweepcount() > 0) throw Refused{"亲,今天已经扫荡过了!"};
  if (now.remainresetcount() > 0) throw Refused{"重置次数用完后才能扫荡"};
  takeLastChest(player);
  ProtectSweepResultMessage result;
  for (int wave = 1; wave <= kWaves; ++wave) {
    const auto chest = openChest(player, wave);
    show(chest.things, result.add_itemlist()->mutable_items());
    result.add_awardexp(0);
    result.add_awardcoin(int(chest.gold));
  }
  now.set_sweepcount(int(++player.daily("sieges swept")));
  now.set_curgate(kWaves);
  now.set_gatestate(finished);
  return result;
}

// Mercenaries: one at a time until the siege begins anew.

template <class Card> void describe(Card& card, const Captain& owner, Player& player) {
  const auto& who = owner.crew.front();
  const auto strength = strengthOf(player.world.tables, who);
  card.set_carduid("m" + owner.uid);
  card.set_playerid(owner.uid);
  card.set_cardid(who.cardID);
  card.set_cardlevel(who.level);
  card.set_colorid(who.quality);
  card.set_stage(who.stage);
  card.set_hp(strength.hp);
  card.set_hplimit(strength.hp);
  card.set_anger(strength.rage);
  card.set_zhanli(power(strength));
  card.set_price(hirePrice(player, who.quality));
}

ProtectGyjQueryResultMessage offerMercenaries(const ProtectGyjQueryRequestMessage&, Player& player) {
  ProtectGyjQueryResultMessage result;
  for (auto* owner : lendersTo(player)) describe(*result.add_card(), *owner, player);
  return result;
}

ProtectUseGyjResultMessage hire(const ProtectUseGyjRequestMessage& asked, Player& player) {
  auto& hired = *siege(player).mutable_gyjinfo();
  if (!hired.carduid().empty()) throw Refused{"已经雇佣了一位雇佣兵"};
  const Captain& owner = captain(player, asked.playerid());
  if (std::ranges::count(lendersTo(player), &owner) == 0) throw Refused{"没有这位雇佣兵"};
  ProtectUseGyjResultMessage result;
  describe(*result.mutable_gyjinfo(), owner, player);
  pay(player, coin::gold, result.gyjinfo().price());
  describe(hired, owner, player);
  return result;
}

const OnDate today([](Player& player) {
  siege(player).set_remainresetcount(kResets - int(player.daily("sieges begun anew")));
  siege(player).set_sweepcount(int(player.daily("sieges swept")));
});

// "waves 15": so many were won, and their chests are open.
const Command waves("waves", [](Player& player, std::istream& words) {
  int count = 0;
  words >> count;
  begin(player);
  siege(player).set_curgate(std::clamp(count + 1, 1, kWaves));
});

const Answers registered{query, spy, fight, draw, reset, sweep, offerMercenaries, hire};

}  // namespace
}  // namespace practice
