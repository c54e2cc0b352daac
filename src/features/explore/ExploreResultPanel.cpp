#include "config.h"
#include "explore.pb.h"
#include "fight_keys.h"
#include "result.h"
#include "rewards.h"
#include "thing_ids.h"

namespace {

// The end of a fight on an exploration map.
class ExploreResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_ExploreResultPanel;
  explicit ExploreResultPanel(Layout& layout) : ResultScreen(layout, {}) {}

  void setData(const FightEnd& end) override {
    const auto result = end.as<ExploreStartFightResultMessage>();
    if (!result) return;
    if (result->success() && !end.again) {
      ExploreFightOverRequestMessage over;
      over.set_systemid(result->systemid());
      client().send(over);
    }
    const Row stage = config().table("exploreFBInfo")[result->fbid()];
    const auto learnt = asPaid({{.id = coin::experience, .num = stage.num("gainExp")}}).front();
    show(end, {.won = result->success(),
               .awards = awardViews(result->awarditems()),
               .texts = {{"jyBTF", learnt.id == coin::experience ? learnt.num : 0}, {"goldBTF", stage.num("gainCoin")}},
               .mission = fmt::format("副本ID:{}", result->fbid())});
  }
};

const RegisterScreen<ExploreResultPanel> registered;

}  // namespace
