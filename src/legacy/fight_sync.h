// A fight that several clients share: each tells the others what its own fighters do, one of them, the master, drives
// the monsters. Every hit ends here, also in a fight of one's own.
#pragma once
#include "combat.h"
#include "json.h"

namespace legacy {

// What is told of one hit.
struct HurtInfo {
  int64_t sysTime = 0;
  std::string spriteId;
  int hurt = 0, isCrit = 0, stance = 0;
  int sx = 0, sy = 0, sz = 0;
  int hitDir = 1, hitDelay = 0, hitType = 0;  // hitDelay: thousandths of a second
  int param1 = 0, param2 = 0, param3 = 0;
  bool operator==(const HurtInfo&) const = default;
};
struct SkillMessage {
  std::string skillId, spriteId;
  int sx = 0, sy = 0, sz = 0, sStat = 0;
  SyncAction act = ACTION_SKILL;
  int mx = 0, my = 0;
  int64_t sysTime = 0;
};
struct SpriteMove {
  std::string uid;
  double x = 0, y = 0, dx = 0, dy = 0;
  SyncAction action = ACTION_MOVE_STOP;
  int64_t time = 0;
  bool operator==(const SpriteMove&) const = default;
};
enum BattleGoOn { TYPE_BATTLE_READY = 1, TYPE_BATTLE_NEXT = 2, TYPE_BATTLE_QUIT = 3 };

struct SyncLink {
  virtual ~SyncLink() = default;
  // Milliseconds. Until the server has told its own time, it is this game's.
  virtual int64_t serverTime() const { return clientTime() + ahead_; }
  void setServerTime(int64_t now) { ahead_ = now % 1'000'000'000 - clientTime(); }
  virtual void send(const std::vector<HurtInfo>&) {}
  virtual void send(const SkillMessage&) {}
  virtual void reqSpriteMove(const SpriteMove&) {}
  virtual void reqBattleGoOn(const std::string& /*uid*/, BattleGoOn) {}

 private:
  static int64_t clientTime();
  int64_t ahead_ = 0;
};

class HitSyncHandler {
 public:
  HitSyncHandler(FightWorld& world, SyncLink& link) : world_(world), link_(link) {}
  std::function<void()> monsterKilled = [] {};               // by a hit of ours
  Signal<std::string_view, const std::string&> battleEvent;  // "monster_die" or "character_die", and who

  bool shouldSyncHurtBetween(const Fighter& attacker, const Fighter& target) const;  // whether this client reckons it
  bool mayReport(std::string_view sender, const Fighter& target) const;              // the same of another client
  void reqOneCharaBeHit(Fighter& target, const Hit& hit);
  void sendReq();

  void onReceiveHitInfoList(const std::vector<HurtInfo>& all, std::string_view sender);
  void onOneCharaBeHit(Fighter& target, const Hit& hit, bool local);
  void onCharaBeDamage(Fighter& target, const Hit& hit, bool local);
  void onSpriteDie(Fighter& target, std::optional<int> direction, bool local);
  void onReceiveSpriteDie(std::string_view uid, std::optional<int> direction, std::string_view sender);

 private:
  FightWorld& world_;
  SyncLink& link_;
  std::vector<HurtInfo> report_;
};

// Tells what a fighter of ours does.
class SpriteSyncSender {
 public:
  SpriteSyncSender(const Fighter& sprite, SyncLink& link) : sprite_(sprite), link_(link) {}
  virtual ~SpriteSyncSender() = default;
  virtual void onStartMoving(Point direction);
  virtual void onStopMoving();
  void onBatiStateChanged(bool on);

 private:
  const Fighter& sprite_;
  SyncLink& link_;
};
// A captain, who has nobody to tell in a fight of his own.
class PlayerSyncSender : public SpriteSyncSender {
 public:
  PlayerSyncSender(const Fighter& sprite, SyncLink& link, const FightWorld& world)
      : SpriteSyncSender(sprite, link), world_(world) {}
  void onStartMoving(Point direction) override {
    if (tells()) SpriteSyncSender::onStartMoving(direction);
  }
  void onStopMoving() override {
    if (tells()) SpriteSyncSender::onStopMoving();
  }

 private:
  bool tells() const { return !world_.isBattle || world_.needSync; }
  const FightWorld& world_;
};

// Does what another client has told.
void receivePlayerAction(Fighter& sprite, const SpriteMove& told, const FightWorld& world);
void receiveMonsterAction(Fighter& sprite, const SpriteMove& told);

class SkillSyncHandler {
 public:
  SkillSyncHandler(FightWorld& world, SyncLink& link, Json monsterSkills)
      : world_(world), link_(link), monsterSkills_(std::move(monsterSkills)) {}
  void reqFireSkill(Fighter& caster, int direction, const std::string& skill, int step = 0);
  void reqFireMonsterSkill(Fighter& monster, int index);
  void reqSkillGotoNextStep(const Fighter& caster);
  void onReceiveSkillMsg(const SkillMessage& told);
  static void onReceiveSkillStepInfo(Fighter& caster, double inputX);

 private:
  void send(Fighter& caster, SkillMessage message);
  FightWorld& world_;
  SyncLink& link_;
  Json monsterSkills_;
};

// A team is ready together, goes on together, and anybody may quit.
struct TeamFight {
  virtual ~TeamFight() = default;
  virtual bool shouldCheckReady() const { return true; }
  virtual bool isMaster() const { return true; }
  virtual void onMemberReady() {}
  virtual void gotoNextSection() {}
  virtual void onCharacterGiveup(const std::string& /*uid*/) {}
  virtual void setTeamWaitingVisible(bool) {}
};
class BattleSyncHandler {
 public:
  BattleSyncHandler(const FightWorld& world, SyncLink& link, TeamFight& fight, std::string uid)
      : world_(world), link_(link), fight_(fight), uid_(std::move(uid)) {}
  void checkTeamMemberReady();
  void onReceiveBattleMsg(BattleGoOn type, const std::string& sender);
  void onRemoveCharacter();
  void reqGoToNextSection();
  void reqQuitBattle() { link_.reqBattleGoOn(uid_, TYPE_BATTLE_QUIT); }
  void clear() {
    ready_.clear();
    isReady_ = allReady_ = false;
  }

 private:
  void checkIsAllReady();
  const FightWorld& world_;
  SyncLink& link_;
  TeamFight& fight_;
  std::string uid_;
  std::set<std::string> ready_;
  bool isReady_ = false, allReady_ = false;
};

}  // namespace legacy
