#include "fight.h"
#include "strength.h"
#include "world.h"
#include "zhenrong.pb.h"

// Cards act by speed. A plain attack hits who stands opposite and brings rage; at five the great skill does what the
// card's columns say: whom it reaches, with how much of the attack, and which state it may leave behind.
namespace practice {
namespace {

using namespace netmessage::fight_pb;

constexpr int kRage = 5, kTwoLives = 10000031, kDuel = 10200044, kStandIn = 10200001;
constexpr double kCritical = 0.15, kDodge = 0.06, kState = 0.5;

enum State { poisoned = 2, stunned = 3, burning = 4, slowed = 5, charmed = 6, sundered = 14 };
enum class Aim { one = 1, row, column, three, all, weakest, crew };  // the last two help the own side
struct Skill {
  Aim aim = Aim::one;
  int power = 100;  // percent of the attack
  int state = 0;
  bool helps() const { return aim >= Aim::weakest; }
};
constexpr Skill kPlain;

struct Fighter {
  CardInFightItem card;
  Strength strength;
  int lives;
  Skill skill;
  std::string who;                 // its wounds are kept under this
  std::map<int, int> states = {};  // and the rounds that they still last
  int64_t damage = 0;

  bool alive() const { return card.hp() > 0; }
  bool own() const { return card.pos() > 0; }
  bool has(int state) const { return states.contains(state); }
  int column() const { return (std::abs(card.pos()) - 1) % 3; }
  bool front() const { return std::abs(card.pos()) <= 3; }
  template <class M> void tell(M& m) const {
    m.set_currentnuqi(card.nuqi());
    m.set_currenthp(card.hp());
    m.set_currenthplimit(card.hplimit());
  }
};
using Fighters = std::vector<Fighter*>;

class Fight {
 public:
  Fight(std::vector<Fighter> all, uint32_t seed) : all_(std::move(all)), random_(seed) {}

  const std::vector<Fighter>& all() const { return all_; }
  FightRecordResult run(int rounds) {
    for (auto& f : all_) *(f.own() ? record_.add_selfcardinfo() : record_.add_othercardinfo()) = f.card;
    for (int n = 1; n <= rounds && bothStand(); ++n) {
      round_ = record_.add_hurtround();
      round_->set_round(n);
      auto order = side([](auto&) { return true; });
      std::stable_sort(order.begin(), order.end(), [](auto* a, auto* b) { return pace(*a) > pace(*b); });
      for (auto* fighter : order)
        if (bothStand()) turn(*fighter);
    }
    record_.set_winpos(side([](auto& f) { return !f.own() && f.alive(); }).empty());
    for (auto& f : all_) {
      auto& total = *(f.own() ? record_.add_selfdpsrecord() : record_.add_otherdpsrecord());
      total.set_cardpos(f.card.pos());
      total.set_totalhurt(f.damage);
    }
    return std::move(record_);
  }

 private:
  static int pace(const Fighter& f) { return f.has(slowed) ? f.strength.speed / 2 : f.strength.speed; }
  bool chance(double p) { return std::uniform_real_distribution<>()(random_) < p; }
  Fighters side(auto wanted) {
    Fighters found;
    for (auto& f : all_)
      if (wanted(f)) found.push_back(&f);
    return found;
  }
  bool bothStand() {
    auto standing = [this](bool own) { return !side([own](auto& f) { return f.own() == own && f.alive(); }).empty(); };
    return standing(true) && standing(false);
  }

  HurtDetail& cast(int skill, int type, const Fighter& by, bool show = true) {
    auto& detail = *round_->add_hurtdetail();
    detail.set_skillid(skill);
    detail.set_skilltype(type);
    detail.set_attacker(by.card.pos());
    detail.set_show(show);
    return detail;
  }
  static void add(OneCardHurtMessage& hurt, HurtType type, std::initializer_list<int> values) {
    auto& result = *hurt.add_hurtresult();
    result.set_hurttype(type);
    for (int value : values) result.add_hurtvalue(value);
  }
  // What a card suffers by itself: one result, without an attack.
  void alone(Fighter& f, HurtType type, std::initializer_list<int> values) {
    auto& detail = cast(kStandIn, 0, f, false);
    auto& hurt = *detail.add_hurt();
    hurt.set_attacked(f.card.pos());
    add(hurt, type, values);
    f.tell(hurt);
    f.tell(detail);
  }

