/*
 * Chooses which action follows which. switchToAC() drops the old action, listens to the new one
 * and plays it; when that one announces its end, onStepOver() picks the successor. Events of the
 * fighters, such as a hit or a master who starts to move, can break into this sequence, and the
 * destructors take those listeners off again.
 */
#include "fight_ai.h"

#include "clock.h"

namespace legacy {

void AIBase::switchToAC(ACBase& next) {
  stepOver_.stop();
  if (crtAC_ && crtAC_->isPlaying()) crtAC_->clear();
  crtAC_ = &next;
  // Connected before play(), because begin() may stop at once, as ACMoveToAttack does when it
  // finds no enemy. Connected later, the AI would miss that end and stand still.
  stepOver_ = next.AIStepOver.connect([this] { onStepOver(); });
  next.play();
}

void startMonsterAI(FightWorld& world, Fighter& monster) {
  if (monster.monsterAI == kMonsterAIChest) return;
  if (monster.isBoss) runWithTarget<SmartMobAI>(world, monster);
  else runWithTarget<CommonMobAI>(world, monster);
}

MobAI::MobAI(FightWorld& world, Fighter& target) : AIBase(world, target) {
  target.events.add(
      "onHit", [this](auto&) { onTargetHit(); }, "MonsterAIHandler1");
  target.events.add(
      "onGetUp", [this](auto&) { onTargetGetUp(); }, "MonsterAIHandler2");
  target.events.add(
      "onHitOver", [this](auto&) { onTargetHitOver(); }, "MonsterAIHandler3");
}
MobAI::~MobAI() {
  target_.events.remove("onHit", "MonsterAIHandler1");
  target_.events.remove("onGetUp", "MonsterAIHandler2");
  target_.events.remove("onHitOver", "MonsterAIHandler3");
}

void CommonMobAI::start() { switchToAC(randomSource().fraction() < 0.5 ? idle_ : attackIdle_); }

void CommonMobAI::onStepOver() {
  const ACBase* now = crtAC();
  // The circle is attack, attackIdle, goAway, idle and attack again.
  switchToAC(now == &attack_ ? attackIdle_ : now == &attackIdle_ ? goAway_ : now == &goAway_ ? idle_ : attack_);
}

bool SmartMobAI::chance(double frequency) {
  // A frequency of 0.3 lets the draws 1 to 300 pass. As draws begin at 1, 0 never passes, and 1
  // always does.
  return randomSource().between(1, 1000) <= 1000 * std::clamp(frequency, 0., 1.);
}

void SmartMobAI::start() {
  interval_ = randomSource().between(2, 10);
  after(randomSource().between(1, 10), [this] { every(0.5, [this] { update(); }); });
  if (target_.batiFlag)
    after(0.5, [this] {
      printAI("新的MASTER清除霸体状态for({})", target_.uid);
      target_.setBatiFlag(false);
    });
  switchToAC(idle_);
}

void SmartMobAI::onStepOver() {
  const bool active = chance(target_.bossActionFrequence), waited = crtAC() == &idle_ || crtAC() == &standbyIdle_;
  if (!waited) return switchToAC(active ? standbyIdle_ : idle_);
  // After a wait comes an attack, five times over; the sixth wait is followed by going away, and
  // the count starts anew.
  if (++steps_ <= 5) return switchToAC(attack_);
  steps_ = 0;
  switchToAC(active ? standbyAway_ : away_);
}

void SmartMobAI::onTargetHit() {
  // clear() doesn't announce an end, so nothing follows by itself: the boss stays without an
  // action until onHitOver or onGetUp chooses one.
  if (crtAC()) crtAC()->clear();
}

void SmartMobAI::update() {
  // Runs every half second. With an interval of 2, the sum has to pass it, so the try comes at the
  // fifth update, with 2.5.
  if ((sinceTry_ += 0.5) > interval_) {
    if (!bati_ && chance(target_.bossBatiFrequence)) {
      printAI("进入霸体状态");
      bati_ = target_.setBatiFlag(true);
    }
    sinceTry_ = 0;
    interval_ = randomSource().between(2, 10);
  }
  // The update that puts the armour on already counts as 0.5, so the fourth one after it reaches
  // 2.5 and takes it off, about two seconds later.
  if (!bati_ || (armoured_ += 0.5) <= 2) return;
  printAI("取消霸体状态");
  bati_ = false;
  armoured_ = 0;
  target_.setBatiFlag(false);
}

PartnerFollowAI::PartnerFollowAI(FightWorld& world, Fighter& target, Fighter& master)
    : AIBase(world, target), master_(master), follow_(make<PACFollow>(master)), idle_(make<PACIdle>(master)) {
  master.events.add(
      "startMoving",
      [this](auto&) {
        // A follow already under way isn't started over.
        if (crtAC() == &follow_) return;
        printAI("玩家开是移动，执行followAC");
        switchToAC(follow_);
      },
      "targetStartMovingHandle");
}

void PartnerFollowAI::onStepOver() {
  if (crtAC() != &follow_) return;
  printAI("追到玩家了，执行idleAC");
  switchToAC(idle_);
}

}  // namespace legacy
