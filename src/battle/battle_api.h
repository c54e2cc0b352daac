// Where the fight's driver and the casts it plays meet. A cast shows one recorded attack; it decides nothing. At its
// end every card it touched has exactly the recorded rage, hit points and maximum.
#pragma once
#include "node.h"
#include "record.h"
#include "table.h"

enum CardActionType {
  kCardActionType_NormalSkill = 1,
  kCardActionType_BeAttacked = 2,
  kCardActionType_Attack = 3,
  kCardActionType_Move = 4,
  kCardActionType_Dead = 5,
  kCardActionType_Jinzhan = 6,
  kCardActionType_Big = 12,
  kCardActionType_FaceBack = 13,
  kCardActionType_GoBack = 17,
  kCardActionType_Shanbi = 18,
  kCardActionType_GoldFrame = 100,
  kCardActionType_Scale = 101,
};

// A card on the field, as casts use it. Its node stands in the field's card layer, in screen units.
class BattleCard {
 public:
  virtual ~BattleCard() = default;
  virtual Node& node() = 0;
  virtual int slot() const = 0;
  bool own() const { return slot() > 0; }
  virtual const FightCard& info() const = 0;
  virtual bool dead() const = 0;

  // One of the card's own animations; `done` at its end. `keep`: it isn't waited for.
  virtual void playStudioAction(int kind, std::function<void()> done = {}, bool keep = false) = 0;
  virtual bool isOver() const = 0;  // no animation is waited for
  virtual void setRage(int rage) = 0;
  virtual void setHP(int hp) = 0;  // 0: the card dies
  virtual void setMaxHP(int hp) = 0;
  virtual void loseHP(int amount) = 0;  // a negative amount heals; the picture only, until setHP
  virtual void loseRage(int amount) = 0;
  virtual bool addBuff(int buff) = 0;     // false: it was there
  virtual void removeBuff(int buff) = 0;  // 0: all
  virtual void setCardPeoVisible(bool on) = 0;
  virtual void setBloodVisible(bool on) = 0;
  virtual std::shared_ptr<void> hold() = 0;  // keeps the object valid for a callback
  int trip = 0;                              // the node's action that takes it to an enemy and home again
};

class Battlefield {
 public:
  virtual ~Battlefield() = default;
  virtual Node& layerTop() = 0;                       // above the cards; emptied at each cast's end
  virtual Node& layerChara() = 0;                     // the cards' own
  virtual Point getCardPosition(int slot) const = 0;  // a slot's place, whether or not a card stands there
  virtual BattleCard* cardAt(int slot) const = 0;     // the last living one
  virtual void moveCardToTopLayer(BattleCard& card, int z = 1) = 0;
  virtual void recoverCardLayer(BattleCard& card) = 0;
  virtual void shake() = 0;
  virtual void hurry(bool on) = 0;  // half as fast again, whatever speed the player chooses
};

struct CastArgs {
  Row row;                           // of clientSkillConfig
  bool show = true;                  // the record's flag: an attack that is shown in full
  bool raise = true;                 // the attacker comes to the top layer
  BattleCard* attacker = nullptr;    // may be absent
  std::vector<BattleCard*> targets;  // in the record's order; the other lists follow it
  std::vector<std::vector<HurtResult>> hurts;
  CardState after;
  std::vector<CardState> targetAfter;
};

// Gives every card the rage, hit points and maximum that the record says. `attackerWins` decides which of its two
// states a card gets that is both attacker and target.
void writeStates(const CastArgs& args, bool attackerWins);

class SkillPlayer {
 public:
  virtual ~SkillPlayer() = default;
  virtual void run(std::function<void()> onOver) = 0;  // calls onOver exactly once, any time, also before it returns
  virtual void abort() = 0;                            // silent: no states, no signal
};

// The player for a cast; the driver keeps it until its end has returned.
std::unique_ptr<SkillPlayer> createSkill(Battlefield& field, CastArgs args);
