#include "account.pb.h"
#include "answered.h"
#include "arena/PvpPreFightPanel.h"
#include "data_center.h"
#include "fb.pb.h"
#include "keys.h"
#include "ranking.h"

namespace {

// The captains who have won most stages with three stars. The panel opens when the chapter map's question is answered.
class ThreeStarRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ThreeStarRankPanel;
  explicit ThreeStarRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<FB3StartCountResultMessage>([this](auto& ranking) {
      std::vector<Ranker> lines;
      for (auto& one : ranking.items())
        lines.push_back({.rank = one.rank(),
                         .name = one.playername(),
                         .level = one.playerlevel(),
                         .score = std::to_string(one.count()),
                         .unit = "三星关卡",
                         .head = one.headid(),
                         .honorID = one.honorid(),
                         .look = [uid = one.playeruid()] { PvpPreFightPanel::lookUp(uid); },
                         .me = one.playeruid() == dataCenter().roleBaseInfo()->playeruid()});
      ranking_.show(lines);
    });
  }

 private:
  Ranking ranking_{*this};
};

struct StarsClr : Clr {
  StarsClr() {
    on<FB3StartCountResultMessage>([] { answered(kCCB_ThreeStarRankPanel); });
  }
};

const RegisterScreen<ThreeStarRankPanel> registered;
const RegisterClr<StarsClr> controller;

}  // namespace
