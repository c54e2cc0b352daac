#include "fight_keys.h"
#include "result.h"
#include "tower.pb.h"

namespace {

// The end of an elite fight.
class DMBossResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_DMBossResultPanel;
  explicit DMBossResultPanel(Layout& layout) : ResultScreen(layout, {.popsIn = true, .leaves = 0.2}) {}

  void setData(const FightEnd& end) override {
    if (auto result = end.as<BossFightResultMessage>())
      show(end, {.won = result->success(), .stars = 3, .awards = awardViews(result->awards())});
  }
};

const RegisterScreen<DMBossResultPanel> registered;

}  // namespace
