/*
 * Builds skill players: either a plain Cast with one of the families below, or a LateHits player.
 * LateHits runs the attack without targets, lets travel() of the subclass draw beams or columns,
 * and then hits the targets. Control passes through callbacks, from run() to travel(), on to hit()
 * or hitAll(), and from their ends to check(), which alone reports the end. `shown_`, `running_`
 * and `onOver_` are the state that check() decides on.
 */
#include "old_casts.h"

#include "action.h"
#include "old_actions.h"
#include "skill/hurt.h"
#include "skill/moves.h"
#include "sprite.h"

namespace legacy {

const CastFamily kAttack{
    .actions = {6}, .usual = false, .lightFollows = false, .everyoneReacts = true, .shakesAttacker = true};
// Differs from kAttack only in `ownLight`.
const CastFamily kAttAndHeal{.actions = {6},
                             .usual = false,
                             .lightFollows = false,
                             .everyoneReacts = true,
                             .shakesAttacker = true,
                             .ownLight = 20010001};
const CastFamily kNormal{.actions = {6, 7, 9, 10, 11, 13, 16}, .usual = false, .silent = true};
const CastFamily kShadow{.actions = {6, 7},
                         .usual = false,
                         .lightFollows = false,
                         .everyoneReacts = true,
                         .shakesAttacker = true,
                         .move = -1};

namespace {

const CastFamily kCard{.usual = true, .lightFollows = false, .silent = true, .move = -1};
constexpr std::string_view kColumnSkills[] = {"10200021_1", "10200061_1", "10200065_1", "10200085_1"};

// First the attack alone, then something on its way to the targets, then their hits.
class LateHits : public SkillPlayer {
 public:
  // Members are set up in the order of their declaration, so args_ must stay declared before
  // attack_ and shown_, which read it once the parameter has been moved away.
  LateHits(Battlefield& field, CastArgs args, const CastFamily& family)
      : args_(std::move(args)),
        layer_(field),
        silent_(family.silent),
        attack_(field, alone(args_), family, Cast::strike),
        shown_(args_.targets.size()) {}
  void run(std::function<void()> onOver) override {
    onOver_ = std::move(onOver);
    attack_.run([this] { travel(); });
  }
  // With onOver_ empty, a check() that still comes in returns at once, so an aborted cast doesn't
  // report its end.
  void abort() override {
    attack_.abort();
    layer_.close();
    onOver_ = nullptr;
  }

 protected:
  // Has to lead to hitAll() in the end, even without targets, or the cast would never be over.
  virtual void travel() = 0;
  bool friendly(const BattleCard& card) const { return args_.attacker->own() == card.own(); }
  virtual bool lit(const BattleCard& card) const = 0;

  void hit(size_t target) {
    BattleCard& card = *args_.targets[target];
    if (!silent_) layer_.sound(args_.row.num("beattack_sound"));
    card.playStudioAction(args_.row.num("skill_beattacker_action"), layer_.whileAlive([this] { check(); }));
    if (const int effect = args_.row.num("skill_beattacker_effect"); effect != -1 && lit(card))
      layer_.light(effect, card, CastLayer::upright);
    if (args_.row.text("shakeFlag") == "true") layer_.field().shake();
    show(target, 0);
  }
  // Skips those that were hit on the way. The check() at the end is for a cast with nobody left to
  // hit, where no hit would bring it about.
  void hitAll() {
    for (size_t i = 0; i < args_.targets.size(); ++i)
      if (!shown_[i]) hit(i);
    check();
  }

  const CastArgs args_;
  CastLayer layer_;

 private:
  // Leaves the attack nobody to strike; the real targets and hurts stay in args_ for the later
  // hits.
  static CastArgs alone(CastArgs args) {
    args.targets.clear();
    args.hurts.clear();
    args.targetAfter.clear();
    return args;
  }
  // Shows the hurts of a target one after the other. With two of them, n = 0 and n = 1 each start
  // one, and n = 2 finds none and checks for the end. A target without hurts counts as shown at
  // once.
  void show(size_t target, size_t n) {
    shown_[target] = true;
    if (target >= args_.hurts.size() || n >= args_.hurts[target].size()) return check();
    ++running_;
    hurt::show(layer_, *args_.targets[target], args_.hurts[target][n], false, [this, target, n] {
      --running_;
      show(target, n + 1);
    });
  }
  // The cast is over when no hurt is running, each target has been shown, and each card has ended
  // its reaction or is dead. The callback is taken out of onOver_ before it is called, so it can't
  // be called twice.
  void check() {
    if (!onOver_ || running_ || std::ranges::count(shown_, false)) return;
    for (auto* card : args_.targets)
      if (!card->isOver() && !card->dead()) return;
    layer_.close();
    writeStates(args_, false);
    std::exchange(onOver_, nullptr)();
  }

  const bool silent_;
  Cast attack_;
  std::vector<bool> shown_;
  int running_ = 0;
  std::function<void()> onOver_;
};

// A beam from the healer to the next, and on. Each is healed when the beam has left him.
class HealPlayer final : public LateHits {
 public:
  // The chain is built from args_, since the base has already taken over `args`.
  HealPlayer(Battlefield& field, CastArgs args) : LateHits(field, std::move(args), kCard), chain_(healChain(args_)) {}

