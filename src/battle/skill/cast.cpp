#include "cast.h"

#include "attacker_action.h"
#include "flight.h"
#include "hurt.h"
#include "intro.h"

namespace {

bool has(const auto& list, const auto& what) { return std::find(list.begin(), list.end(), what) != list.end(); }

int moveOf(const CastFamily& family, const Row& row) {
  if (family.move) return std::max(0, family.move);
  const int kind = row.num("skill_attacker_bomb_moveact");
  return family.attacks && row.num("skill_attacker_bomb") != -1 && moves::known(kind) ? kind : 0;
}

}  // namespace

Cast::Cast(Battlefield& field, CastArgs args, const CastFamily& family, Part part)
    : layer_(field), args_(std::move(args)), family_(family), part_(part), move_(moveOf(family, args_.row)) {}

void Cast::run(std::function<void()> onOver) {
  onOver_ = std::move(onOver);
  auto* attacker = args_.attacker;
  if (attacker && args_.raise) layer_.field().moveCardToTopLayer(*attacker);
  prepareTargets();
  // Plane and beams aren't waited for, only what they do to the cards.
  flying_ = move_ != 0 && move_ != moves::kPlane && move_ != moves::kCross;
  const Row& row = args_.row;
  if (!family_.attacks || !row.text("skill_id").ends_with('1') || !attacker->own()) return begin();
  playIntro(layer_, *attacker, row.text("skill_name_res"), [this] {
    begin();
    check();
  });
}

void Cast::prepareTargets() {
  const auto special = specialOf(args_.row);
  const bool supports = special == Special::support || special == Special::cleanse;
  const bool ownToo = !args_.attacker || special == Special::heal || (supports && family_.attacks);
  const int hits = move_ ? moves::hits(move_) : 1;
  for (size_t i = 0; i < args_.targets.size(); ++i) {
    Target target{.card = args_.targets[i]};
    target.friendly = args_.attacker && args_.attacker->own() == target.card->own();
    target.lit = move_ != moves::kPlane && (!target.friendly || ownToo || family_.ownLight);
    target.reacts = family_.everyoneReacts || !target.friendly || ownToo;
    auto results = i < args_.hurts.size() ? args_.hurts[i] : std::vector<HurtResult>{};
    if (family_.usual && hits > 1 && !target.friendly && special != Special::chain) {
      results = hurt::spread(results, hits, args_.row.text("skill_id").ends_with('1'));
      target.chained = false;
      target.many = true;
    } else if (family_.usual && results.empty() && special == Special::cleanse) {
      results.push_back({hurt::clearState, {1}, {}});
    }
    for (auto& result : results) target.results.push_back({std::move(result)});
    targets_.push_back(std::move(target));
  }
}

void Cast::begin() {
  if (!family_.attacks) return hitAll();
  if (!family_.buffFirst) return attack();
  const int buff = args_.row.num("skill_beattacker_buff");
  for (auto& target : targets_) target.marked = buff > 0 && !target.friendly && target.card->addBuff(buff);
  const double time = layer_.look(buff).time;
  if (time > 0) layer_.after(time, [this] { attack(); });
  else attack();
}

// Removes the state that was shown before the attack, unless the record says that the card keeps it.
void Cast::unmark() {
  const int buff = args_.row.num("skill_beattacker_buff");
  for (auto& target : targets_) {
    if (!target.marked) continue;
    const bool stays = std::ranges::any_of(target.results, [buff](auto& shown) {
      return shown.result.type == hurt::setState && hurt::cardBuff(hurt::valueOf(shown.result)) == buff;
    });
    if (!stays) target.card->removeBuff(buff);
  }
}

void Cast::attack() {
  auto& attacker = *args_.attacker;
  const int kind = args_.row.num("skill_attacker_action");
  const bool lit = args_.row.num("skill_attacker_effect") != -1, rushes = has(family_.actions, kind);
  const bool together = !rushes || !family_.lightFollows;
  auto done = [this, lit, together] {
    if (over_) return;
    if (!lit) launch();
    else if (!together) lightAttacker();
    check();
  };
  if (rushes) {
    attackerAction(layer_, kind, layer_.look(args_.row.num("skill_attacker_bomb")).time, attacker, args_.targets, done);
  } else {
    if (family_.usual) awaited_.push_back(&attacker);
    attacker.playStudioAction(kind, layer_.whileAlive(done));
  }
  if (lit && together) lightAttacker();
}

void Cast::lightAttacker() {
  constexpr int kSlide = 9;  // comes in straight: its light isn't turned over
  const bool slides = family_.lightFollows && args_.row.num("skill_attacker_action") == kSlide;
  const auto turn = slides ? CastLayer::mirrored : CastLayer::turned;
  layer_.light(args_.row.num("skill_attacker_effect"), *args_.attacker, turn, [this] {
    if (over_) return;
    launch();
    check();
  });
}

moves::Shot Cast::shot(const EffectLook& thrown) const {
  const auto& attacker = *args_.attacker;
  moves::Shot shot{.frame = layer_.size(),
                   .slot = attacker.slot(),
                   .over = whomItCovers(args_.row, attacker.info().cardID),
                   .from = layer_.at(*args_.attacker),
                   .time = thrown.time,
                   .pass = thrown.pass,
                   .height = thrown.picture.height,
                   .offset = thrown.offset};
  for (auto* card : args_.targets) shot.targets.push_back({layer_.at(*card), card->slot(), card == args_.attacker});
  for (int i = 1; i <= 6; ++i) shot.across[size_t(i - 1)] = layer_.place(attacker.own() ? -i : i);
  return shot;
}

