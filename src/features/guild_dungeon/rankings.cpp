#include "arena/PvpPreFightPanel.h"
#include "data_center.h"
#include "ghfb.pb.h"
#include "icons.h"
#include "keys.h"
#include "ranking.h"
#include "rows.h"

namespace {

using namespace netmessage::ghfb_pb;
using Record = GHFbRankQueryResultMessage;

Ranker ranker(const GHFbRankStruct& one) {
  return {.rank = one.rank(),
          .name = one.playername(),
          .level = one.playerlevel(),
          .score = std::to_string(one.hurt()),
          .unit = "伤害",
          .head = one.headid(),
          .me = one.playeruid() == dataCenter().playerUID()};
}

// What each member did to a chapter.
class GhFubenRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhFubenRankPanel;
  explicit GhFubenRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<GHFbMapRankResultMessage>([this](auto& ranking) {
      std::vector<Ranker> lines;
      for (auto& one : ranking.rankitems()) lines.push_back(ranker(one));
      list.show(lines);
    });
  }

 private:
  Rows<RankerCell> list = rows<RankerCell>("listNod");
};

struct GhRecordHeading : Piece {
  static constexpr auto layout = "GhRecordHeading";
  using Piece::Piece;
  void show(const std::string& title) { ui.get<Label>("titleTTF").setText(title); }
};

// The first guild that cleared a stage, or that none has.
struct GhFirstCell : Piece {
  static constexpr auto layout = "GhFirstCell";
  using Piece::Piece;
  void show(const GHItemStruct& first) {
    const bool somebody = !first.name().empty();
    ui.get<Node>("firstNod").setVisible(somebody);
    ui.get<Node>("nobodyNod").setVisible(!somebody);
    ui.get<Label>("nameTTF").setText(first.name());
    ui.get<Label>("timeTTF").setText(first.finishtime());
    showIcon(outlet("logoNod"), {guildEmblem(first.logo(), 68)});
  }
};

// A stage's record, all guilds together.
class GhServerFubenRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhServerFubenRankPanel;
  explicit GhServerFubenRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<Record>([this](auto& record) { show(record); });
  }

 private:
  void show(const Record& record) {
    ui.get<Label>("titleTTF").setText(record.fbname());
    std::vector<std::variant<std::string, GHItemStruct, Ranker>> lines{"全服首次通关", record.firstfinishitem(),
                                                                       "全服最高伤害排行"};
    for (auto& one : record.randitems()) {
      Ranker line = ranker(one);
      line.from = "来自: " + one.ghname();
      line.look = [who = Opponent::of(one, record.zhenrongs())] { PvpPreFightPanel::lookAt(who); };
      lines.push_back(std::move(line));
    }
    list.show(lines);
  }
  Rows<GhRecordHeading, GhFirstCell, RankerCell> list = rows<GhRecordHeading, GhFirstCell, RankerCell>("listNod");
};

const RegisterScreen<GhFubenRankPanel> chapter;
const RegisterScreen<GhServerFubenRankPanel> stage;
const RegisterPiece<GhRecordHeading> heading;
const RegisterPiece<GhFirstCell> first;

}  // namespace
