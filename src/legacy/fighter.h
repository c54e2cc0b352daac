// The moving layer, in which captains, partners and monsters walk a map and strike each other in real time. A Fighter
// is what the rules need of one of them: how it stands, and what it can be told. What is drawn of it is its class's own
// business.
#pragma once
#include "events.h"
#include "geometry.h"

namespace legacy {

template <class... A> void printAI(fmt::format_string<A...> f, A&&... a) {
  if (logging::isOn()) logging::write("[AI]", fmt::format(f, std::forward<A>(a)...));
}

enum SpriteType { kSprite_character, kSprite_partner, kSprite_monster };
// Lying ones come in two kinds: just fallen, and lying still.
enum Stance { kStance_none, kStance_idle, kStance_run, kStance_jump, kStance_hurt, kStance_down01, kStance_down02 };
inline bool CanStance2Attack(int stance) { return stance == kStance_idle || stance == kStance_run; }
inline bool CanStance2Run(int stance) { return CanStance2Attack(stance); }

enum HitType { HIT_TYPE_NONE, HIT_TYPE_GRAVITY, HIT_TYPE_CHANGE_SPEED_X };
HitType getHitTypeByName(std::string_view name);
inline constexpr std::string_view kCommonAttackSkillId = "common";
inline constexpr double PLAYER_MP_MAX = 200;

enum MonsterAI { kMonsterAICommon = 0, kMonsterAIChest = 2 };  // a chest waits to be opened

enum NetType { NONE, SENDER, RECEIVER };  // who drives it: nobody else asks, we, or what arrives
enum SyncAction {
  ACTION_MOVE_STOP = 0,
  ACTION_MOVE_START = 1,
  ACTION_MOVE_DIR = 3,
  ACTION_STANCE = 4,
  ACTION_JUMP = 5,
  ACTION_SKILL = 6,
  ACTION_SKILL_STEP = 7,
  ACTION_MOB_SKILL = 8,
  ACTION_MOVE_TO = 9,
  ACTION_BATI_STATE = 10
};

struct Location {
  double x = 0, y = 0, z = 0;  // y: the ground line, z: the height above it
  Point point() const { return {float(x), float(y)}; }
  bool operator==(const Location&) const = default;
};

struct FightInfo {
  double physical_attack = 0, skill_attack = 0, sunder_armor_attack = 0;
  double crit = 0, crit_value = 0;  // in ten-thousandths, and in percent
  double physical_defense = 0, skill_defense = 0, sunder_armor_defense = 0, deduct_crit = 0;
};

// How a hit moves its target: thrown up, or pushed along.
struct HitData {
  double speedX = 0, speedZ = 0;                // gravity
  double speed0 = 0, speed1 = 0, duration = 0;  // a changing speed
  bool operator==(const HitData&) const = default;
};

class AIBase;

class Fighter {
 public:
  Fighter() = default;
  Fighter(const Fighter&) = delete;
  virtual ~Fighter() { ai.reset(); }

  SpriteType spriteType = kSprite_monster;
  std::string uid, linkedResId;
  std::string ownerUid;                   // of a partner: its captain
  bool isPlayer = false, isMine = false;  // our own captain; our own partner
  bool isBoss = false, isWorldBoss = false;
  MonsterAI monsterAI = kMonsterAICommon;
  FightInfo fightInfo;
  std::optional<double> damageFactor;  // of monsters
  double idleDuration = 1, bossActionFrequence = 0, bossBatiFrequence = 0;
  std::optional<std::pair<int, int>> damageRange;  // how far away it strikes, at least and at most
  std::set<std::string> earnedSkills;              // their signs

