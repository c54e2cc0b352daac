#include "cast.h"
#include "channel.h"
#include "duel.h"
#include "hurt.h"

namespace {

const CastFamily kUsual{.actions = {6, 7, 9, 10, 11, 13, 16}};
const CastFamily kFallback{.usual = false, .attacks = false};
const CastFamily kCross{.actions = {6, 7, 9, 10, 11, 13}, .usual = false, .shakesAttacker = true};
const CastFamily kPlane{
    .usual = false, .lightFollows = false, .everyoneReacts = true, .shakesAttacker = true, .move = moves::kPlane};
const CastFamily kBuffFirst{.actions = {6},
                            .usual = false,
                            .lightFollows = false,
                            .buffFirst = true,
                            .everyoneReacts = true,
                            .shakesAttacker = true};

// Plays the end of a state: it just disappears from the card.
class ClearState final : public SkillPlayer {
 public:
  explicit ClearState(CastArgs args) : args_(std::move(args)) {}
  void run(std::function<void()> onOver) override {
    for (size_t i = 0; i < args_.targets.size() && i < args_.hurts.size(); ++i)
      for (auto& result : args_.hurts[i])
        if (result.type == hurt::clearState) args_.targets[i]->removeBuff(hurt::cardBuff(hurt::valueOf(result)));
    writeStates(args_, true);
    onOver();
  }
  void abort() override {}

 private:
  const CastArgs args_;
};

}  // namespace

Special specialOf(const Row& skill) {
  using enum Special;
  using Names = std::span<const std::pair<std::string_view, Special>>;
  static constexpr std::pair<std::string_view, Special> words[] = {
      {"heal", heal}, {"support", support}, {"cleanse", cleanse}, {"chain", chain}, {"plane", plane},
      {"mark", mark}, {"duel", duel},       {"aim", aim},         {"self", self}};
  static constexpr std::pair<std::string_view, Special> ids[] = {
      {"10200002_1", chain}, {"10200009_1", mark}, {"10200024_1", heal}, {"10200031_1", support},
      {"10200044_1", duel},  {"10200046_1", heal}, {"10200109_1", heal}, {"10200107_1", cleanse}};
  const bool named = skill.has("special");
  const auto name = skill.text(named ? "special" : "skill_id");
  if (!named && name == (build().GAME_NUM == GAME_NUM_VESTRIN ? "10200028_1" : "10200006_1")) return plane;
  for (auto& [known, special] : named ? Names(words) : Names(ids))
    if (known == name) return special;
  return none;
}

moves::Shot::Over whomItCovers(const Row& skill, int attacker) {
  using enum moves::Shot::Over;
  constexpr int kSelf = 10000046, kAims = 10000053;
  const auto special = specialOf(skill);
  const bool named = skill.has("special");
  if (named ? special == Special::self : attacker == kSelf) return itself;
  return (named ? special == Special::aim : attacker == kAims) ? lastHit : field;
}

CastKind castKind(const CastArgs& args) {
  const auto& hurts = args.hurts;
  if (hurts.size() == 1 && !hurts[0].empty() && hurts[0][0].type == hurt::clearState) return CastKind::clearState;
  if (!args.show || !args.attacker) return CastKind::fallback;
  if (args.row.num("skill_attacker_bomb_moveact") == moves::kCross) return CastKind::cross;
  switch (specialOf(args.row)) {
    case Special::plane: return CastKind::plane;
    case Special::mark: return CastKind::buffFirst;
    case Special::duel: return DuelCast::possible(args) ? CastKind::duel : CastKind::usual;
    default: return CastKind::usual;
  }
}

std::unique_ptr<SkillPlayer> createSkill(Battlefield& field, CastArgs args) {
  switch (castKind(args)) {
    case CastKind::clearState: return std::make_unique<ClearState>(std::move(args));
    case CastKind::fallback: return std::make_unique<Cast>(field, std::move(args), kFallback);
    case CastKind::cross: return std::make_unique<Cast>(field, std::move(args), kCross);
    case CastKind::plane: return std::make_unique<Cast>(field, std::move(args), kPlane);
    case CastKind::buffFirst: return std::make_unique<Cast>(field, std::move(args), kBuffFirst);
    case CastKind::duel: return std::make_unique<DuelCast>(field, std::move(args), kUsual);
    case CastKind::usual: break;
  }
  return std::make_unique<Cast>(field, std::move(args), kUsual);
}
