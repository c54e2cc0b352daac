#include "data_center.h"
#include "game_ui.h"
#include "keys.h"
#include "ranking.h"
#include "tower.pb.h"

namespace {

// The captains with the most stars.
class DMRankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMRankingListPanel;
  explicit DMRankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(TowerRankQueryRequestMessage(), [this](const TowerRankQueryResultMessage& told) {
      std::vector<Ranker> lines;
      for (auto& one : told.rankitems())
        lines.push_back({.rank = one.rank(),
                         .name = one.playername(),
                         .level = one.playerlevel(),
                         .score = std::to_string(one.maxstar()),
                         .unit = "星",
                         .head = one.headid(),
                         .badge = "star_big.png",
                         .me = one.playername() == dataCenter().playerName()});
      ranking_.show(lines);
    });
  }

 private:
  Ranking ranking_{*this};
};

const RegisterScreen<DMRankingListPanel> registered;

}  // namespace