 private:
  bool lit(const BattleCard& card) const override { return friendly(card) && &card != args_.attacker; }
  void travel() override { link(0); }

  // Targets A, healer, B give the chain 0, 2. The beam from the healer to A ends with a hit on the
  // healer. The beam from A to B is the last and hits nobody itself; hitAll() then hits A and B.
  void link(size_t n) {
    if (n == chain_.size()) return hitAll();
    BattleCard& from = n ? *args_.targets[chain_[n - 1]] : *args_.attacker;
    const Point a = layer_.at(from), b = layer_.at(*args_.targets[chain_[n]]), way = b - a;
    const auto& look = layer_.look(args_.row.num("skill_attacker_bomb"));
    auto& beam =
        layer_.node().add<Bar>(look.films.empty() || look.films[0].frames.empty() ? "" : look.films[0].frames[0]);
    beam.setPosition((a + b) * 0.5f);
    beam.setRotation(float(-std::atan2(way.y, way.x) * 180 / M_PI));
    // Stretched along the way: a distance of 450 gives a scale of 1.5.
    beam.setScale(way.length() / 300, look.scale);
    fill(beam, 0, n);
  }
  // Calls itself in ten steps of 0.05 seconds, so a beam is full after half a second.
  void fill(Bar& beam, int percent, size_t n) {
    beam.setPercent(float(percent));
    if (percent < 100)
      return void(beam.run(
          act::sequence(act::delay(0.05), act::call([this, &beam, percent, n] { fill(beam, percent + 10, n); }))));
    beam.setVisible(false);
    if (n + 1 < chain_.size()) {
      const auto left = n ? std::optional(chain_[n - 1]) : self();
      if (left) hit(*left);
    }
    link(n + 1);
  }
  // Empty when the healer isn't among the targets; then the first beam ends without a hit.
  std::optional<size_t> self() const {
    const auto at = std::ranges::find(args_.targets, args_.attacker);
    return at == args_.targets.end() ? std::nullopt : std::optional(size_t(at - args_.targets.begin()));
  }
  const std::vector<size_t> chain_;
};

// Something rises out of the ground of each column where an enemy stands.
class ColumnPlayer final : public LateHits {
 public:
  ColumnPlayer(Battlefield& field, CastArgs args) : LateHits(field, std::move(args), kShadow) {}

 private:
  bool lit(const BattleCard& card) const override { return !friendly(card); }
  void travel() override {
    bool strikes = false;
    for (auto* card : struckColumns(args_)) {
      if (!card) continue;
      const Point at{layer_.at(*card).x, card->own() ? 500 : layer_.size().height - 500};
      playAt(layer_, 50010016, at, card->own());
      playAt(layer_, 50010015, at, card->own())
          ->run(act::sequence(act::delay(0.3), act::moveBy(0.4, {0, card->own() ? -1000.f : 1000.f}), act::hide()));
      strikes = true;
    }
    // The moving picture waits 0.3 seconds and travels for 0.4, so the hits fall as it gets to its
    // end. These times belong together.
    if (strikes) layer_.after(0.7, [this] { hitAll(); });
    else hitAll();  // on the own side nothing rises
  }
};

}  // namespace

std::vector<size_t> healChain(const CastArgs& args) {
  std::vector<size_t> chain;
  for (size_t i = 0; i < args.targets.size(); ++i)
    if (args.targets[i] != args.attacker && args.targets[i]->own() == args.attacker->own()) chain.push_back(i);
  return chain;
}

// Slots 1, 4 and 7 share a column: 0 for own cards, 2 for the others, whose columns are counted
// from the other end. Of several targets in a column the last one stays. The slot must not be 0,
// which would give an index outside the array.
std::array<BattleCard*, 3> struckColumns(const CastArgs& args) {
  std::array<BattleCard*, 3> columns{};
  for (auto* card : args.targets) {
    if (card->own() == args.attacker->own()) continue;
    const int column = (std::abs(card->slot()) - 1) % 3;
    columns[size_t(card->own() ? column : 2 - column)] = card;
  }
  return columns;
}

std::unique_ptr<SkillPlayer> skillNormal(Battlefield& field, CastArgs args) {
  return std::make_unique<Cast>(field, std::move(args), kNormal);
}
std::unique_ptr<SkillPlayer> skillAttAndHeal(Battlefield& field, CastArgs args) {
  // Read before `args` is moved into the Cast. The underscore keeps longer numbers with the same
  // beginning from matching.
  const bool heals = args.row.text("skill_id").starts_with("10200082_");
  return std::make_unique<Cast>(field, std::move(args), heals ? kAttAndHeal : kAttack);
}
std::unique_ptr<SkillPlayer> skillHeal(Battlefield& field, CastArgs args) {
  return std::make_unique<HealPlayer>(field, std::move(args));
}
std::unique_ptr<SkillPlayer> skillShadow(Battlefield& field, CastArgs args) {
  if (std::ranges::count(kColumnSkills, args.row.text("skill_id")))
    return std::make_unique<ColumnPlayer>(field, std::move(args));
  return std::make_unique<Cast>(field, std::move(args), kShadow);
}

}  // namespace legacy
