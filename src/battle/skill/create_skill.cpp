#include "cast.h"
#include "channel.h"
#include "duel.h"
#include "hurt.h"

namespace {

const std::vector<std::string> kOwnSide{"10200024_1", "10200109_1", "10200046_1"};

const CastFamily kUsual{.actions = {6, 7, 9, 10, 11, 13, 16},
                        .ownSide = {"10200024_1", "10200109_1", "10200046_1", "10200031_1", "10200107_1"}};
const CastFamily kFallback{.ownSide = kOwnSide, .usual = false, .attacks = false};
const CastFamily kCross{.actions = {6, 7, 9, 10, 11, 13}, .ownSide = kOwnSide, .usual = false, .shakesAttacker = true};
const CastFamily kPlane{
    .usual = false, .lightFollows = false, .everyoneReacts = true, .shakesAttacker = true, .move = moves::kPlane};
const CastFamily kBuffFirst{.actions = {6},
                            .usual = false,
                            .lightFollows = false,
                            .buffFirst = true,
                            .everyoneReacts = true,
                            .shakesAttacker = true};

// A state ends: no more to see than that it is gone.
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

std::string_view planeSkill() { return build().GAME_NUM == GAME_NUM_VESTRIN ? "10200028_1" : "10200006_1"; }

CastKind castKind(const CastArgs& args) {
  const auto& hurts = args.hurts;
  if (hurts.size() == 1 && !hurts[0].empty() && hurts[0][0].type == hurt::clearState) return CastKind::clearState;
  if (!args.show || !args.attacker) return CastKind::fallback;
  if (args.row.num("skill_attacker_bomb_moveact") == moves::kCross) return CastKind::cross;
  const auto skill = args.row.text("skill_id");
  if (skill == planeSkill()) return CastKind::plane;
  if (skill == "10200009_1") return CastKind::buffFirst;
  if (skill == "10200044_1" && DuelCast::possible(args)) return CastKind::duel;
  return CastKind::usual;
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