  void turn(Fighter& f) {
    if (!f.alive() && f.lives > 1) {
      --f.lives;
      f.card.set_hp(f.card.hplimit() / 3);
      return alone(f, fuhuo, {});
    }
    if (!f.alive()) return;
    const bool idle = f.has(stunned) || f.has(charmed);
    for (int state : {poisoned, burning}) {
      if (!f.has(state) || !f.alive()) continue;
      const int hurt = std::max(1, f.card.hplimit() / 20);
      f.card.set_hp(std::max(0, f.card.hp() - hurt));
      alone(f, shanghai, {hurt});
    }
    for (auto [state, left] : std::map(f.states)) {
      if (!f.alive()) return;
      if (--f.states[state] > 0) continue;
      f.states.erase(state);
      alone(f, zhuangtai_clear, {state});
    }
    if (idle) return;
    const bool great = f.card.nuqi() >= kRage;
    f.card.set_nuqi(great ? 0 : f.card.nuqi() + 1);
    auto& detail = cast(f.card.skillid(), great, f);
    for (auto* target : targets(f, great ? f.skill : kPlain)) hit(f, *target, great, detail);
    for (auto& hurt : *detail.mutable_hurt()) at(hurt.attacked()).tell(hurt);
    f.tell(detail);
  }

  Fighter& at(int slot) {
    return **side([slot](auto& f) { return f.card.pos() == slot; }).begin();
  }

  Fighters targets(const Fighter& f, const Skill& skill) {
    auto all = side([&](auto& other) { return other.alive() && (other.own() == f.own()) == skill.helps(); });
    if (skill.aim == Aim::all || skill.aim == Aim::crew) return all;
    if (skill.aim == Aim::weakest)
      return {*std::min_element(all.begin(), all.end(), [](auto* a, auto* b) { return a->card.hp() < b->card.hp(); })};
    if (skill.aim == Aim::three) {
      std::shuffle(all.begin(), all.end(), random_);
      all.resize(std::min<size_t>(all.size(), 3));
      return all;
    }
    // Who stands opposite, the front row first.
    auto far = [&](auto* other) { return (other->front() ? 0 : 10) + std::abs(2 - f.column() - other->column()); };
    auto* first = *std::min_element(all.begin(), all.end(), [&](auto* a, auto* b) { return far(a) < far(b); });
    std::erase_if(all, [&](auto* other) {
      if (skill.aim == Aim::row) return other->front() != first->front();
      if (skill.aim == Aim::column) return other->column() != first->column();
      return other != first;
    });
    return all;
  }

  void hit(Fighter& f, Fighter& target, bool great, HurtDetail& detail) {
    auto& hurt = *detail.add_hurt();
    hurt.set_attacked(target.card.pos());
    const int power = (great ? f.skill : kPlain).power;
    int amount = int(int64_t(f.strength.attack) * power / 100 * std::uniform_real_distribution<>(0.9, 1.1)(random_));
    if (target.own() == f.own()) {
      target.card.set_hp(std::min(target.card.hplimit(), target.card.hp() + amount));
      return add(hurt, zhiliao, {amount});
    }
    const auto &mine = f.strength, &theirs = target.strength;
    if (chance(std::clamp(kDodge + (theirs.dodge - mine.hit) / 100.0, 0.0, 0.6))) return add(hurt, shanbi, {});
    const bool critical = chance(std::clamp(kCritical + (mine.critical - theirs.steady) / 100.0, 0.0, 0.9));
    const int defence = target.has(sundered) ? theirs.defence / 2 : theirs.defence;
    amount = std::max(1, int(int64_t(amount) * (critical ? 3 : 2) / 2 * 100 / (100 + defence)));
    amount += (great ? mine.skillHurt : mine.plainHurt) + (critical ? mine.criticalHurt : 0);
    if (great && f.card.skillid() == kDuel) {
      add(hurt, shanghai_hukan, {amount / 3, amount / 3, amount - amount / 3 * 2});
      hurt.mutable_hurtresult(0)->add_reserve(theirs.attack / 2);
      f.card.set_hp(std::max(1, f.card.hp() - theirs.attack / 2));
    } else {
      add(hurt, critical ? baoji : shanghai, {amount});
    }
    f.damage += amount;
    f.card.set_hp(std::min(f.card.hplimit(), f.card.hp() + int(int64_t(amount) * mine.drain / 100)));
    target.card.set_hp(std::max(0, target.card.hp() - amount));
    target.card.set_nuqi(std::min(kRage, target.card.nuqi() + 1));
    if (!target.alive()) return target.states.clear();
    if (critical && great) {
      target.card.set_nuqi(std::max(0, target.card.nuqi() - 2));
      add(hurt, nuqi, {-2});
    }
    const int state = great ? f.skill.state : 0;
    if (!state || target.has(state) || !chance(kState)) return;
    target.states[state] = 2;
    add(hurt, zhuangtai_set, {state});
  }

