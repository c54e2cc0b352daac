/*
 * Answers who is in a fight, who is whose enemy and who stands nearest, and takes fighters out of
 * it. All of it works on the plain pointers in sprites, which the world doesn't own.
 */
#include "fighter.h"

namespace legacy {

HitType getHitTypeByName(std::string_view name) {
  return name == "gravity" ? HIT_TYPE_GRAVITY : name == "changeSpeedX" ? HIT_TYPE_CHANGE_SPEED_X : HIT_TYPE_NONE;
}

Fighter* getNearChara(const Fighters& all, Point from, double distance) {
  Fighter* nearest = nullptr;
  for (auto* one : all) {
    const double away = (one->location.point() - from).length();
    // The limit shrinks with each find: from 100, one at 80 lowers it to 80, and one at 90 is then
    // passed over. At equal distance the later one wins.
    if (one->isDead || away > distance) continue;
    nearest = one;
    distance = away;
  }
  return nearest;
}

Fighters FightWorld::ofType(SpriteType type) const {
  Fighters all;
  std::ranges::copy_if(sprites, std::back_inserter(all), [type](auto* one) { return one->spriteType == type; });
  return all;
}

Fighters FightWorld::getEnemiesOf(const Fighter& one) const {
  Fighters all;
  const bool monster = one.spriteType == kSprite_monster;
  for (auto* other : sprites)
    if ((other->spriteType == kSprite_monster) != monster) all.push_back(other);
  if (isPK || isAutoPK) {  // captains and their partners on both sides
    all = sprites;
    const bool ours = one.isPlayer || one.isMine;
    // Sides are told by ownership here, so the fighter itself drops out with its own side.
    std::erase_if(all, [ours](auto* other) { return (other->isPlayer || other->isMine) == ours; });
  }
  return all;
}

Fighter* FightWorld::spriteWithId(std::string_view uid) const {
  const auto one = std::ranges::find_if(sprites, [uid](auto* sprite) { return sprite->uid == uid; });
  return one == sprites.end() ? nullptr : *one;
}

void FightWorld::removeCard(const std::string& uid, double delay) {
  // The uid is kept and not the pointer, as the fighter may be gone by then.
  if (delay > 0) return void(after(delay, [this, uid] { removeCard(uid); }));
  Fighter* one = spriteWithId(uid);
  if (!one) return print("removeCard: there is no {}", uid);
  one->ai.reset();
  std::erase(sprites, one);
}

void FightWorld::makeCardsDie() const {
  // Runs over a copy, since die() may change sprites.
  for (auto* one : Fighters(sprites))
    if (!one->isDead) one->die(one->lastHitDir);
}

void FightWorld::setIsHideOtherPlayers(bool on) const {
  for (auto* one : sprites)
    if (one->spriteType != kSprite_monster && !one->isPlayer && !one->isMine) one->setVisible(!on);
}

}  // namespace legacy