  Location location;
  Rect hurtBox{-30, 0, 60, 120}, attackBox{0, 0, 120, 120};  // about its place on the ground
  int stance = kStance_idle, direction = 1;
  double HP = 1, maxHP = 1, MP = 0;
  bool isDead = false, isInProtection = false, isMovable = true, canHurtFly = true, batiFlag = false;
  bool moving = false;
  Point moveDirection;
  int inputX = 0;               // where the joystick pushes: -1, 0 or 1
  std::string currentSkill;     // the sign of the skill it casts; the button's combo begins with "J"
  bool comboAttacking = false;  // the button's combo runs
  struct Combo {
    std::string skillId;  // none: a plain attack
    std::function<void()> onReceiveStepInfo = [] {};
  };
  std::optional<Combo> combo;         // the running one of a monster, or of whoever is driven from afar
  HitType transform = HIT_TYPE_NONE;  // what a hit is doing to it now
  int lastHitDir = 1;
  NetType netType = NONE;
  int64_t syncTime = 0;        // of its last own report, in milliseconds
  std::shared_ptr<AIBase> ai;  // see runWithTarget() in fight_ai.h
  Events events;               // "moveEnd", "onHit", "onGetUp", "onHitOver", "startMoving", ...

  bool isInTheAir() const { return location.z > 0; }
  bool syncReceiver() const { return netType == RECEIVER; }
  bool checkSyncTime(int64_t time) const { return time >= syncTime; }
  Rect dRectGlobal() const { return at(hurtBox); }
  Rect aRectGlobal() const {  // to the side that it faces
    Rect box = attackBox;
    if (direction < 0) box.x = -box.right();
    return at(box);
  }
  void setMP(double mp) { MP = std::clamp(mp, 0., PLAYER_MP_MAX); }

  // What it is told. The first ones answer whether they have begun.
  virtual bool moveTo(Point) { return false; }
  virtual bool attack() { return false; }
  virtual bool setBatiFlag(bool on) { return batiFlag = on; }
  virtual void moveToward(Point direction) {
    moveDirection = direction;
    moving = true;
  }
  virtual void stopMoving() { moving = false; }
  virtual void stopAttacking() {
    combo.reset();
    comboAttacking = false;
    currentSkill.clear();
  }
  virtual void performCombo(bool /*fromButton*/) { comboAttacking = true; }
  virtual void stopCombo() { comboAttacking = false; }
  virtual void fire(const std::string& sign, int /*step*/ = 0) { currentSkill = sign; }
  virtual void castSkill(const std::string& /*entry*/) {}  // of a monster, by its name in the table
  virtual bool isMPEnough(const std::string&) const { return true; }
  virtual Point moveTarget() const { return location.point(); }  // the end of its move
  virtual void delay(double) {}                                  // holds its movement
  virtual void onHit() {}
  virtual void hurtMove(HitType type, const HitData&, int /*direction*/) { transform = type; }
  virtual void die(int /*direction*/) { isDead = true; }
  virtual void setVisible(bool) {}

 private:
  Rect at(const Rect& box) const {
    return {box.x + float(location.x), box.y + float(location.y + location.z), box.width, box.height};
  }
};

using Fighters = std::vector<Fighter*>;
Fighter* getNearChara(const Fighters& all, Point from, double distance);  // the nearest living one

// The fight around them.
struct FightWorld : Owner {
  Fighters sprites;              // all of them
  Fighter* player = nullptr;     // our own captain
  Fighter* pvpTarget = nullptr;  // his opponent in an automatic fight
  Rect area{0, 0, 1280, 400};    // that can be walked on
  bool isBattle = true, isAutoPK = false, isPK = false, isTeam = false, needSync = false, aiStarted = false;

  Fighters ofType(SpriteType type) const;
  virtual Fighters getEnemiesOf(const Fighter& one) const;  // monsters against all others
  Fighter* spriteWithId(std::string_view uid) const;
  void removeCard(const std::string& uid, double delay = 0);  // from the fight; whoever made it keeps it
  void makeCardsDie() const;
  void setIsHideOtherPlayers(bool on) const;  // the other captains and their partners

  // The skill table of this layer: an attack's strength, and seconds until the next.
  struct Skill {
    double attackValue = 1000, addAttackValue = 0, cdTime = 0;
  };
  std::map<std::string, Skill, std::less<>> skills;
  double myDamageFactor = 1, damageFactor = 1;  // for trials: of our own captain's attacks, and of every hit

  // What is seen of it.
  virtual void showHit(const Fighter& /*attacker*/, const Fighter& /*target*/, const std::string& /*effect*/) {}
  virtual void showBloodTxt(int /*damage*/, const Fighter&, bool /*critical*/) {}
};

void startMonsterAI(FightWorld& world, Fighter& monster);  // the one of its kind

}  // namespace legacy
