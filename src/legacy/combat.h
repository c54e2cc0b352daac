// Who may strike and who reacts, and what one attack does to all that it reaches.
#pragma once
#include "fighter.h"

namespace legacy {

namespace BattleParams {
inline constexpr double DOWN_PROTECTION_TIME = 2, DAMAGE_Y_THRESHOLD = 80, DEFAULT_HIT_DELAY = 0.08,
                        CUSTOM_COMBO_TIMEOUT = 0.4, HURT_FLY_PROTECTION_COUNT = 20, AUTO_PK_MAX_HP_SCALE = 10;
inline double getDamageYThreshold(const Fighter& one) {
  return one.isWorldBoss ? DAMAGE_Y_THRESHOLD * 2 : DAMAGE_Y_THRESHOLD;
}
}  // namespace BattleParams
namespace PhysicParams {
inline constexpr double GRAVITY_ACC = 2000, JUMP_SPEED = 800, MOVE_SPEED = 400, MOVE_STOP_THREASHOLD = 100 / MOVE_SPEED;
}  // namespace PhysicParams

class AttackHandler {
 public:
  explicit AttackHandler(const FightWorld& world) : world_(world) {}
  void init(Fighter& character) { character_ = &character; }
  bool isInit() const { return character_ != nullptr; }
  bool isAttacking() const { return character_ && isPlayerAttacking(*character_); }
  bool canAttack() const { return character_ && canPlayerAttack(*character_); }
  bool canBeAttack() const { return character_ && canPlayerBeAttack(*character_); }
  void onAtkBtnDown();
  void onAtkBtnUp();

  static bool isPlayerAttacking(const Fighter& one);
  static bool canPlayerAttack(const Fighter& one) { return CanStance2Attack(one.stance) && one.currentSkill.empty(); }
  bool canPlayerBeAttack(const Fighter& one) const;
  static bool canBeDamage(const Fighter& one) { return !one.isDead && !one.isInProtection; }  // of any kind
  static bool isMonsterAttacking(const Fighter& one) { return one.combo.has_value(); }
  static bool canMonsterMove(const Fighter& one);
  static bool canMonsterAttack(const Fighter& one);
  bool canMonsterBeAttack(const Fighter& one) const;
  // Whether a hit makes it react. One that doesn't is hurt all the same.
  bool reacts(const Fighter& one) const {
    return one.spriteType == kSprite_character ? canPlayerBeAttack(one) : canMonsterBeAttack(one);
  }

 private:
  const FightWorld& world_;
  Fighter* character_ = nullptr;
};

struct Damage {
  int value = 0;
  bool critical = false;
};
Damage calculateDamage(const Fighter& attacker, const Fighter& defender, std::string_view skill, int skillLevel,
                       const FightWorld& world);

// The target of a hit, and all that follows from it.
struct Hit {
  int damage = 0;
  bool critical = false;
  int stance = kStance_none;  // none: it keeps its own
  double delay = 0;
  HitType type = HIT_TYPE_NONE;
  int direction = 1;
  HitData data;
};

struct Attack {
  Fighter* attacker = nullptr;
  std::string skill{kCommonAttackSkillId};
  int skillLevel = 1;
  HitType type = HIT_TYPE_NONE;
  int stance = kStance_hurt;
  double delay = BattleParams::DEFAULT_HIT_DELAY;
  HitData data;
  bool ignoreIfDown = false;
  Fighter* source = nullptr;  // what stands in for the attacker: something thrown
  std::optional<Rect> rect;   // the attacker's own box
  std::string effect;
  bool effectOnce = false;  // for the whole attack, not on each target
  int hits = 1;
};

class HitSyncHandler;
class ComboText;

class DamageHandler {
 public:
  DamageHandler(FightWorld& world, AttackHandler& attacks, HitSyncHandler& hits, ComboText* combo = nullptr)
      : world_(world), attacks_(attacks), hits_(hits), combo_(combo) {}
  void init() { hurts_ = kills_ = 0; }
  void clear() { init(); }
  int playerHurtCount() const { return hurts_; }
  int monsterKilledCount() const { return kills_; }
  void addMonsterKilledCount() { ++kills_; }

  static Fighters getSpritesInRect(const Fighter& attacker, const Fighters& all, const Rect& rect, double groundY);
  int someoneAttack(const Attack& attack);  // how many it has reached

 private:
  Hit hitOn(const Attack& attack, const Fighter& target, int direction) const;
  void giveRage(const Attack& attack, const Fighters& reached);
  FightWorld& world_;
  AttackHandler& attacks_;
  HitSyncHandler& hits_;
  ComboText* combo_;
  int hurts_ = 0, kills_ = 0;
};

}  // namespace legacy
