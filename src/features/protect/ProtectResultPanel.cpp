#include "fight_keys.h"
#include "result.h"

namespace {

// The end of a wave. Its chest waits on the road.
class ProtectResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_ProtectResultPanel;
  explicit ProtectResultPanel(Layout& layout) : ResultScreen(layout, {.popsIn = true}) {}
  void setData(const FightEnd& end) override { show(end, {.won = end.ownAlive}); }
};

const RegisterScreen<ProtectResultPanel> registered;

}  // namespace
