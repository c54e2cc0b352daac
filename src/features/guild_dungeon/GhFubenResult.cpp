#include "fight_keys.h"
#include "ghfb.pb.h"
#include "result.h"

namespace {

// The end of a fight in the guild's dungeon: it is no defeat as long as somebody got hurt.
class GhFubenResult final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_GhFubenResult;
  explicit GhFubenResult(Layout& layout) : ResultScreen(layout, {}) {}
  void setData(const FightEnd& end) override {
    const auto result = end.as<GHFbStartFightResultMessage>();
    if (!result) return;
    show(end, {.won = true,
               .awards = awardViews(result->awarditems()),
               .texts = {{"hurtBTF", result->hurt()}, {"goldBTF", result->coin()}},
               .mission = fmt::format("副本ID:{}", result->fbid())});
  }
};

const RegisterScreen<GhFubenResult> registered;

}  // namespace
