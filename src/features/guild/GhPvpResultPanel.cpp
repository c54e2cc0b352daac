#include "fight_keys.h"
#include "gonghui.pb.h"
#include "result.h"

namespace {

// The end of a practice fight with a friend.
class GhPvpResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_GhPvpResultPanel;
  explicit GhPvpResultPanel(Layout& layout) : ResultScreen(layout, {.replayLost = true}) {}
  void setData(const FightEnd& end) override {
    if (auto result = end.as<GHQieCuoResultMessage>()) show(end, {.won = result->success()});
  }
};

const RegisterScreen<GhPvpResultPanel> registered;

}  // namespace
