#include "arena/PvpPreFightPanel.h"
#include "data_center.h"
#include "ghfb.pb.h"
#include "icons.h"
#include "keys.h"
#include "ranking.h"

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
      ranking_.show(lines);
    });
  }

 private:
  Ranking ranking_{*this};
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
    std::vector<Ranker> lines;
    for (auto& one : record.randitems()) {
      Ranker line = ranker(one);
      if (!one.ghname().empty()) line.from = "来自: " + one.ghname();
      line.look = [who = Opponent::of(one, record.zhenrongs())] { PvpPreFightPanel::lookAt(who); };
      lines.push_back(std::move(line));
    }
    ranking_.show(lines);
    first_.show(std::vector{record.firstfinishitem()});
  }

  Ranking ranking_{*this};
  Rows<GhFirstCell> first_ = rows<GhFirstCell>("firstNod");
};

const RegisterScreen<GhFubenRankPanel> chapter;
const RegisterScreen<GhServerFubenRankPanel> stage;
const RegisterPiece<GhFirstCell> first;

}  // namespace