  std::vector<Fighter> all_;
  std::mt19937 random_;
  FightRecordResult record_;
  HurtRound* round_ = nullptr;
};

Fighter fighter(Player& player, int id, int slot, const Strength& strength) {
  auto row = player.world.tables.row("cardInfo", id);
  const Skill skill{Aim(row.num("aim")), int(row.num("power")), int(row.num("state"))};
  Fighter f{{}, strength, id == kTwoLives ? 2 : 1, skill, std::to_string(std::abs(slot))};
  f.card.set_cardid(id);
  f.card.set_pos(slot);
  f.card.set_cardname(row.text("cardName"));
  f.card.set_hp(strength.hp);
  f.card.set_hplimit(strength.hp);
  f.card.set_nuqilimit(kRage);
  f.card.set_nuqi(std::min(kRage, strength.rage));
  f.card.set_skillid(int(row.num("skillID")));
  return f;
}

Fighter fighter(Player& player, const OneCardItem& card, int slot) {
  auto f = fighter(player, card.cardid(), slot, strengthOf(player, card));
  f.who = card.carduid();
  f.card.set_cardlevel(card.cardlevel());
  f.card.set_cardcolor(card.colorid());
  f.card.set_stage(card.stage());
  return f;
}

Fighter fighter(Player& player, const Stranger& who, int side) {
  auto f = fighter(player, who.cardID, side * who.slot, strengthOf(player.world.tables, who));
  f.card.set_cardlevel(who.level);
  f.card.set_cardcolor(who.quality);
  f.card.set_nuqi(who.rage);
  f.card.set_stage(who.stage);
  if (!who.who.empty()) f.who = who.who;
  return f;
}

// A line-up that was never made is the usual one, and that at least somebody. With allies it is what it is.
std::vector<Fighter> crew(Player& player, int lineup, bool hasAllies) {
  std::vector<Fighter> crew;
  auto& cards = player.of<CardBagQueryResultMessage>().cards();
  for (int type : {lineup, 1}) {
    for (auto& card : cards)
      if (int slot = type <= card.cardpos_size() ? card.cardpos(type - 1) : 0)
        crew.push_back(fighter(player, card, slot));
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
  if (std::ranges::none_of(all, &Fighter::own)) throw Refused{"阵容里没有能上场的英雄"};
  Fight fight(std::move(all), uint32_t(++player.number("fights")));
  auto& record = player.of<FightRecordResult>() = fight.run(rules.rounds);
  for (auto& f : fight.all()) keep(player, f, nameOf(f));
  if (!rules.enemies.empty() && won(record)) heal(player, rules.enemies);  // the next one is a new one
  return record;
}

}  // namespace

std::vector<Stranger> enemiesOf(Row stage, int wave, const std::string& weekday) {
  std::vector<Stranger> enemies;
  const Row all = stage.rows("monsters");  // one list, or one for each weekday
  const Row monsters = all.has("all") ? all["all"] : all.has(weekday) ? all[weekday] : all;
  for (const Row row : monsters)
    if (row.num("stage") == wave)
      enemies.push_back(
          {int(row.num("monsterID")), int(row.num("pos")), int(row.num("monsterLevel")), int(row.num("monsterColor"))});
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
  return Fight(std::move(all), number).run(FightRules{}.rounds);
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

}  // namespace practice
