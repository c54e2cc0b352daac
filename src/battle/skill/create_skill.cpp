#include "cast.h"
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
  static constexpr std::pair<std::string_view, Special> words[] = {
      {"heal", Special::heal}, {"cleanse", Special::cleanse}, {"chain", Special::chain}, {"plane", Special::plane},
      {"mark", Special::mark}, {"duel", Special::duel},       {"aim", Special::aim}};
  const auto at = std::ranges::find(words, skill.text("special"), &std::pair<std::string_view, Special>::first);
  return at == std::end(words) ? Special::none : at->second;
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
