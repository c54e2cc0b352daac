#include "cups.h"
#include "data_center.h"
#include "keys.h"
#include "ranking.h"
#include "tabs.h"

namespace {

// Whether this row is the player's own. In the tournament of the seas a server's number stands before the UID.
bool isMe(const std::string& uid) { return uid.substr(uid.find(':') + 1) == dataCenter().playerUID(); }

template <class List> std::vector<Ranker> rankers(const List& items, bool scores, bool seas) {
  std::vector<Ranker> lines;
  for (auto& one : items) {
    lines.push_back({.rank = one.rank(),
                     .name = one.playername(),
                     .level = one.playerlevel(),
                     .head = one.headid(),
                     .me = isMe(one.playeruid())});
    if (scores) {
      lines.back().score = std::to_string(one.scores());
      lines.back().unit = "积分";
    }
    if (seas) lines.back().from = seaOf(one.playeruid());
  }
  return lines;
}

// The festival's two rankings: points, and how far one got today.
class FERankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_FERankingListPanel;
  explicit FERankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(ScoreRankRequestMessage(),
        [this](const ScoreRankResultMessage& all) { take(0, rankers(all.rankitems(), true, false)); });
    ask(TodayRankRequestMessage(),
        [this](const TodayRankResultMessage& all) { take(1, rankers(all.rankitems(), false, false)); });
    tabs_.select(0);
  }

 private:
  void take(int tab, std::vector<Ranker> lines) {
    lines_[tab] = std::move(lines);
    show(tabs_.selected());
  }
  void show(int tab) { lines_.contains(tab) ? ranking_.show(lines_[tab]) : ranking_.clear(); }

  std::map<int, std::vector<Ranker>> lines_;  // as told
  Ranking ranking_{*this};
  Tabs tabs_{*this, {"weekMBn", "dayMBn"}, [this](int tab) { show(tab); }};
};

class GFERankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GFERankingListPanel;
  explicit GFERankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(GRankRequestMessage(),
        [this](const GRankResultMessage& all) { ranking_.show(rankers(all.rankitems(), false, true)); });
  }

 private:
  Ranking ranking_{*this};
};

const RegisterScreen<FERankingListPanel> festival;
const RegisterScreen<GFERankingListPanel> seas;

}  // namespace
