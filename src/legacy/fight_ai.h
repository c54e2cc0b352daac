// Who moves by himself: an AI plays one action after the other and chooses the next when one is over.
//   runWithTarget<CommonMobAI>(world, monster);
#pragma once
#include "fight_actions.h"

namespace legacy {

// Owns a set of actions and plays one of them at a time. A subclass makes its actions during
// construction, start() plays the first, and onStepOver() is called when the current one is over.
// Only switchToAC() sets crtAC_, so it stays null in an AI that plays its action directly.
class AIBase : protected Owner {
 public:
  AIBase(FightWorld& world, Fighter& target) : world_(world), target_(target) {}
  virtual void start() = 0;
  ACBase* crtAC() const { return crtAC_; }

 protected:
  // The reference stays valid for the AI's whole life: each action lives on the heap, and a
  // growing acs_ moves only the pointers.
  template <class T, class... A> T& make(A&&... args) {
    auto ac = std::make_unique<T>(world_, target_, std::forward<A>(args)...);
    T& made = *ac;
    acs_.push_back(std::move(ac));
    return made;
  }
  void switchToAC(ACBase& next);
  virtual void onStepOver() {}
  FightWorld& world_;
  Fighter& target_;

 private:
  std::vector<std::unique_ptr<ACBase>> acs_;
  ACBase* crtAC_ = nullptr;
  Connection stepOver_;
};

// The fighter's AI before it ends.
template <class T, class... A> T& runWithTarget(FightWorld& world, Fighter& target, A&&... args) {
  // The old AI has to go first. MobAI's destructor takes listeners off by name and tag, and the
  // tags are the same for each monster AI, so in the other order it would take off those of the
  // new one.
  target.ai.reset();
  auto ai = std::make_shared<T>(world, target, std::forward<A>(args)...);
  // The fighter shares ownership from here on, and the local pointer keeps the AI alive until
  // start() has returned.
  target.ai = ai;
  ai->start();
  return *ai;
}

// Turns three events of the fighter into virtual hooks, which are empty here so that a subclass
// overrides just those it needs.
class MobAI : public AIBase {
 public:
  MobAI(FightWorld& world, Fighter& target);
  ~MobAI() override;

 protected:
  virtual void onTargetHit() {}
  virtual void onTargetGetUp() {}
  virtual void onTargetHitOver() {}
};

class CommonMobAI final : public MobAI {
 public:
  using MobAI::MobAI;
  void start() override;

 private:
  void onStepOver() override;
  void onTargetHit() override { attackNow(); }
  void onTargetGetUp() override { attackNow(); }
  void onTargetHitOver() override { attackNow(); }
  void attackNow() {
    // An attack that is already the current action isn't begun again by a further hit.
    if (crtAC() != &attack_) switchToAC(attack_);
  }
  // The base is complete before these initialisers run, so make() can already use acs_ and
  // target_. The two idles are objects of their own because onStepOver() tells by address which
  // one has ended.
  ACBase &attack_ = make<ACMoveToAttack>(), &attackIdle_ = make<ACIdle>(target_.idleDuration),
         &goAway_ = make<ACGoAway>(), &idle_ = make<ACIdle>(target_.idleDuration);
};

// A boss, who also puts on super armour from time to time.
class SmartMobAI final : public MobAI {
 public:
  using MobAI::MobAI;
  void start() override;

 private:
  void onStepOver() override;
  void onTargetHit() override;
  void onTargetGetUp() override { switchToAC(now_); }
  // crtAC() is still the action that the hit cut short, so the choice is made as if it had ended:
  // after an idle comes an attack, after an attack an idle.
  void onTargetHitOver() override { onStepOver(); }
  void update();
  static bool chance(double frequency);
  ACBase &attack_ = make<ACMoveToAttack>(), &now_ = make<ACImmediatelyAttack>(), &standbyAway_ = make<ACGoAway>(),
         &away_ = make<ACGoAway>(), &standbyIdle_ = make<ACIdleStandby>(target_.idleDuration),
         &idle_ = make<ACIdle>(target_.idleDuration);
  int steps_ = 0;
  double sinceTry_ = 0, armoured_ = 0;
  bool bati_ = false;               // it has put it on itself
  inline static int interval_ = 2;  // seconds between tries, of all bosses
};

// Alternates between attack and retreat for as long as it lives; the end of one starts the other.
class PartnerFightAI final : public AIBase {
 public:
  PartnerFightAI(FightWorld& world, Fighter& target, Fighter& master)
      : AIBase(world, target), attack_(make<PACMoveToAttack>(master)), retreat_(make<PACRetreat>(master)) {}
  void start() override { switchToAC(attack_); }

 private:
  void onStepOver() override { switchToAC(crtAC() == &attack_ ? retreat_ : attack_); }
  ACBase &attack_, &retreat_;
};

// The master has to outlive this AI, because the destructor still reaches for the master's events.
class PartnerFollowAI final : public AIBase {
 public:
  PartnerFollowAI(FightWorld& world, Fighter& target, Fighter& master);
  ~PartnerFollowAI() override { master_.events.remove("startMoving", "targetStartMovingHandle"); }
  void start() override { switchToAC(follow_); }

 private:
  void onStepOver() override;
  Fighter& master_;
  ACBase &follow_, &idle_;
};

// Its one action has no end of its own, so it is played directly and its AIStepOver isn't listened
// to. Destroying the AI clears it.
class PlayerAutoAI final : public AIBase {
 public:
  PlayerAutoAI(FightWorld& world, Fighter& target, const Fighters& enemies, SkillTickHandler& skills)
      : AIBase(world, target), attack_(make<XACAutoAttackPlayer>(enemies, skills)) {}
  void start() override {
    printAI("自动攻击开始");
    attack_.play();
  }

 private:
  ACBase& attack_;
};
// Works like PlayerAutoAI, but with the base action, which doesn't dodge bosses.
class PlayerPVPAI final : public AIBase {
 public:
  PlayerPVPAI(FightWorld& world, Fighter& target, const Fighters& enemies, SkillTickHandler& skills)
      : AIBase(world, target), attack_(make<XACAttackPlayer>(enemies, skills)) {}
  void start() override { attack_.play(); }

 private:
  ACBase& attack_;
};

}  // namespace legacy
