// Plays one recorded attack: the intro, what the attacker does, what flies, and what each hit does to its target.
#pragma once
#include "cast_layer.h"
#include "moves.h"

// What families of casts do differently.
struct CastFamily {
  std::vector<int> actions;     // of the attacker's whole card; other numbers are movements inside the card
  bool usual = true;            // damage is spread over many hits, and nobody waits for the hit cards
  bool attacks = true;          // false: only the targets are seen
  bool lightFollows = true;     // the light around the attacker comes after an action; false: beside it
  bool buffFirst = false;       // a state for the enemies, then the attack
  bool silent = false;          // nothing is heard of it
  bool everyoneReacts = false;  // to a hit, also the own side
  bool shakesAttacker = false;  // the field shakes also when the attacker is hit
  int move = 0;                 // in place of the row's; -1: nothing flies
  int ownLight = 0;             // on the own side, which has none otherwise
};

// What a skill does that its other columns can't say: the column `special` does. Tables without that column mean it by
// the ids of their skills.
enum class Special {
  none,
  heal,     // the own side reacts to it as enemies do to a blow
  support,  // the same, but only if the attack is shown in full
  cleanse,  // as support, and who has no result loses a state
  chain,    // its results follow each other, however often it hits
  plane,
  mark,  // its state comes before the attack
  duel,
  aim,  // what covers the field stands over whom it hits
  self  // or over the attacker
};
Special specialOf(const Row& skill);
moves::Shot::Over whomItCovers(const Row& skill, int attacker);  // the attacker's card id

enum class CastKind { clearState, fallback, cross, plane, buffFirst, duel, usual };
CastKind castKind(const CastArgs& args);

class Cast final : public SkillPlayer {
 public:
  // `strike`: part of a duel, which writes the record's numbers itself.
  enum Part : bool { whole, strike };
  Cast(Battlefield& field, CastArgs args, const CastFamily& family, Part part = whole);
  void run(std::function<void()> onOver) override;
  void abort() override;

 private:
  struct Shown {
    HurtResult result;
    bool started = false, over = false;
  };
  struct Target {
    BattleCard* card;
    bool friendly, reacts, lit;
    std::vector<Shown> results;
    size_t hits = 0;
    bool chained = true;  // a result's end starts the next one
    bool many = false;    // hits within a moment
    bool marked = false;  // by this cast, before it attacks
    std::shared_ptr<Node> light;
  };
  void prepareTargets();
  void begin();
  void unmark();
  void attack();
  void lightAttacker();
  void launch();
  void hit(Target& target);
  void start(Target& target, size_t result);
  void playSound(const char* which) const;
  void attackSound();
  void arrived(const moves::Step& hit, Point at);
  void hitAll();
  void landed();
  void shake();
  void check();
  void finish();
  moves::Shot shot(const EffectLook& thrown) const;

  CastLayer layer_;
  const CastArgs args_;
  const CastFamily& family_;
  const Part part_;
  const int move_;  // 0: nothing flies, and all are hit at once
  std::vector<Target> targets_;
  std::vector<BattleCard*> awaited_;  // until their movement is over
  bool flying_ = false, sounded_ = false, over_ = false;
  std::function<void()> onOver_;
};
