#include "fighter.h"
#include "thing_ids.h"

// Cards act by speed. A plain attack hits who stands opposite and brings rage; at five the great skill does what the
// card's columns say: whom it reaches, with how much of the attack, and which state it may leave behind. Passive skills
// change all of it by percents, and add a few deeds of their own.
namespace practice {
namespace {

using namespace netmessage::fight_pb;

constexpr int kMostWounds = 10;
constexpr int kPatience = 8, kHarder = 25;  // after so many rounds each strikes so many percent harder than the last
constexpr double kCritical = 0.15, kDodge = 0.06, kState = 0.5;

constexpr Skill kPlain;
using Fighters = std::vector<Fighter*>;

class Fight {
 public:
  Fight(std::vector<Fighter>& all, uint32_t seed) : all_(all), random_(seed) {}

  FightRecordResult run(int rounds) {
    for (auto& f : all_) *(f.own() ? record_.add_selfcardinfo() : record_.add_othercardinfo()) = f.card;
    for (int n = 1; n <= rounds && bothStand(); ++n) {
      round_ = record_.add_hurtround();
      round_->set_round(n);
      auto order = side([](auto&) { return true; });
      std::ranges::stable_sort(order, std::greater(), [this](auto* f) { return pace(*f); });
      for (auto* fighter : order)
        if (bothStand()) turn(*fighter);
    }
    record_.set_winpos(leadIn(all_) > 0);
    for (auto& f : all_) {
      auto& total = *(f.own() ? record_.add_selfdpsrecord() : record_.add_otherdpsrecord());
      total.set_cardpos(f.card.pos());
      total.set_totalhurt(f.damage);
    }
    return std::move(record_);
  }

 private:
  bool chance(double p) { return std::uniform_real_distribution<>()(random_) < p; }

  // By how many percent all passive skills raise one of his values now.
  int more(int Passive::*what, const Fighter& f, const Fighter* against = nullptr) const {
    double sum = 0;
    for (auto& owner : all_)
      if (const int most = owner.passive.*what) sum += most * share(owner, f, against);
    return int(std::lround(sum));
  }
  // How much of the owner's passive skill holds for that fighter: 1 is all of it.
  double share(const Fighter& owner, const Fighter& f, const Fighter* against) const {
    const auto when = owner.passive.when;
    if (when == Passive::ofKin) return owner.alive() && owner.own() == f.own() && owner.race == f.race;
    if (when == Passive::ofBurning) return owner.alive() && owner.own() != f.own() && f.has(burning);
    if (&owner != &f) return 0;
    switch (when) {
      case Passive::firstRound: return round_->round() == 1;
      case Passive::belowHalf: return 2 * f.card.hp() < f.card.hplimit();
      case Passive::inFront: return f.front();
      case Passive::fullOfRage: return f.card.nuqi() >= kRage;
      case Passive::eachRound: return round_->round() - 1;
      case Passive::eachWound: return std::min(f.wounds, kMostWounds);
      case Passive::firstWound: return !f.wounds;
      case Passive::lostLife: return 1 - double(f.card.hp()) / f.card.hplimit();
      case Passive::ofHindered: return against && (against->has(slowed) || against->has(stunned));
      default: return 1;
    }
  }
  static int raised(int64_t value, int percent) { return int(value * (100 + percent) / 100); }
  int pace(const Fighter& f) const {
    return raised(f.strength.speed, more(&Passive::speed, f)) / (f.has(slowed) ? 2 : 1);
  }

