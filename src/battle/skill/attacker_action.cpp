#include "attacker_action.h"

#include "action.h"

namespace {

constexpr double kSpeed = 700;  // design units a second
constexpr float kReach = 100;   // from an enemy's middle
constexpr float kCentre = 500;  // of the field, from the far edge of the screen

struct Rush {
  enum Aim { centre, lastEnemy, frontEnemy } aim;
  double pace;  // seconds for kSpeed units
  int strike;   // the card's own movement there; 0: none
  int strikes;
  double stay;  // from arriving to leaving; -1: as long as the thrown effect lasts
  double back;  // of the time that the way there took
  double rest;  // at home
};
const std::map<int, Rush> kRushes = {{6, {Rush::centre, 0.3, 0, 0, -1, 1, 0.3}},
                                     {9, {Rush::lastEnemy, 0.18, kCardActionType_Attack, 1, 0.4, 0.7, 0}},
                                     {10, {Rush::lastEnemy, 0.18, kCardActionType_Jinzhan, 1, 0.4, 0.7, 0}},
                                     {11, {Rush::lastEnemy, 0.18, kCardActionType_Jinzhan, 3, 1.2, 0.7, 0}},
                                     {13, {Rush::frontEnemy, 0.2, kCardActionType_FaceBack, 1, -1, 1, 0}},
                                     {16, {Rush::centre, 0.3, kCardActionType_NormalSkill, 1, -1, 1, 0.3}}};
constexpr int kVanish = 7, kRam = 13;
// How long the attacker stays with its enemy when nothing is thrown.
constexpr double kPause = 0.2;      // if it only shows itself
constexpr double kMovement = 0.45;  // if it strikes

BattleCard& aimAt(Rush::Aim aim, BattleCard& attacker, const std::vector<BattleCard*>& targets) {
  BattleCard *last = nullptr, *front = nullptr;
  for (auto* card : targets) {
    if (card->own() == attacker.own()) continue;
    last = card;
    if (std::abs(card->slot()) <= 3) front = card;
  }
  if (aim == Rush::frontEnemy && front) return *front;
  return last ? *last : targets.empty() ? attacker : *targets[0];
}

// Plays `left` blows one after the other. Between them the card's bars stay hidden.
void strike(CastLayer& layer, BattleCard& card, int movement, int left, std::function<void()> done) {
  if (left == 0) return done();
  card.playStudioAction(movement,
                        layer.whileAlive([=, &layer, &card] { strike(layer, card, movement, left - 1, done); }));
}

}  // namespace

void attackerAction(CastLayer& layer, int kind, double hold, BattleCard& attacker,
                    const std::vector<BattleCard*>& targets, std::function<void()> done) {
  auto& node = attacker.node();
  node.stopAction(attacker.trip);  // it may still be on its way home
  if (kind == kVanish) {
    attacker.trip = node.run(act::sequence(act::delay(0.3), act::call(layer.whileAlive([&attacker, done] {
                                             attacker.setCardPeoVisible(false);
                                             done();
                                           }))));
    return;
  }

  const auto& rush = kRushes.at(kind);
  const Point centre{layer.size().width / 2, attacker.own() ? layer.size().height - kCentre : kCentre};
  const Point aim = rush.aim == Rush::centre ? centre : layer.place(aimAt(rush.aim, attacker, targets).slot());
  const float before = rush.aim == Rush::centre ? 0 : attacker.own() ? -kReach : kReach;  // in front of him
  const double time = rush.pace * (aim - layer.at(attacker)).length() / kSpeed;
  const double stay = rush.stay >= 0 ? rush.stay : hold >= 0 ? hold : rush.strike ? kMovement : kPause;

  auto arrived = [&layer, &attacker, &rush, kind, done] {
    if (rush.strikes > 1) attacker.setBloodVisible(false);
    strike(layer, attacker, rush.strike, rush.strikes, [&layer, &attacker, &rush, kind, done] {
      if (rush.strikes > 1) attacker.setBloodVisible(true);
      if (kind == kRam) layer.field().shake();
      done();
    });
  };
  const Point there = (aim + Point{0, before}) * layer.unit(), home = layer.field().getCardPosition(attacker.slot());
  attacker.trip = node.run(act::sequence(act::moveTo(time, there), act::call(layer.whileAlive(std::move(arrived))),
                                         act::delay(stay), act::moveTo(time * rush.back, home), act::delay(rush.rest)));
}

void sendHome(Battlefield& field, BattleCard& card) {
  card.node().stopAction(std::exchange(card.trip, 0));
  card.node().setPosition(field.getCardPosition(card.slot()));
  card.setBloodVisible(true);
  if (!card.dead()) card.setCardPeoVisible(true);
}
