#include "duel.h"

#include "config.h"
#include "hurt.h"
#include "intro.h"

namespace {

BattleCard* defender(const CastArgs& args) {
  auto at = std::find_if(args.targets.rbegin(), args.targets.rend(), [&](auto* card) { return card != args.attacker; });
  return at == args.targets.rend() ? nullptr : *at;
}

const HurtResult* last(const CastArgs& args, auto&& which) {
  const HurtResult* found = nullptr;
  for (auto& list : args.hurts)
    for (auto& result : list)
      if (which(result)) found = &result;
  return found;
}
const HurtResult* blows(const CastArgs& args) {
  return last(args, [](auto& r) { return r.type == hurt::duel; });
}

// In a duel both strike with their plain attacks.
Row attackerRow(const CastArgs& args) {
  const auto skill = args.row.text("skill_id");
  return config().table("clientSkillConfig")[skill.substr(0, skill.rfind('_')) + "_0"];
}
Row defenderRow(const BattleCard& card) {
  const int skill = config().cardinfo()[card.info().cardID].num("skillID");
  return config().table("clientSkillConfig")[fmt::format("{}_0", skill)];
}

}  // namespace

bool DuelCast::possible(const CastArgs& args) {
  const auto* other = defender(args);
  return other && blows(args) && attackerRow(args) && defenderRow(*other);
}

DuelCast::DuelCast(Battlefield& field, CastArgs args, const CastFamily& strikes)
    : layer_(field), args_(std::move(args)), strikes_(strikes), darkness_(layer_.darkness(layer_.unit())) {
  auto *attacker = args_.attacker, *other = defender(args_);
  const auto& result = *blows(args_);
  for (size_t i = 0; i < result.value.size(); ++i) {
    order_.push_back({attacker, other, attackerRow(args_), result.value[i]});
    if (i >= result.reserve.size()) break;  // the first blow that is due and missing ends it
    order_.push_back({other, attacker, defenderRow(*other), result.reserve[i]});
  }
}

void DuelCast::run(std::function<void()> onOver) {
  onOver_ = std::move(onOver);
  auto& field = layer_.field();
  field.hurry(true);
  field.layerChara().addChild(darkness_, 0);  // above the others, below those who are raised
  field.moveCardToTopLayer(*args_.attacker);
  for (auto* card : args_.targets) field.moveCardToTopLayer(*card);
  playIntro(layer_, *args_.attacker, args_.row.text("skill_name_res"), [this] {
    const auto* other = last(args_, [](auto& r) { return r.type != hurt::duel; });
    if (other && !order_.empty()) hurt::show(layer_, *args_.targets[0], *other, false, [] {});
    next();
  });
}

void DuelCast::next() {
  if (over_) return;
  if (played_.size() == order_.size()) return finish();
  const auto& strike = order_[played_.size()];
  strike.from->node().raise();  // over whom it closes in on
  CastArgs args{.row = strike.row,
                .raise = false,
                .attacker = strike.from,
                .targets = {strike.to},
                .hurts = {{{hurt::damage, {strike.value}, {}}}}};
  played_.push_back(std::make_unique<Cast>(layer_.field(), std::move(args), strikes_, Cast::strike));
  played_.back()->run([this] { next(); });
}

void DuelCast::finish() {
  over_ = true;
  auto& field = layer_.field();
  layer_.close();
  darkness_->removeFromParent();
  field.hurry(false);
  std::vector<std::shared_ptr<void>> held{args_.attacker->hold()};
  for (auto* card : args_.targets) held.push_back(card->hold());
  writeStates(args_, false);
  std::exchange(onOver_, nullptr)();
  if (!args_.attacker->node().parent()) return;
  args_.attacker->setCardPeoVisible(true);
  field.recoverCardLayer(*args_.attacker);
  for (auto* card : args_.targets) field.recoverCardLayer(*card);
}

void DuelCast::abort() {
  if (std::exchange(over_, true)) return;
  layer_.field().hurry(false);
  if (!played_.empty()) played_.back()->abort();
  layer_.close();
  darkness_->removeFromParent();
  onOver_ = nullptr;
}