  Fighters side(auto wanted) {
    Fighters found;
    for (auto& f : all_)
      if (wanted(f)) found.push_back(&f);
    return found;
  }
  bool bothStand() {
    auto stands = [this](bool own) {
      return std::ranges::any_of(all_, [own](auto& f) { return f.own() == own && (f.alive() || f.passive.lives > 1); });
    };
    return stands(true) && stands(false);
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
  static OneCardHurtMessage& on(HurtDetail& detail, const Fighter& f) {
    auto& hurt = *detail.add_hurt();
    hurt.set_attacked(f.card.pos());
    return hurt;
  }
  void tell(HurtDetail& detail) {
    for (auto& hurt : *detail.mutable_hurt()) at(hurt.attacked()).tell(hurt);
    at(detail.attacker()).tell(detail);
  }
  // Writes down what happens to a card without an attack.
  void alone(Fighter& f, HurtType type, std::initializer_list<int> values) {
    auto& detail = cast(kStandInSkill, 0, f, false);
    add(on(detail, f), type, values);
    tell(detail);
  }

  void turn(Fighter& f) {
    if (!f.alive() && f.passive.lives > 1) {
      --f.passive.lives;
      f.card.set_hp(f.card.hplimit() / 3);
      return alone(f, fuhuo, {});
    }
    if (!f.alive()) return;
    const bool idle = f.has(stunned) || f.has(charmed);
    if (const int healed = heal(f, f.passive.recovers)) alone(f, zhiliao, {healed});
    for (int state : {poisoned, burning}) {
      if (!f.has(state)) continue;
      auto& detail = cast(kStandInSkill, 0, f, false);
      wound(on(detail, f), shanghai, f, raised(f.card.hplimit() / 20, more(&Passive::lasting, f)));
      tell(detail);
    }
    if (!f.alive()) return;
    for (auto [state, left] : std::map(f.states)) {
      if (--f.states[state] > 0) continue;
      f.states.erase(state);
      alone(f, zhuangtai_clear, {state});
    }
    if (idle) return;
    const bool great = f.card.nuqi() >= kRage;
    const auto struck = targets(f, great ? f.skill : kPlain);
    if (struck.empty()) return;  // everybody who could be hit is down; some will get up again
    auto& detail = cast(f.card.skillid(), great, f);
    for (auto* target : struck) hit(f, *target, great, on(detail, *target));
    f.card.set_nuqi(great ? 0 : f.card.nuqi() + 1);
    tell(detail);
    if (f.passive.cheers) cheer(f);
  }

  void cheer(const Fighter& f) {
    const auto beside = side([&](auto& other) {
      return other.alive() && other.own() == f.own() && other.card.nuqi() < kRage &&
             std::abs(other.column() - f.column()) + (other.front() != f.front()) == 1;
    });
    if (beside.empty()) return;
    auto& detail = cast(kStandInSkill, 0, f, false);
    for (auto* other : beside) {
      other->card.set_nuqi(std::min(kRage, other->card.nuqi() + f.passive.cheers));
      add(on(detail, *other), nuqi, {f.passive.cheers});
    }
    tell(detail);
  }

  Fighter& at(int slot) {
    return **side([slot](auto& f) { return f.card.pos() == slot; }).begin();
  }

  Fighters targets(const Fighter& f, const Skill& skill) {
    auto all = side([&](auto& other) { return other.alive() && (other.own() == f.own()) == skill.helps(); });
    if (all.empty() || skill.aim == Aim::all || skill.aim == Aim::crew) return all;
    if (skill.aim == Aim::weakest)
      return {*std::min_element(all.begin(), all.end(), [](auto* a, auto* b) { return a->card.hp() < b->card.hp(); })};
    if (skill.aim == Aim::three) {
      std::shuffle(all.begin(), all.end(), random_);
      all.resize(std::min<size_t>(all.size(), 3));
      return all;
    }
    // Finds whom he meets opposite, the front row first.
    auto far = [&](auto* other) { return (other->front() ? 0 : 10) + std::abs(2 - f.column() - other->column()); };
    auto* first = *std::min_element(all.begin(), all.end(), [&](auto* a, auto* b) { return far(a) < far(b); });
    std::erase_if(all, [&](auto* other) {
      if (skill.aim == Aim::row) return other->front() != first->front();
      if (skill.aim == Aim::column) return other->column() != first->column();
      return other != first;
    });
    return all;
  }

  // Gives him back so many percent of his health, and returns how much that was.
  static int heal(Fighter& f, int percent) {
    const int before = f.card.hp();
    f.card.set_hp(int(std::min<int64_t>(f.card.hplimit(), before + int64_t(f.card.hplimit()) * percent / 100)));
    return f.card.hp() - before;
  }

  // Writes down how a blow hits him, and returns the damage.
  int wound(OneCardHurtMessage& hurt, HurtType type, Fighter& f, int amount) {
    amount = std::max(1, raised(amount, more(&Passive::suffered, f)));
    ++f.wounds;
    const bool saved = amount >= f.card.hp() && (f.passive.clings || f.passive.repairs);
    if (saved) amount = f.card.hp() - 1;
    f.card.set_hp(std::max(0, f.card.hp() - amount));
    if (!f.alive()) f.states.clear();
    if (type == shanghai_hukan) add(hurt, type, {amount / 3, amount / 3, amount - amount / 3 * 2});
    else add(hurt, type, {amount});
    if (!saved) return amount;
    f.passive.clings = false;
    if (const int healed = heal(f, std::exchange(f.passive.repairs, 0))) add(hurt, zhiliao, {healed});
    return amount;
  }

  void leave(OneCardHurtMessage& hurt, Fighter& target, int state, double probability) {
    if (!state || target.has(state) || target.passive.immune == state || !chance(probability)) return;
    target.states[state] = 2;
    add(hurt, zhuangtai_set, {state});
  }

  int attackOf(const Fighter& f, const Skill& skill) {
    const int attack = raised(f.strength.attack, more(&Passive::attack, f));
    return int(int64_t(attack) * skill.power / 100 * std::uniform_real_distribution<>(0.9, 1.1)(random_));
  }

  bool dodges(const Fighter& target, const Fighter& f) {
    const bool bows = f.woman && target.passive.toWomen;
    const int dodge = target.strength.dodge + (bows ? target.passive.toWomen : more(&Passive::dodge, target));
    return chance(std::clamp(kDodge + (dodge - f.strength.hit - more(&Passive::hit, f)) / 100.0, 0.0, 0.6));
  }

  // The damage of a blow that hits.
  int blow(const Fighter& f, const Fighter& target, int attack, bool great, bool critical) const {
    const int defence = raised(target.strength.defence, more(&Passive::defence, target));
    // Armour helps less against stronger attacks, so that fights take equally long at all levels.
    const int firm = std::max(100, f.strength.attack / 4);
    const int64_t reaches = int64_t(attack) * (critical ? 3 : 2) / 2 * firm;
    int amount = int(reaches / (firm + defence / (target.has(sundered) ? 2 : 1)));
    amount = std::max(1, amount) + (great ? f.strength.skillHurt : f.strength.plainHurt);
    if (critical) amount += f.strength.criticalHurt;
    const int harder = kHarder * std::max(0, round_->round() - kPatience);
    return raised(amount, more(&Passive::damage, f, &target) + (great ? more(&Passive::skill, f) : 0) + harder);
  }

  void hit(Fighter& f, Fighter& target, bool great, OneCardHurtMessage& hurt) {
    const Skill& skill = great ? f.skill : kPlain;
    int amount = attackOf(f, skill);
    if (skill.helps()) {
      amount = raised(amount, more(&Passive::healing, f));
      target.card.set_hp(std::min(target.card.hplimit(), target.card.hp() + amount));
      return add(hurt, zhiliao, {amount});
    }
    if (dodges(target, f)) return add(hurt, shanbi, {});
    const int luck = f.strength.critical + more(&Passive::critical, f) - target.strength.steady;
    const bool critical = chance(std::clamp(kCritical + luck / 100.0, 0.0, 0.9));
    const bool duel = skill.duel;
    amount = blow(f, target, amount, great, critical);
    amount = wound(hurt, duel ? shanghai_hukan : critical ? baoji : shanghai, target, amount);
    if (duel) {
      hurt.mutable_hurtresult(0)->add_reserve(target.strength.attack / 2);
      f.card.set_hp(std::max(1, f.card.hp() - target.strength.attack / 2));
    }
    f.damage += amount;
    f.card.set_hp(std::min(f.card.hplimit(), f.card.hp() + int(int64_t(amount) * f.strength.drain / 100)));
    target.card.set_nuqi(std::min(kRage, target.card.nuqi() + 1));
    if (!target.alive()) return;
    if (critical && great) {
      target.card.set_nuqi(std::max(0, target.card.nuqi() - 2));
      add(hurt, nuqi, {-2});
    }
    leave(hurt, target, skill.state, kState);
    if (!great || !f.passive.plain) leave(hurt, target, f.passive.leaves, f.passive.chance / 100.0);
  }

  std::vector<Fighter>& all_;
  std::mt19937 random_;
  FightRecordResult record_;
  HurtRound* round_ = nullptr;
};

}  // namespace

int64_t leadIn(const std::vector<Fighter>& all) {
  int64_t lead = 0;
  for (auto& f : all) lead += f.own() ? f.card.hp() : -f.card.hp();
  return lead;
}

FightRecordResult fightOut(std::vector<Fighter>& all, int rounds, uint32_t number) {
  return Fight(all, number).run(rounds);
}

}  // namespace practice
