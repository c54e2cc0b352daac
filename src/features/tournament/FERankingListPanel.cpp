#include "cups.h"
#include "data_center.h"
#include "keys.h"
#include "ranking.h"
#include "rows.h"
#include "tabs.h"

namespace {

// Where the player's own row is to be lit, in the seas' tournament behind his server's number.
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
        [this](const ScoreRankResultMessage& all) { week_.show(rankers(all.rankitems(), true, false)); });
    ask(TodayRankRequestMessage(),
        [this](const TodayRankResultMessage& all) { day_.show(rankers(all.rankitems(), false, false)); });
    tabs_.select(0);
  }

 private:
  Rows<RankerCell> week_ = rows<RankerCell>("weekNod"), day_ = rows<RankerCell>("dayNod");
  Tabs tabs_{*this, {"weekMBn", "dayMBn"}, [this](int tab) {
               week_.view().setVisible(tab == 0);
               day_.view().setVisible(tab == 1);
             }};
};

class GFERankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GFERankingListPanel;
  explicit GFERankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(GRankRequestMessage(),
        [this](const GRankResultMessage& all) { list_.show(rankers(all.rankitems(), false, true)); });
  }

 private:
  Rows<RankerCell> list_ = rows<RankerCell>("listNod");
};

const RegisterScreen<FERankingListPanel> festival;
const RegisterScreen<GFERankingListPanel> seas;

}  // namespace
