/*
 * Carries a fight between clients: hits, moves, skills and a team's readiness go out as messages,
 * and what arrives is done to the local fighters. A hit of ours is noted in report_, done at once,
 * and leaves with the next sendReq(); a received one must pass mayReport() and then takes the same
 * way through onOneCharaBeHit(), onCharaBeDamage() and, for a death, onSpriteDie(). A fighter's
 * syncTime keeps the time of its last own report, so that received hits, skills and starts of
 * moves older than it lose their effect wholly or in part.
 */
#include "fight_sync.h"

#include "log.h"
#include "tick_handler.h"

namespace legacy {
namespace {

int down(double value) { return int(std::floor(value)); }
int up(double value) { return int(std::ceil(value)); }
int sign(double value) { return value > 0 ? 1 : value < 0 ? -1 : 0; }

// A zero direction comes back as it is, which avoids dividing by zero; (3, 4) becomes (0.6, 0.8).
Point normalised(double x, double y) {
  const Point p{float(x), float(y)};
  return p.length() > 0 ? p * (1 / p.length()) : p;
}

// Only whole numbers travel, so fractions are lost: a speedX of 3.2 goes out as 4, while a delay
// of 0.25 seconds goes out as 250 and comes back exact. What param1 to param3 mean depends on
// hitType, and hitOf() has to read them the same way.
HurtInfo infoOf(const Fighter& target, const Hit& hit, int64_t time) {
  HurtInfo info{.sysTime = time,
                .spriteId = target.uid,
                .hurt = hit.damage,
                .isCrit = hit.critical,
                .stance = hit.stance,
                .sx = down(target.location.x),
                .sy = down(target.location.y),
                .sz = down(target.location.z),
                .hitDir = hit.direction,
                .hitDelay = down(hit.delay * 1000),
                .hitType = hit.type};
  if (hit.type == HIT_TYPE_GRAVITY) {
    info.param1 = up(hit.data.speedX);
    info.param2 = up(hit.data.speedZ);
  }
  if (hit.type == HIT_TYPE_CHANGE_SPEED_X) {
    info.param1 = up(hit.data.speed0);
    info.param2 = up(hit.data.speed1);
    info.param3 = down(hit.data.duration * 1000);
  }
  return info;
}

Hit hitOf(const HurtInfo& info) {
  Hit hit{.damage = info.hurt,
          .critical = info.isCrit == 1,
          .stance = info.stance,
          .delay = info.hitDelay / 1000.,
          .direction = info.hitDir};
  if (info.hitType == HIT_TYPE_GRAVITY) {
    hit.type = HIT_TYPE_GRAVITY;
    hit.data = {.speedX = double(info.param1), .speedZ = double(info.param2)};
  } else if (info.hitType == HIT_TYPE_CHANGE_SPEED_X) {
    hit.type = HIT_TYPE_CHANGE_SPEED_X;
    hit.data = {.speed0 = double(info.param1), .speed1 = double(info.param2), .duration = info.param3 / 1000.};
  }
  return hit;
}

}  // namespace

int64_t SyncLink::clientTime() { return std::llround(tickHandler().getTime() * 1000); }

bool HitSyncHandler::shouldSyncHurtBetween(const Fighter& attacker, const Fighter& target) const {
  if (!world_.needSync) return true;
  // A captain is ours by isPlayer, a partner by isMine.
  const auto ours = [](const Fighter& one) { return one.spriteType == kSprite_character ? one.isPlayer : one.isMine; };
  if (world_.isPK) {
    if (attacker.spriteType == kSprite_monster) {
      print("[ERROR]PK中出现了怪物?");
      return false;
    }
    // Between players the attacker's client reckons the hit.
    return ours(attacker);
  }
  // Against monsters, whoever is struck reckons for himself and his partner, and a hit on a
  // monster belongs to the attacker's client. So each hit has one client that answers for it.
  if (target.spriteType != kSprite_monster) return ours(target);
  if (attacker.spriteType == kSprite_monster) {
    print("[ERROR]位置类型");
    return false;
  }
  return ours(attacker);
}

// Reports don't name the attacker. Between players it is the sender's side, so he can't hurt his own; against monsters
// only his own are his to reckon, and the monsters.
bool HitSyncHandler::mayReport(std::string_view sender, const Fighter& target) const {
  const Fighter* from = world_.spriteWithId(sender);
  if (!world_.needSync || !from || from->spriteType != kSprite_character || from->isPlayer) return false;
  const bool own = (target.spriteType == kSprite_partner ? target.ownerUid : target.uid) == sender;
  return world_.isPK ? !own && target.spriteType != kSprite_monster : own || target.spriteType == kSprite_monster;
}

void HitSyncHandler::reqOneCharaBeHit(Fighter& target, const Hit& hit) {
  // Noted before the hit is done, because hurtMove() may shift the target and the others must
  // start from the place where it was struck.
  if (world_.needSync) report_.push_back(infoOf(target, hit, link_.serverTime()));
  // From now on, messages about this target that are older than our hit count as late in
  // checkSyncTime().
  target.syncTime = link_.serverTime();
  onOneCharaBeHit(target, hit, true);
}

void HitSyncHandler::sendReq() {
  // The list is emptied before it is sent, so no hit goes out twice, and an empty one sends
  // nothing.
  if (const auto report = std::exchange(report_, {}); !report.empty()) link_.send(report);
}

void HitSyncHandler::onReceiveHitInfoList(const std::vector<HurtInfo>& all, std::string_view sender) {
  for (auto& info : all) {
    Fighter* target = world_.spriteWithId(info.spriteId);
    // Judged entry by entry: one refused hit doesn't hold back the rest of the list.
    if (!target || !mayReport(sender, *target) || info.hurt < 0) continue;
    const Hit hit = hitOf(info);
    if (!target->checkSyncTime(info.sysTime)) {  // it has moved on since: it is only hurt
      onCharaBeDamage(*target, hit, false);
      continue;
    }
    // Only a hit that moves its target puts it at the reported place, so that the throw or push
    // starts from the same spot as at the sender. A plain hit leaves it where it is.
    if (hit.type != HIT_TYPE_NONE) {
      target->stopAttacking();
      target->location = {double(info.sx), double(info.sy), double(info.sz)};
    }
    onOneCharaBeHit(*target, hit, false);
  }
}

void HitSyncHandler::onOneCharaBeHit(Fighter& target, const Hit& hit, bool local) {
  // A stance of 0 means the hit brings none, and the old one stays.
  if (hit.stance && !target.isDead) target.stance = hit.stance;
  target.delay(hit.delay);
  if (hit.type != HIT_TYPE_NONE) {
    target.hurtMove(hit.type, hit.data, hit.direction);
    target.delay(hit.delay);
  }
  // Comes last, since it may end in die(), which should find the stance and the hurt movement
  // already set.
  onCharaBeDamage(target, hit, local);
}

// Where several reckon, the death of one who stands against them all is told by the server.
void HitSyncHandler::onCharaBeDamage(Fighter& target, const Hit& hit, bool local) {
  world_.showBloodTxt(hit.damage, target, hit.critical);
  target.HP -= hit.damage;
  if (target.HP > 0) return;
  const bool told = target.spriteType == kSprite_monster ? world_.isTeam : world_.isPK;
  // The direction is kept because the news of the death may come without one. A captain with 30 HP
  // struck for 50 towards -1 in a PK stands at -20 until onReceiveSpriteDie(), and then falls
  // towards -1.
  if (told) target.lastHitDir = hit.direction;
  else onSpriteDie(target, hit.direction, local);
}

void HitSyncHandler::onSpriteDie(Fighter& target, std::optional<int> direction, bool local) {
  // HP stays at or below zero after the first deadly hit, so later hits and a repeated report get
  // here again; without this check the kill would be counted and the event raised twice.
  if (target.isDead) return;
  const bool monster = target.spriteType == kSprite_monster;
  if (monster && local) monsterKilled();
  target.die(direction.value_or(target.lastHitDir));
  battleEvent(monster ? "monster_die" : "character_die", target.uid);
}

void HitSyncHandler::onReceiveSpriteDie(std::string_view uid, std::optional<int> direction, std::string_view sender) {
  Fighter* target = world_.spriteWithId(uid);
  if (target && mayReport(sender, *target)) onSpriteDie(*target, direction, false);
}

void SpriteSyncSender::onStartMoving(Point direction) {
  link_.reqSpriteMove({.uid = sprite_.uid,
                       .x = sprite_.location.x,
                       .y = sprite_.location.y,
                       .dx = direction.x,
                       .dy = direction.y,
                       .action = ACTION_MOVE_START});
}
void SpriteSyncSender::onStopMoving() {
  // Whole numbers here, while the start sends the exact place. The receiver takes either as it
  // comes.
  link_.reqSpriteMove({.uid = sprite_.uid,
                       .x = std::floor(sprite_.location.x),
                       .y = std::floor(sprite_.location.y),
                       .action = ACTION_MOVE_STOP});
}
void SpriteSyncSender::onBatiStateChanged(bool on) {
  // x carries the flag, not a place; receiveMonsterAction() compares it with 1.
  link_.reqSpriteMove({.uid = sprite_.uid, .x = on ? 1. : 0., .action = ACTION_BATI_STATE});
}

void receivePlayerAction(Fighter& one, const SpriteMove& told, const FightWorld& world) {
  const Point direction = normalised(told.dx, told.dy);
  switch (told.action) {
    case ACTION_MOVE_STOP:
      // A stop isn't checked for lateness, and z is left alone, whereas a start puts the fighter
      // on the ground.
      one.location.x = told.x;
      one.location.y = told.y;
      one.moveDirection = {};
      one.stopMoving();
      break;
    case ACTION_MOVE_START:
      if (!one.checkSyncTime(told.time)) return print("\t chara 移动 已过期");
      if (world.isBattle && AttackHandler::isPlayerAttacking(one)) one.stopAttacking();
      one.location = {told.x, told.y, 0};
      one.moveDirection = direction;
      one.moveToward(direction);
      break;
    case ACTION_MOVE_DIR: one.moveDirection = direction; break;
    // dx carries the stance's number here, and for a skill step the joystick's push, so both read
    // the raw value and not the normalised direction.
    case ACTION_STANCE: one.stance = int(told.dx); break;
    case ACTION_SKILL_STEP: SkillSyncHandler::onReceiveSkillStepInfo(one, told.dx); break;
    default: break;
  }
}

void receiveMonsterAction(Fighter& one, const SpriteMove& told) {
  switch (told.action) {
    case ACTION_MOVE_STOP:
      one.location = {told.x, told.y, 0};
      one.stopMoving();
      break;
    case ACTION_MOVE_START:  // late or not, that is where it stood
      one.location = {told.x, told.y, 0};
      // A late start corrects the place only; the attack goes on and no walk begins.
      if (!one.checkSyncTime(told.time)) return print("monster 移动 已过期");
      if (AttackHandler::isMonsterAttacking(one)) one.stopAttacking();
      one.moveToward(normalised(told.dx, told.dy));
      break;
    case ACTION_MOVE_TO: one.moveTo({float(told.x), float(told.y)}); break;
    case ACTION_BATI_STATE: one.setBatiFlag(told.x == 1); break;
    default: break;
  }
}

void SkillSyncHandler::send(Fighter& caster, SkillMessage message) {
  message.spriteId = caster.uid;
  message.sx = down(caster.location.x);
  message.sy = down(caster.location.y);
  message.sz = down(caster.location.z);
  // Message and caster get the same time, so whatever is older than this skill is late for the
  // caster here too.
  message.sysTime = caster.syncTime = link_.serverTime();
  link_.send(message);
}
void SkillSyncHandler::reqFireSkill(Fighter& caster, int direction, const std::string& skill, int step) {
  // mx is the side it faces, my the joystick's push as -1, 0 or 1, which the receiver turns into a
  // horizontal moveDirection.
  send(caster, {.skillId = skill, .sStat = step, .act = ACTION_SKILL, .mx = direction, .my = sign(caster.inputX)});
}
void SkillSyncHandler::reqFireMonsterSkill(Fighter& monster, int index) {
  send(monster, {.skillId = std::to_string(index), .act = ACTION_MOB_SKILL, .mx = monster.direction});
}
void SkillSyncHandler::reqSkillGotoNextStep(const Fighter& caster) {
  link_.reqSpriteMove({.uid = caster.uid, .dx = double(caster.inputX), .action = ACTION_SKILL_STEP});
}

void SkillSyncHandler::onReceiveSkillMsg(const SkillMessage& told) {
  Fighter* caster = world_.spriteWithId(told.spriteId);
  if (!caster || !caster->checkSyncTime(told.sysTime) || (told.act != ACTION_SKILL && told.act != ACTION_MOB_SKILL))
    return;
  const bool monster = told.act == ACTION_MOB_SKILL;
  // Place, side and standing still come before the skill, so that it starts here as it did at the
  // sender.
  caster->location = {double(told.sx), double(told.sy), double(told.sz)};
  caster->direction = told.mx;
  caster->stopMoving();
  if (!monster) {
    caster->moveDirection = {float(told.my), 0};
    return caster->fire(told.skillId, told.sStat);
  }
  const Json& skills = monsterSkills_[caster->linkedResId];
  const auto world = "world" + told.skillId;
  // A world boss prefers its own entry: index 3 looks for "world3" first and falls back to "3".
  // With neither in the table nothing is cast, though the monster has already been placed and
  // stopped.
  const auto entry = caster->isWorldBoss && !skills[world].isNull() ? world : told.skillId;
  if (!skills[entry].isNull()) caster->castSkill(entry);
}

void SkillSyncHandler::onReceiveSkillStepInfo(Fighter& caster, double inputX) {
  if (!caster.combo) return print("[ERROR]没有找到角色的comboContainer");
  // Set before the combo hears of the step, so that the step can use it. Without a push the old
  // direction stays.
  if (inputX != 0) caster.moveDirection = {float(sign(inputX)), 0};
  caster.combo->onReceiveStepInfo();
}

void BattleSyncHandler::checkTeamMemberReady() {
  // Where nobody has to be waited for, the fight goes on at once and no message is sent.
  if (!fight_.shouldCheckReady()) return fight_.onMemberReady();
  isReady_ = true;
  // We enter ourselves, so our own message needn't come back to us.
  ready_.insert(uid_);
  link_.reqBattleGoOn(uid_, TYPE_BATTLE_READY);
  checkIsAllReady();
}

void BattleSyncHandler::onReceiveBattleMsg(BattleGoOn type, const std::string& sender) {
  switch (type) {
    case TYPE_BATTLE_READY:
      ready_.insert(sender);
      checkIsAllReady();
      break;
    // Goes on directly and not through reqGoToNextSection(), which would tell the others again.
    case TYPE_BATTLE_NEXT: fight_.gotoNextSection(); break;
    case TYPE_BATTLE_QUIT: fight_.onCharacterGiveup(sender); break;
  }
}

void BattleSyncHandler::checkIsAllReady() {
  // Others may be ready before us: their names are kept in ready_, and the check is made once we
  // are ready too.
  if (!isReady_) return;
  // Counts the captains who are in the fight now; partners aren't waited for.
  for (auto* one : world_.ofType(kSprite_character))
    if (!ready_.contains(one->uid)) return print("[sync]{} is not ready", one->uid);
  allReady_ = true;
  fight_.setTeamWaitingVisible(false);
  fight_.onMemberReady();
}

void BattleSyncHandler::onRemoveCharacter() {
  // The one who left may have been the last awaited: with A and B ready and C gone, the fight goes
  // on. He must be out of the world's sprites before this call, or he is still waited for.
  if (isReady_ && !allReady_) checkIsAllReady();
}

void BattleSyncHandler::reqGoToNextSection() {
  // In a team the master alone goes on, and his message takes the others along.
  if (world_.isTeam && !fight_.isMaster()) return print("[sync]Waiting master's 'continue'");
  if (world_.isTeam) link_.reqBattleGoOn(uid_, TYPE_BATTLE_NEXT);
  fight_.gotoNextSection();
}

}  // namespace legacy
