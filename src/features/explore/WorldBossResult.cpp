#include "explore.pb.h"
#include "fight_keys.h"
#include "result.h"

namespace {

// What a fight did to the world boss. Nobody loses there.
class WorldBossResult final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_WorldBossResult;
  explicit WorldBossResult(Layout& layout) : ResultScreen(layout, {}) {}

  void setData(const FightEnd& end) override {
    const auto result = end.as<WorldBossFightResultMessage>();
    if (!result) return;
    const auto place = [](int index) { return index < 0 ? "无" : std::to_string(index + 1); };
    show(end, {.awards = awardViews(result->awarditems()),
               .texts = {{"currHurtBTF", result->currhurt()},
                         {"maxHurtBTF", result->maxhurt()},
                         {"historyIndexBTF", place(result->lastindex())},
                         {"nowIndexBTF", place(result->currindex())},
                         {"jyBTF", result->awardexp()}},
               .mission = ""});
  }
};

const RegisterScreen<WorldBossResult> registered;

}  // namespace
