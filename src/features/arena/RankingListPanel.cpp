#include "ArenaClr.h"
#include "PvpPreFightPanel.h"
#include "PvpZhenrongPanel.h"
#include "arena.pb.h"
#include "data_center.h"
#include "keys.h"
#include "ranking.h"

namespace {

// The arena's best.
class RankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_RankingListPanel;
  explicit RankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(ArenaTop50QueryRequestMessage(), [this](const ArenaTop50QueryResultMessage& best) {
      std::vector<Ranker> lines;
      for (auto& one : best.rankitems())
        lines.push_back({.rank = one.rank(),
                         .name = one.playername(),
                         .level = one.playerlevel(),
                         .head = one.headcardid(),
                         .honorID = one.honorid(),
                         .badge = arenaBadge(one.rank()),
                         .look = [uid = one.playeruid()] { PvpZhenrongPanel::lookUp(uid); },
                         .meet = [uid = one.playeruid()] { PvpPreFightPanel::lookUp(uid); },
                         .me = one.playeruid() == dataCenter().playerUID()});
      const auto* arena = gameUI().get<ArenaPage>();
      ranking_.show(lines, ownRank(arena ? arena->rank() : 0));
    });
  }

 private:
  Ranking ranking_{*this};
};

const RegisterScreen<RankingListPanel> registered;

}  // namespace
