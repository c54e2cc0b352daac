#include "fight.h"
#include "days.h"
#include "fighter.h"
#include "lineups.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

// Who fights. For a line-up that was never made the usual one does, and for that the first hero. With allies it may be
// empty.
std::vector<Fighter> crew(Player& player, int lineup, bool hasAllies) {
  std::vector<Fighter> crew;
  auto& cards = player.of<CardBagQueryResultMessage>().cards();
  for (int type : {lineup, kCardPos_FB_GJ}) {
    for (auto& card : cards)
      if (const int slot = slotIn(card, type)) crew.push_back(fighter(player, card, slot));
    if (!crew.empty() || hasAllies) return crew;
  }
  if (!cards.empty()) crew.push_back(fighter(player, cards[0], 2));
  return crew;
}

std::string wound(const std::string& name, const std::string& who) { return fmt::format("wound {}: {}", name, who); }

void carryOn(Player& player, Fighter& f, const std::string& name) {
  const auto before = name.empty() ? Condition{} : conditionOf(player, name, f.who);
  if (!before.limit) return;
  f.card.set_hp(int(int64_t(f.card.hplimit()) * before.hp / before.limit));  // it may have grown since
  f.card.set_nuqi(before.rage);
}

void keep(Player& player, const Fighter& f, const std::string& name) {
  if (!name.empty()) setCondition(player, name, f.who, {f.card.hp(), f.card.hplimit(), f.card.nuqi()});
}

FightRecordResult fight(Player& player, std::vector<Fighter> all, const std::vector<Stranger>& enemies,
                        const FightRules& rules) {
  for (auto& enemy : enemies) all.push_back(fighter(player, enemy, -1));
  auto nameOf = [&](const Fighter& f) { return f.own() ? rules.crew : rules.enemies; };
  for (auto& f : all) {
    carryOn(player, f, nameOf(f));
    if (!f.own() && rules.giant.limit) {
      f.card.set_hp(rules.giant.hp);
      f.card.set_hplimit(rules.giant.limit);
    }
  }
  std::erase_if(all, [](auto& f) { return !f.alive(); });
  if (std::ranges::none_of(all, &Fighter::own)) throw Refused{"上阵的英雄都倒下了，请换上别的英雄"};
  auto& record = player.of<FightRecordResult>() = fightOut(all, rules.rounds, uint32_t(++player.number("fights")));
  if (rules.defends && !leadIn(all)) record.set_winpos(1);
  // Enemies who stay hurt come again until they fall.
  const bool comesAgain = !rules.enemies.empty() || rules.giant.limit;
  if (comesAgain && std::ranges::any_of(all, [](auto& f) { return !f.own() && f.alive(); })) record.set_winpos(0);
  for (auto& f : all) keep(player, f, nameOf(f));
  if (!rules.enemies.empty() && won(record)) heal(player, rules.enemies);  // the next one is a new one
  return record;
}

}  // namespace

std::vector<Stranger> enemiesOf(Player& player, Row stage, int wave) {
  std::vector<Stranger> enemies;
  const Row all = stage.rows("monsters");  // a list, or one for each weekday, "1" to "7"
  const Row monsters = all[0] ? all : all.has("all") ? all["all"] : all[daysIntoWeek(player) + 1];
  for (const Row row : monsters)
    if (row.num("stage") == wave)
      enemies.push_back({row.num("monsterID"), row.num("pos"), row.num("monsterLevel"), row.num("monsterColor")});
  return enemies;
}

std::vector<Stranger> strangers(Player& player, int level) { return captainOfLevel(player, level).crew; }

std::vector<Stranger> escorted(int cardID, int level, int guards) {
  std::vector<Stranger> enemies{{cardID, 2, level, std::clamp(level / 9 + 2, 1, 6)}};
  for (int slot : {1, 3, 5, 4, 6})
    if (guards-- > 0) enemies.push_back({cardID, slot, std::max(1, level - 3), std::clamp(level / 9 + 1, 1, 6)});
  return enemies;
}

void heal(Player& player, const std::string& name) { player.forget(wound(name, "")); }

Condition conditionOf(Player& player, const std::string& name, const std::string& who) {
  const int64_t kept = player.number(wound(name, who));
  return {int(kept >> 4 & 0xfffffff), int(kept >> 32), int(kept & 15)};
}

// Limit, health and rage in one number.
void setCondition(Player& player, const std::string& name, const std::string& who, const Condition& now) {
  player.number(wound(name, who)) = int64_t(now.limit) << 32 | int64_t(now.hp) << 4 | now.rage;
}

FightRecordResult makeFight(Player& player, int lineup, const std::vector<Stranger>& enemies, const FightRules& rules) {
  auto own = crew(player, lineup, !rules.allies.empty());
  for (auto& f : own) {
    if (!rules.raise) break;
    rules.raise(f.strength);
    f.card.set_hp(f.strength.hp);
    f.card.set_hplimit(f.strength.hp);
  }
  for (auto& ally : rules.allies) {
    std::erase_if(own, [&](auto& f) { return f.card.pos() == ally.slot; });
    own.push_back(fighter(player, ally, 1));
  }
  return fight(player, std::move(own), enemies, rules);
}

FightRecordResult makeFight(Player& player, const std::vector<Stranger>& own, const std::vector<Stranger>& enemies) {
  std::vector<Fighter> all;
  for (auto& who : own) all.push_back(fighter(player, who, 1));
  return fight(player, std::move(all), enemies, {});
}

FightRecordResult duel(Player& player, const std::vector<Stranger>& attack, const std::vector<Stranger>& defence,
                       uint32_t number, const std::function<void(Strength&)>& raiseDefence) {
  std::vector<Fighter> all;
  for (auto& who : attack) all.push_back(fighter(player, who, 1));
  for (auto& who : defence) {
    auto& f = all.emplace_back(fighter(player, who, -1));
    if (!raiseDefence) continue;
    raiseDefence(f.strength);
    f.card.set_hp(f.strength.hp);
    f.card.set_hplimit(f.strength.hp);
  }
  return fightOut(all, FightRules{}.rounds, number);
}

std::map<std::string, Reports::Fn>& Reports::all() {
  static std::map<std::string, Fn> all;
  return all;
}

bool won(const FightRecordResult& fight) { return fight.winpos() > 0; }

int64_t damageIn(const FightRecordResult& fight) {
  int64_t sum = 0;
  for (auto& one : fight.selfdpsrecord()) sum += one.totalhurt();
  return sum;
}

int64_t recordAt(Player& player, int stage, int64_t damage) {
  auto& most = player.number(fmt::format("guild best in {}", stage));  // the guild's dungeon had records first
  return most = std::max(most, damage);
}

}  // namespace practice
