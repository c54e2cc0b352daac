// Who stands in a fight: what the tables say that he does, and how he is at the moment.
#pragma once
#include "captains.h"
#include "fight.pb.h"
#include "strength.h"
#include "zhenrong_fwd.h"

namespace practice {

constexpr int kRage = 5;  // that a great skill takes

enum Ailment { poisoned = 2, stunned = 3, burning = 4, slowed = 5, charmed = 6, sundered = 14 };
enum class Aim { one = 1, row, column, three, all, weakest, crew };  // the last two help the own side
struct Skill {
  Aim aim = Aim::one;
  int power = 100;  // percent of the attack
  int state = 0;    // that it may leave behind
  bool duel = false;  // each gets something back
  bool helps() const { return aim >= Aim::weakest; }
};

// A skill that works by itself. `When` has the order of CASES in tools/world/passives.py.
struct Passive {
  enum When {
    always,
    firstRound,
    belowHalf,
    inFront,
    fullOfRage,
    eachRound,
    eachWound,
    firstWound,
    lostLife,
    ofKin,       // of everybody of his race
    ofBurning,   // of burning enemies, whoever strikes them
    ofHindered,  // against those who are slowed or stunned
  } when = always;
  int attack = 0, defence = 0, speed = 0, hit = 0, dodge = 0, critical = 0;  // more of it, in percent, as the next ones
  int skill = 0, damage = 0, healing = 0;                                    // of what he deals
  int suffered = 0, lasting = 0;  // of what he takes: all of it, and what poison and fire do
  int toWomen = 0;                // his dodge, if it differs
  int chance = 0, leaves = 0;     // that a blow leaves this state behind
  bool plain = false;             // only his plain ones do
  int immune = 0;                 // to this state
  int recovers = 0;               // of his health, each round
  int cheers = 0;                 // rage for who stands beside him
  int lives = 1;
  bool clings = false;  // to his last drop of blood, once
  int repairs = 0;      // the same, and gets back so much of his health
};

struct Fighter {
  CardInFightItem card;
  Strength strength;
  Skill skill;
  Passive passive;
  int race = 0;
  bool woman = false;
  std::string who;                 // his wounds are kept under this
  std::map<int, int> states = {};  // and the rounds that they still last
  int wounds = 0;
  int64_t damage = 0;  // that he has done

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

Passive passiveOf(const Row& row);
Fighter fighter(Player& player, const OneCardItem& card, int slot);
Fighter fighter(Player& player, const Stranger& who, int side);  // 1: the player's, -1: the enemy's

int64_t leadIn(const std::vector<Fighter>& all);  // how much more health the player's side has left

// Fights, and leaves the fighters as they are at the end. The side with more health left wins, also when the rounds are
// over. The same number makes the same fight.
FightRecordResult fightOut(std::vector<Fighter>& all, int rounds, uint32_t number);

}  // namespace practice
