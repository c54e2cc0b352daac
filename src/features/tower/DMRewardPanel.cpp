#include "TowerClr.h"
#include "config.h"
#include "game_ui.h"
#include "keys.h"
#include "rewards.h"
#include "tower.pb.h"

namespace {

// The chests that open on these three layers, with their third, sixth and ninth star.
class DMRewardPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMRewardPanel;
  explicit DMRewardPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    const auto tower = room<TowerClr>().tower();
    const int last = int(config().table("towerBigLayerAwardConfig").size());  // stays when the mine's end is reached
    const int group = std::min(((tower ? tower->currentlayer() : 1) + 2) / 3, last);
    ui.get<Label>("currentStarTTF").setText(tower ? tower->currentstar() : 0);
    ui.get<Label>("contentTTF")
        .setText(fmt::format("第{}-{}层获得的星数达到以下数量，可领取对应奖励", 3 * group - 2, 3 * group));
    const Row chests = config().table("towerBigLayerAwardConfig")[group].rows("childs");
    for (int i = 1; i <= 3; ++i)
      showRewards(ui.get<Node>(fmt::format("item{}Nod", i)), awardViews(chests[3 * i].rows("awards")));
  }
};

const RegisterScreen<DMRewardPanel> registered;

}  // namespace