void Cast::launch() {
  const Row& row = args_.row;
  if (!move_) {
    playSound("attack_sound");
    return hitAll();
  }
  const int thrown = row.num("skill_attacker_bomb");
  const auto shot = this->shot(layer_.look(thrown));
  ::launch(layer_, thrown, shot, moves::plan(move_, shot, randomSource()),
           {.sound = [this] { attackSound(); },
            .hit = [this](const moves::Step& hit, Point at) { arrived(hit, at); },
            .landed = [this] { landed(); }});
}

void Cast::playSound(const char* which) const {
  if (!family_.silent) layer_.sound(args_.row.num(which));
}

void Cast::attackSound() {
  const int once = args_.row.num("attack_sound_once_play");
  const bool each = once == 0 || move_ == moves::kPlane || move_ == moves::kCross;
  if (!each && (once != 1 || sounded_)) return;
  sounded_ = true;
  playSound("attack_sound");
}

void Cast::arrived(const moves::Step& step, Point at) {
  if (step.over) flying_ = false;
  if (step.blast) {
    layer_.light(args_.row.num("skill_beattacker_effect"), at);
    if (step.targets.empty()) {
      playSound("beattack_sound");
      shake();
    }
  }
  for (size_t i : step.targets) hit(targets_[i]);
  check();
}

void Cast::hitAll() {
  for (auto& target : targets_) hit(target);
  check();
}

void Cast::hit(Target& target) {
  if (over_) return;
  const Row& row = args_.row;
  if (target.reacts) {
    if (family_.attacks) playSound("beattack_sound");
    if (!family_.usual) awaited_.push_back(target.card);
    const auto over = layer_.whileAlive([this] { check(); });
    target.card->playStudioAction(row.num("skill_beattacker_action"), over, family_.usual);
  }
  const int own = target.friendly ? family_.ownLight : 0;
  if (const int effect = own ? own : row.num("skill_beattacker_effect"); target.lit && effect != -1) {
    if (target.light) target.light->removeFromParent();
    target.light = layer_.light(effect, *target.card, CastLayer::upright);
  }
  start(target, family_.usual ? target.hits++ : 0);
  if (target.card != args_.attacker || family_.shakesAttacker) shake();
}

void Cast::shake() {
  if (!over_ && args_.row.text("shakeFlag") == "true") layer_.field().shake();
}

void Cast::start(Target& target, size_t n) {
  if (n >= target.results.size() || target.results[n].started) return;
  target.results[n].started = true;
  hurt::show(layer_, *target.card, target.results[n].result, target.many, [this, &target, n] {
    if (over_) return;
    target.results[n].over = true;
    if (target.chained) start(target, n + 1);
    check();
  });
}

// Called when nothing flies any more. Results that no hit has shown are shown now, so that every cast ends.
void Cast::landed() {
  if (over_) return;
  flying_ = false;
  for (auto& target : targets_) {
    target.chained = true;
    auto& results = target.results;
    const auto next = std::find_if(results.begin(), results.end(), [](auto& r) { return !r.started; });
    if (next == results.begin() || std::prev(next)->over) start(target, size_t(next - results.begin()));
  }
  check();
}

void Cast::check() {
  if (over_ || flying_) return;
  for (auto& target : targets_)
    for (auto& result : target.results)
      if (!result.over) return;
  for (auto* card : awaited_)
    if (!card->isOver() && !card->dead()) return;
  finish();
}

// Ends the cast. `over` already begins the next one; after it the attacker goes back to its place among the others.
void Cast::finish() {
  over_ = true;
  unmark();
  layer_.close();
  auto* attacker = args_.attacker;
  const auto held = attacker ? attacker->hold() : nullptr;
  if (part_ == whole) writeStates(args_, family_.usual);
  std::exchange(onOver_, nullptr)();
  if (!attacker || !attacker->node().parent()) return;  // the fight may have been left
  attacker->setCardPeoVisible(true);
  if (args_.raise) layer_.field().recoverCardLayer(*attacker);
}

void Cast::abort() {
  if (std::exchange(over_, true)) return;
  unmark();
  layer_.close();
  onOver_ = nullptr;
  if (!args_.attacker) return;
  sendHome(layer_.field(), *args_.attacker);
  if (args_.raise) layer_.field().recoverCardLayer(*args_.attacker);
}

void writeStates(const CastArgs& args, bool attackerWins) {
  std::vector<std::pair<BattleCard*, const CardState*>> all;
  auto add = [&](BattleCard* card, const CardState& state) {
    auto at = std::find_if(all.begin(), all.end(), [&](auto& entry) { return entry.first == card; });
    if (at == all.end()) all.emplace_back(card, &state);
    else at->second = &state;  // named twice: the last one holds, and it dies only once
  };
  if (args.attacker) add(args.attacker, args.after);
  for (size_t i = 0; i < std::min(args.targets.size(), args.targetAfter.size()); ++i)
    if (!attackerWins || args.targets[i] != args.attacker) add(args.targets[i], args.targetAfter[i]);
  for (auto& [card, state] : all) {
    card->setRage(state->rage);
    card->setHP(state->hp);
    card->setMaxHP(state->maxHP);
  }
}
