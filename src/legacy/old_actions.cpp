/*
 * Moves an attacker's card, plans paths of flight and plays single effects for a cast layer. The
 * attacks build one action sequence, run it on the attacker's node and keep the result in `trip`;
 * the cast goes on when `done` is called from within that sequence. The path functions play
 * nothing themselves, they return steps for the caller.
 */
#include "old_actions.h"

#include "action.h"

namespace legacy {
namespace {

constexpr float kBefore = 100;  // an enemy's place: where a strike is made from

std::vector<size_t> everyone(const moves::Shot& shot) {
  std::vector<size_t> all(shot.targets.size());
  std::iota(all.begin(), all.end(), 0);
  return all;
}

}  // namespace

// Takes the first three opponents in the order of the targets. If there are none, `done` is called
// at once, so that the cast goes on.
void upAttack3Others(CastLayer& layer, BattleCard& attacker, const std::vector<BattleCard*>& targets,
                     std::function<void()> done) {
  std::vector<BattleCard*> enemies;
  for (auto* card : targets)
    if (card->own() != attacker.own() && enemies.size() < 3) enemies.push_back(card);
  if (enemies.empty()) return done();

  attacker.setBloodVisible(false);
  std::vector<Action> steps;
  for (auto* enemy : enemies) {
    // Stays empty for all but the last enemy, so `done` comes once, when the last strike ends. The
    // sequence doesn't wait for a strike: it starts one and sets off for the next enemy.
    std::function<void()> struck;
    if (enemy == enemies.back())
      struck = layer.whileAlive([&attacker, done] {
        attacker.setBloodVisible(true);
        done();
      });
    steps.push_back(act::moveTo(0.18, (layer.place(enemy->slot()) - Point{0, kBefore}) * layer.unit()));
    steps.push_back(act::call(
        layer.whileAlive([&attacker, struck] { attacker.playStudioAction(kCardActionType_Jinzhan, struck); })));
  }
  steps.push_back(act::delay(1.2));
  steps.push_back(act::moveTo(0.126, layer.field().getCardPosition(attacker.slot())));
  attacker.trip = attacker.node().run(act::sequence(std::move(steps)));
}

void face(CastLayer& layer, BattleCard& attacker, const std::vector<BattleCard*>& targets, std::function<void()> done) {
  if (targets.empty()) return done();
  // `home` is the node's own position and is used as it is, while `aim` is in the layer's units
  // and still has to be multiplied by unit().
  const Point home = attacker.node().position(), aim = layer.at(*targets[0]);
  // The speed is constant: 700 units take 0.3 seconds, 1400 take 0.6.
  const double time = 0.3 * (aim - layer.at(attacker)).length() / 700;
  const Point there = (aim - Point{0, attacker.own() ? 200.f : -200.f}) * layer.unit();
  attacker.trip = attacker.node().run(act::sequence(act::moveTo(time, there), act::call(layer.whileAlive(done)),
                                                    act::delay(0.4), act::moveTo(time, home)));
}

void rock(CastLayer& layer, BattleCard& attacker, const std::vector<BattleCard*>&, std::function<void()> done) {
  const float turn = attacker.own() ? -60 : 60;
  attacker.trip = attacker.node().run(
      act::sequence(act::rotateBy(0.15, turn), act::rotateBy(0.15, -turn), act::call(layer.whileAlive(done))));
}

void stretch(CastLayer& layer, BattleCard& attacker, const std::vector<BattleCard*>&, std::function<void()> done) {
  // scaleTo takes an absolute scale, so the card's own is read first to return to it.
  const float scale = attacker.node().scale();
  attacker.trip = attacker.node().run(
      act::sequence(act::scaleTo(0.1, scale * 1.1f), act::scaleTo(0.1, scale), act::call(layer.whileAlive(done))));
}

std::vector<moves::Path> allEnemy(const moves::Shot& shot) {
  constexpr int kHeld = 26;
  auto paths = moves::plan(kHeld, shot, randomSource());
  // Only the first path is shifted, against the offset for the own side.
  for (auto& step : paths[0].steps)
    if (step.kind == moves::Step::place) step.to = step.to + shot.offset * (shot.own() ? -1 : 1);
  return paths;
}

std::vector<moves::Path> delayed(const moves::Shot& shot) {
  moves::Path path;
  path.place({320, shot.own() ? 1200.f : 480.f}).sound();
  // These hits fall after 0.3, 0.6, 0.9, 1.2 and 1.5 seconds; the closing one follows the fifth
  // without a wait.
  for (int beat = 0; beat < 5; ++beat) path.wait(0.3).hit(everyone(shot), false);
  return {path.hit(everyone(shot))};
}

std::vector<moves::Path> manyTimesAttack2(const moves::Shot& shot) {
  std::vector<moves::Path> paths(shot.targets.size());
  for (size_t i = 0; i < paths.size(); ++i) paths[i].place(shot.targets[i].at).hit(i).wait(shot.time);
  return paths;
}

std::shared_ptr<Node> playAt(CastLayer& layer, int effect, Point at, bool mirrored, std::function<void()> over) {
  const auto& look = layer.look(effect);
  const auto node = look.make();
  node->setPosition(at);
  if (mirrored) node->setScale(node->scaleX(), -node->scaleY());
  layer.node().addChild(node);
  look.play(*node, 0, false, std::move(over));
  return node;
}

void lightBefore(CastLayer& layer, int effect, BattleCard& card, std::function<void()> over) {
  const Point at = layer.at(card) + Point{0, card.own() ? kBefore : -kBefore};
  // The callback needs the node that playAt() has yet to return, so both share a slot that is
  // filled afterwards. Its pointer is weak: the callback doesn't keep the picture alive.
  const auto node = std::make_shared<std::weak_ptr<Node>>();
  *node = playAt(layer, effect, at, !card.own(), [node, over = std::move(over)] {
    if (const auto picture = node->lock()) picture->setVisible(false);
    if (over) over();
  });
}

}  // namespace legacy
