/*
 * Decides who may strike or be shaken by a blow, and works out what an attack does. The attack
 * button drives the one character given to AttackHandler::init. An attack enters at someoneAttack,
 * which gathers the targets in its box, has hitOn roll the damage and choose the reaction for
 * each, and queues the results with the HitSyncHandler. They are sent together after the last
 * target, and then rage, combo and hurt counts follow. Health isn't changed here.
 */
#include "combat.h"

#include "clock.h"
#include "fight_score.h"
#include "fight_sync.h"
#include "log.h"

namespace legacy {

void AttackHandler::onAtkBtnDown() {
  // A running combo takes further presses even when canAttack() would refuse a new one.
  if (character_ && (character_->comboAttacking || canAttack())) character_->performCombo(true);
}
void AttackHandler::onAtkBtnUp() {
  if (character_) character_->stopCombo();
}

bool AttackHandler::isPlayerAttacking(const Fighter& one) {
  // A fighter with a sync receiver is judged by its combo alone; the others by their combo flag or
  // a skill in progress.
  return one.syncReceiver() ? one.combo.has_value() : one.comboAttacking || !one.currentSkill.empty();
}

bool AttackHandler::canPlayerBeAttack(const Fighter& one) const {
  // A skill under way keeps the player from reacting, except one whose id starts with J. In auto
  // PK nothing makes him react.
  return !world_.isAutoPK && (one.currentSkill.empty() || one.currentSkill.starts_with('J'));
}

bool AttackHandler::canMonsterMove(const Fighter& one) {
  return !one.isDead && CanStance2Run(one.stance) && !isMonsterAttacking(one) && !one.isInTheAir();
}

bool AttackHandler::canMonsterAttack(const Fighter& one) {
  const bool can = !one.isDead && CanStance2Attack(one.stance) && !isMonsterAttacking(one) && !one.isInTheAir();
  if (!can) print("canMonsterAttack {} {} {} {}", one.isDead, one.stance, isMonsterAttacking(one), one.isInTheAir());
  return can;
}

bool AttackHandler::canMonsterBeAttack(const Fighter& one) const {
  if (one.spriteType == kSprite_partner && (world_.isAutoPK || isMonsterAttacking(one))) return false;
  if (one.spriteType == kSprite_partner) return true;
  if (one.isWorldBoss || one.batiFlag) return false;
  // The order matters: combo is read only after isMonsterAttacking() has found one. A monster in
  // an ordinary combo, with an empty skillId, can be interrupted; a boss in a combo, or a monster
  // using a skill, can't.
  return !isMonsterAttacking(one) || !(one.isBoss || !one.combo->skillId.empty());
}

// Ratio times attack is weakened by defence, then the flat sunder values are applied. With ratio
// 2, attack 1000 and defence 4000 this gives 2000 / 2 = 1000; sunder defence 100 and sunder attack
// 50 make it 950 before the random part.
Damage calculateDamage(const Fighter& a, const Fighter& d, std::string_view skill, int level, const FightWorld& world) {
  const FightInfo &from = a.fightInfo, &to = d.fightInfo;
  const bool isSkill = !skill.empty() && skill != kCommonAttackSkillId;
  double ratio = 1;
  // A monster's own factor comes first, so the skill table isn't asked for it. For others
  // attackValue 1500, addAttackValue 100 and level 5 give 2000 / 1000 = 2, and a skill without a
  // row keeps 1.
  if (a.spriteType == kSprite_monster) ratio = a.damageFactor.value_or(1);
  else if (const auto row = world.skills.find(skill); isSkill && row != world.skills.end())
    ratio = (row->second.attackValue + row->second.addAttackValue * level) / 1000;

  const bool critical = randomSource().fraction() < from.crit / 10000 * (1 - to.deduct_crit / 10000);
  // A critical hit at least doubles the ratio when crit_value isn't negative; crit_value 100 makes
  // it threefold.
  if (critical) ratio *= 2 + from.crit_value / 100;
  const double attack = (isSkill ? from.skill_attack : from.physical_attack) * (a.isPlayer ? world.myDamageFactor : 1),
               defence = isSkill ? to.skill_defense : to.physical_defense;
  const double damage = ratio * attack / (1 + defence / 4000) - to.sunder_armor_defense + from.sunder_armor_attack;
  // However strong the defence, 1 is left before the world's factor, and rounding up again keeps a
  // small positive factor from making it 0.
  const double hurt = std::max(1., std::ceil(damage + randomSource().between(-5, 5)));
  return {int(std::ceil(hurt * world.damageFactor)), critical};
}

// Boxes meet on the ground line of the attack; who stands too far behind or before it isn't reached.
Fighters DamageHandler::getSpritesInRect(const Fighter& attacker, const Fighters& all, const Rect& rect,
                                         double groundY) {
  Fighters reached;
  for (auto* one : all) {
    const double d = groundY - one->location.y;
    // The limit itself is out of reach: with the threshold of 80 a target 79 away counts and one
    // 80 away doesn't. A world boss as attacker reaches twice as far.
    if (std::abs(d) >= BattleParams::getDamageYThreshold(attacker) || !AttackHandler::canBeDamage(*one)) continue;
    Rect box = one->dRectGlobal();
    // Moves the box onto the attack's ground line, so depth isn't taken for height. For a ground
    // line at 300 and a target at 240 it shifts by 60.
    box.y += float(d);
    const Rect common = box.intersection(rect);
    if (common.width > 0 && common.height > 0) reached.push_back(one);
  }
  return reached;
}

Hit DamageHandler::hitOn(const Attack& attack, const Fighter& target, int direction) const {
  Hit hit{.delay = attack.delay, .direction = direction};
  const std::string skill = attack.attacker->isBoss ? "boss" : attack.skill;  // whatever a boss does is a skill
  for (int i = 0; i < attack.hits; ++i) {
    const Damage one = calculateDamage(*attack.attacker, target, skill, attack.skillLevel, world_);
    hit.damage += one.value;
    hit.critical = one.critical;
  }
  const bool lies = attack.ignoreIfDown && target.stance == kStance_down01;
  // Leaving here keeps the damage but no stance or type, so the target is hurt without being
  // moved.
  if (!attacks_.reacts(target) || lies || !attack.attacker->canHurtFly || !target.isMovable) return hit;
  if (attack.type == HIT_TYPE_CHANGE_SPEED_X && target.transform == HIT_TYPE_GRAVITY) return hit;  // it flies already
  hit.stance = attack.stance;
  hit.type = attack.type;
  if (attack.type != HIT_TYPE_NONE) hit.data = attack.data;
  assert((hit.stance != kStance_down01 || hit.type == HIT_TYPE_GRAVITY) && "a hit that knocks down throws up");
  return hit;
}

int DamageHandler::someoneAttack(const Attack& attack) {
  Fighter& attacker = *attack.attacker;
  // Something thrown lends its place, direction and delay, while strength and the default box stay
  // the attacker's.
  Fighter& source = attack.source ? *attack.source : attacker;
  const auto reached = getSpritesInRect(attacker, world_.getEnemiesOf(attacker),
                                        attack.rect.value_or(attacker.aRectGlobal()), source.location.y);
  // A miss ends here: no delay, nothing sent and no rage.
  if (reached.empty()) return 0;
  source.delay(attack.delay);
  const int direction = source.direction;
  for (auto* target : reached) {
    if (!attack.effectOnce || target == reached.front()) world_.showHit(attacker, *target, attack.effect);
    // The effect above is shown in any case; this test concerns just who reports the damage.
    if (hits_.shouldSyncHurtBetween(attacker, *target))
      hits_.reqOneCharaBeHit(*target, hitOn(attack, *target, direction));
  }
  hits_.sendReq();
  giveRage(attack, reached);
  return int(reached.size());
}

// An attack gives rage for each target that it reaches, and being struck twice as much.
void DamageHandler::giveRage(const Attack& attack, const Fighters& reached) {
  // An ordinary attack of 2 hits that reaches 3 targets gives its attacker 6, and a fighter struck
  // by it 4. A skill gives its user nothing here.
  const auto gain = [&](Fighter& one) {
    if (&one == attack.attacker && attack.skill == kCommonAttackSkillId)
      one.setMP(one.MP + double(reached.size()) * attack.hits);
    if (std::ranges::count(reached, &one)) one.setMP(one.MP + 2 * attack.hits);
  };
  if (world_.isAutoPK && world_.pvpTarget) gain(*world_.pvpTarget);
  Fighter* player = world_.player;
  if (!player) return;
  gain(*player);
  // Counts the hits of the attack, however many targets it has reached.
  if (player == attack.attacker && combo_) combo_->add(attack.hits);
  if (!std::ranges::count(reached, player)) return;
  if (attacks_.canBeAttack()) player->onHit();
  // Counts once per attack that reaches the player, even when his skill keeps him from reacting.
  ++hurts_;
}

}  // namespace legacy
