#include "config.h"
#include "fight_keys.h"
#include "result.h"
#include "tower.pb.h"

namespace {

// The end of a layer: as many stars as its way was hard. What lay in its chest is shown on the mine's page.
class DMResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_DMResultPanel;
  explicit DMResultPanel(Layout& layout) : ResultScreen(layout, {.leaves = 0.2}) {}

  void setData(const FightEnd& end) override {
    const auto result = end.as<TowerFightResultMessage>();
    if (!result) return;
    const Row row = config().table("towerLayerConfig")[end.map];
    ResultView view{.won = result->success(),
                    .stars = row ? end.stage : 3,
                    .texts = {{"goldBTF", result->gold()}, {"jyBTF", result->towercoin()}}};
    if (row) view.texts.emplace_back("conditionBTF", row.text("condition"));
    show(end, view);
  }
};

const RegisterScreen<DMResultPanel> layers;

}  // namespace
