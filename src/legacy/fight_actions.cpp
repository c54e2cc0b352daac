/*
 * Carries out the single actions that an AI gives to a fighter. play() marks the action as playing
 * and calls begin(), which in most of them starts a tick that looks for an enemy or a goal, moves
 * the fighter and strikes. stop() clears the action and then announces AIStepOver, while clear()
 * alone ends it silently. Fighters may leave the world between ticks, so remembered pointers go
 * through isHere() before they are used.
 */
#include "fight_actions.h"

#include "clock.h"
#include "tick_handler.h"
#include "town.h"

namespace legacy {
namespace {

constexpr double kReach = BattleParams::DAMAGE_Y_THRESHOLD / 2;
constexpr double kForced = 5, kAfterStrike = 0.6;

int between(double low, double high) { return randomSource().between(int(low), std::max(int(low), int(high))); }

}  // namespace

void ACBase::play() {
  assert(!isPlaying_ && "尚未回收，不能播放");
  isPlaying_ = true;
  ++round_;
  begin();
}
void ACBase::clear() {
  stopTick();
  // The flag is lowered before ended() is called, so ended() runs once for each play, however
  // often clear() is called.
  if (std::exchange(isPlaying_, false)) ended();
}
void ACBase::stop() {
  clear();
  printAI("AIStepOver");
  // Comes last because a listener may start the next action from here, even this same one, and
  // play() asserts that it has been cleared.
  AIStepOver();
}
void ACBase::startTick(double interval) {
  // The elapsed time is measured from the clock rather than taken from the interval, so late ticks
  // still add up to real seconds. The first tick gets the time since startTick().
  ticks_ = every(interval, [this, last = tickHandler().getTime()]() mutable {
    const double now = tickHandler().getTime();
    tick(now - std::exchange(last, now));
  });
}
void ACBase::delayCall(double seconds, std::function<void()> fn) {
  // The round is kept as it is now. If the action is cleared and played again before the time is
  // up, isPlaying_ is true once more, but the round has moved on and the old call is dropped.
  after(seconds, [this, fn = std::move(fn), round = round_] {
    if (isPlaying_ && round == round_) fn();
  });
}

// Without a damageRange the limits are fixed and the height passed in is not used. With one, both
// ends are exclusive, so an enemy can also be too near: for 50 to 150, a distance of 50 is out of
// reach and 51 is in.
bool ACBase::inReach(const Fighter& enemy, double height) const {
  const double x = std::abs(target_.location.x - enemy.location.x), y = std::abs(target_.location.y - enemy.location.y);
  if (!target_.damageRange) return x < 120 && y < kReach;
  return target_.damageRange->first < x && x < target_.damageRange->second && y < height;
}

void ACBase::strike(const Fighter& enemy, bool turns) {
  if (turns) face(enemy);
  if (!target_.attack()) printAI("attack refused");
  // No more ticks, so that the action neither moves nor strikes from a tick while the blow plays.
  // It ends after the delay even if the attack was refused.
  stopTick();
  delayCall(kAfterStrike, [this] { stop(); });
}

void ACIdle::tick(double dt) {
  if ((passed_ += dt) >= duration_) stop();
}
void ACIdleStandby::tick(double dt) {
  ACIdle::tick(dt);
  Fighter* enemy = struck_ ? nullptr : nearest(world_.ofType(kSprite_character));
  if (!enemy || !inReach(*enemy, 30)) return;
  struck_ = true;
  strike(*enemy, target_.damageRange.has_value());
}

// From the side where there is more room.
void ACMoveToAttack::begin() {
  enemy_ = nearest(world_.ofType(kSprite_character));
  if (!enemy_) {
    printAI("ACMoveToAttack 没有找到附近的玩家");
    return stop();
  }
  // In an area from 0 to 1000 with the enemy at 300, there are 700 on the right and 300 on the
  // left, so the side is 1 and the fighter goes to the enemy's right.
  side_ = std::abs(world_.area.right() - enemy_->location.x) > std::abs(world_.area.x - enemy_->location.x) ? 1 : -1;
  if (!target_.moveTo(approach())) {
    printAI("ACMoveToAttack 暂时不能移动");
    return stop();
  }
  startTick(0.08);
  // If the action is still playing after this time, it strikes from wherever it stands, so an
  // enemy that keeps running can't hold it up for good.
  delayCall(kForced, [this] {
    if (isHere(enemy_)) strike(*enemy_, true);
    else stop();
  });
}
Point ACMoveToAttack::approach() const {
  Point to = enemy_->location.point();
  // One step inside each end, because inReach() excludes the ends themselves: a range of 50 to 150
  // gives an offset from 51 to 149.
  if (const auto& range = target_.damageRange) to.x += float(side_ * between(range->first + 1, range->second - 1));
  return to;
}
void ACMoveToAttack::tick(double) {
  // The enemy may have left since the last tick; the pointer is compared with the sprites before
  // it is followed.
  if (!isHere(enemy_)) return stop();
  if (inReach(*enemy_, kReach)) strike(*enemy_, target_.damageRange.has_value());
  else target_.moveTo(approach());
}

void ACImmediatelyAttack::begin() {
  enemy_ = nearest(world_.ofType(kSprite_character));
  if (!enemy_) {
    printAI("ACImmediatelyAttack 没有找到附近的玩家");
    return stop();
  }
  startTick(0.08);
}
void ACImmediatelyAttack::tick(double) { isHere(enemy_) ? strike(*enemy_, true) : stop(); }

void ACGoAway::begin() {
  if (!world_.player) return stop();
  // ended() takes this listener off again, also when the move is refused, since stop() goes
  // through clear(). Otherwise a later move of the fighter would end an action that is no longer
  // playing.
  target_.events.add(
      "moveEnd", [this](auto&) { stop(); }, "ACGoAway_moveEnd");
  if (!target_.moveTo(somewhere(*world_.player))) {
    printAI("ACGoAway 暂时不能移动");
    stop();
  }
}
// Cuts a box of 800 by 400 round the player to the world's area and picks a point in the half with
// fewer monsters, counting those on the move by where they are heading. With the middle at 500 and
// one of three monsters to the right of it, 1 < 2 chooses the right half. A tie goes to the left.
Point ACGoAway::somewhere(const Fighter& player) const {
  const Point p = player.location.point();
  Rect box = Rect{p.x - 400, p.y - 200, 800, 400}.intersection(world_.area);
  const float middle = box.x + box.width / 2;
  const auto monsters = world_.ofType(kSprite_monster);
  const auto right = std::ranges::count_if(
      monsters, [middle](auto* one) { return (one->moving ? one->moveTarget().x : float(one->location.x)) > middle; });
  box.width /= 2;
  if (right < std::ssize(monsters) - right) box.x = middle;
  return {float(between(box.x, box.right())), float(between(box.y, box.top()))};
}

// Sets out beyond 200 and halts below 160. The gap between the two keeps the fighter from starting
// and stopping at each small step of the master. It is over only when the master stands still too.
void PACFollow::tick(double) {
  const double away = (target_.location.point() - master_.location.point()).length();
  if (away > 200) target_.moveTo(master_.location.point());
  if (away >= 160) return;
  if (target_.moving) target_.stopMoving();
  if (!master_.moving) stop();
}
// Only unbroken standing counts: a move sets the time back to zero. After more than three seconds
// the fighter strolls to a point within 150 of the master on each axis.
void PACIdle::tick(double dt) {
  still_ = target_.moving ? 0 : still_ + dt;
  if (still_ <= 3) return;
  still_ = 0;
  target_.moveTo(master_.location.point() + Point{float(between(-150, 150)), float(between(-150, 150))});
}

void PACMoveToAttack::begin() {
  last_ = nullptr;
  startTick(0.12);
  delayCall(kForced, [this] {
    if (auto* enemy = nearest(world_.getEnemiesOf(target_))) strike(*enemy, true);
  });
}
void PACMoveToAttack::tick(double) {
  Fighter* enemy = nearest(world_.getEnemiesOf(target_));
  if (!enemy) return;
  if (inReach(*enemy, 30)) return strike(*enemy, target_.damageRange.has_value());
  // Heads for the enemy that the tick before found, if it is still here, so a change of the
  // nearest one shows in the movement a tick later. Reach is tested against the nearest one of
  // now.
  const Fighter* goal = isHere(last_) ? last_ : enemy;
  last_ = enemy;
  Point to = goal->location.point();
  if (const auto& range = target_.damageRange) {
    const int away = between(range->first + 1, range->second - 1);
    // Stays on the side it is already on: with the goal to its left, it aims for a point to the
    // goal's right.
    to.x += float(goal->location.x <= target_.location.x ? away : -away);
  }
  if (!target_.moveTo(to)) {
    printAI("PACMoveToAttack 暂时不能移动");
    stop();
  }
}

void PACRetreat::begin() {
  passed_ = 0;
  to_ = {float(between(world_.area.x, world_.area.right())), float(between(world_.area.y, world_.area.top()))};
  startTick(0.12);
}
void PACRetreat::tick(double dt) {
  // The time limit ends the retreat, not the arrival; once near the point, the fighter waits there
  // for the rest of it.
  if ((passed_ += dt) > target_.idleDuration) return stop();
  const double away = (target_.location.point() - to_).length();
  if (away > 200) target_.moveTo(to_);
  else if (away < 160) target_.stopMoving();
}

// The list was handed over at the start and may hold fighters who have left since. They are sorted
// out by comparing pointers, without reading through them.
Fighters XACAttackPlayer::enemies() const {
  auto all = enemies_;
  std::erase_if(all, [this](auto* one) { return !isHere(one); });
  return all;
}

void XACAttackPlayer::chaseOrStrike(bool approach) {
  Fighter* enemy = nearest(enemies(), 90000);
  if (!enemy) return;
  const double x = std::abs(enemy->location.x - target_.location.x),
               y = std::abs(enemy->location.y - target_.location.y);
  if (y > BattleParams::DAMAGE_Y_THRESHOLD || x > 250) {
    if (approach && PlayerHandler::canPlayerMove(target_)) target_.moveTo(enemy->location.point());
    return;
  }
  target_.stopMoving();
  if (AttackHandler::canPlayerAttack(target_)) useSkill(*enemy);
}

void XACAttackPlayer::useSkill(const Fighter& enemy) {
  // J needs no check and is put in first, so the list is never empty and the index below has
  // something to pick.
  std::vector<std::string> usable{"J"};
  for (auto* sign : {"U", "I", "O", "L", "H"})
    if (target_.earnedSkills.contains(sign) && !skills_.isColding(target_.uid, sign) && target_.isMPEnough(sign))
      usable.push_back(sign);
  const auto& sign = usable[size_t(between(0, double(usable.size() - 1)))];
  target_.direction = enemy.location.x < target_.location.x ? -1 : 1;
  if (sign == "J") target_.performCombo(false);
  else target_.fire(sign);
}

// A boss counts if it lies in the down02 stance or strikes without its bati flag, and only if it
// is near enough in height.
bool XACAutoAttackPlayer::threatens(const Fighter& one) const {
  const bool strikes = AttackHandler::isMonsterAttacking(one) && !one.batiFlag;
  return one.isBoss && (one.stance == kStance_down02 || strikes) &&
         std::abs(one.location.y - target_.location.y) <= BattleParams::DAMAGE_Y_THRESHOLD;
}

// Up or down, to where there is more room.
void XACAutoAttackPlayer::dodge() {
  if (!PlayerHandler::canPlayerMove(target_)) return;
  face(*boss_);
  const double middle = world_.area.y + world_.area.height / 2, step = BattleParams::DAMAGE_Y_THRESHOLD * 2;
  target_.moveTo({float(target_.location.x), float(target_.location.y + (target_.location.y < middle ? step : -step))});
  moved_ = true;
}

// While no boss is being dodged, it looks for one that threatens and otherwise fights as its base
// does. When one is found, the combo stops and dodge() is tried on each tick until a move is made.
// After that move has ended, finished_ is set, at once or through the delayed call, and the boss
// is let go as soon as it isn't attacking.
void XACAutoAttackPlayer::tick(double) {
  if (!isHere(boss_)) {
    const auto all = enemies();
    const auto boss = std::ranges::find_if(all, [this](auto* one) { return threatens(*one); });
    if (boss == all.end()) {
      boss_ = nullptr;
      return chaseOrStrike(true);
    }
    target_.stopCombo();
    boss_ = *boss;
    moved_ = finished_ = false;
    dodge();
    if (moved_ && boss_->stance == kStance_down02) lies_ = true;
    return;
  }
  if (!moved_) dodge();
  if (moved_ && !target_.moving) {
    if (lies_) {
      chaseOrStrike(false);
      delayCall(1.5, [this] { finished_ = true; });
    } else {
      finished_ = true;
    }
  }
  if (finished_ && !AttackHandler::isMonsterAttacking(*boss_)) {
    boss_ = nullptr;
    finished_ = false;
  }
}

}  // namespace legacy
