// What an AI lets a fighter do: one action each, from play() until it says that it is over, or is cleared.
#pragma once
#include "combat.h"
#include "scheduler.h"

namespace legacy {

class SkillTickHandler;

class ACBase : protected Owner {
 public:
  ACBase(FightWorld& world, Fighter& target) : world_(world), target_(target) {}
  ~ACBase() override { clear(); }
  void play();
  void stop();  // clears it, and says that it is over
  void clear();
  bool isPlaying() const { return isPlaying_; }
  Signal<> AIStepOver;

 protected:
  virtual void begin() = 0;
  virtual void tick(double) {}
  virtual void ended() {}
  void startTick(double interval);
  void stopTick() { ticks_.stop(); }
  void delayCall(double seconds, std::function<void()> fn);  // dropped if it has been cleared by then
  bool isHere(const Fighter* one) const { return one && std::ranges::count(world_.sprites, one); }
  Fighter* nearest(const Fighters& all, double distance = 100000) const {
    return getNearChara(all, target_.location.point(), distance);
  }
  bool inReach(const Fighter& enemy, double height) const;
  void strike(const Fighter& enemy, bool turns);
  void face(const Fighter& enemy) { target_.direction = target_.location.x < enemy.location.x ? 1 : -1; }
  FightWorld& world_;
  Fighter& target_;

 private:
  Timer ticks_;
  bool isPlaying_ = false;
  int round_ = 0;
};

class ACIdle : public ACBase {
 public:
  ACIdle(FightWorld& world, Fighter& target, double duration) : ACBase(world, target), duration_(duration) {}

 protected:
  void begin() override {
    passed_ = 0;
    startTick(0.1);
  }
  void tick(double dt) override;

 private:
  double duration_, passed_ = 0;
};
class ACIdleStandby final : public ACIdle {  // strikes once if someone comes near
  using ACIdle::ACIdle;
  void begin() override {
    struck_ = false;
    ACIdle::begin();
  }
  void tick(double dt) override;
  bool struck_ = false;
};

class ACMoveToAttack final : public ACBase {
  using ACBase::ACBase;
  void begin() override;
  void tick(double dt) override;
  Point approach() const;
  Fighter* enemy_ = nullptr;
  int side_ = 1;
};
class ACImmediatelyAttack final : public ACBase {
  using ACBase::ACBase;
  void begin() override;
  void tick(double dt) override;
  Fighter* enemy_ = nullptr;
};
class ACGoAway final : public ACBase {  // to the emptier side of the captain
 public:
  using ACBase::ACBase;
  ~ACGoAway() override { clear(); }  // while ended() can still be reached

 private:
  void begin() override;
  void ended() override { target_.events.remove("moveEnd", "ACGoAway_moveEnd"); }
  Point somewhere(const Fighter& player) const;
};

// Partners, who belong to a captain.
class PACBase : public ACBase {
 public:
  PACBase(FightWorld& world, Fighter& target, Fighter& master) : ACBase(world, target), master_(master) {}

 protected:
  Fighter& master_;
};
class PACFollow final : public PACBase {
 public:
  using PACBase::PACBase;
  ~PACFollow() override {
    if (target_.moving) target_.stopMoving();
  }

 private:
  void begin() override { startTick(0.1); }
  void tick(double dt) override;
};
class PACIdle final : public PACBase {
  using PACBase::PACBase;
  void begin() override {
    still_ = 0;
    startTick(0.1);
  }
  void tick(double dt) override;
  double still_ = 0;
};
class PACMoveToAttack final : public PACBase {
  using PACBase::PACBase;
  void begin() override;
  void tick(double dt) override;
  Fighter* last_ = nullptr;  // whom the tick before found
};
class PACRetreat final : public PACBase {
  using PACBase::PACBase;
  void begin() override;
  void tick(double dt) override;
  double passed_ = 0;
  Point to_;
};

// A captain who fights by himself. The automatic one dodges what bosses do.
class XACAttackPlayer : public ACBase {
 public:
  XACAttackPlayer(FightWorld& world, Fighter& target, Fighters enemies, SkillTickHandler& skills)
      : ACBase(world, target), enemies_(std::move(enemies)), skills_(skills) {}

 protected:
  void begin() override { startTick(0.001); }
  void tick(double) override { chaseOrStrike(true); }
  void chaseOrStrike(bool approach);
  Fighters enemies() const;

 private:
  void useSkill(const Fighter& enemy);
  Fighters enemies_;
  SkillTickHandler& skills_;
};
class XACAutoAttackPlayer final : public XACAttackPlayer {
  using XACAttackPlayer::XACAttackPlayer;
  void begin() override {
    boss_ = nullptr;
    XACAttackPlayer::begin();
  }
  void tick(double dt) override;
  bool threatens(const Fighter& enemy) const;
  void dodge();
  Fighter* boss_ = nullptr;  // whom he dodges
  bool moved_ = false, finished_ = false, lies_ = false;
};

}  // namespace legacy
