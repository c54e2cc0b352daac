#include "PvpPreFightPanel.h"
#include "arena.pb.h"
#include "battle_handler.h"
#include "common.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"

namespace {

constexpr int kNobody = 10000001;  // on the portrait of who has none

// One fight, in the paper's words.
struct Report : Piece {
  using Piece::Piece;
  void show(const ArenaHistoryItemInfo& one) {
    showHead(outlet("headNod"), one.headcardid() ? one.headcardid() : kNobody, headSize());
    onTap(outlet("headNod"), [uid = one.playeruid()] { PvpPreFightPanel::lookUp(uid); });
    ui.get<Label>("nameTTF").setText(one.playername());
    ui.get<Label>("timeTTF").setText(fmt::format("Lv.{}  {}", one.playerlevel(), ageText(one.timestamp() / 1000)));
    ui.get<Sprite>("stateSpr").setFrame(one.ending() ? "sheng.png" : "bai.png");
    ui.get<Sprite>("arrowSpr").setFrame(one.ending() ? "jiantoulv.png" : "XIAJIANTOU.png");
    ui.get<Label>("rankTTF").setText(std::abs(one.rankstate()));
    ui.get<Label>("rankTTF").setColor(styleColor(one.ending() ? "dark-green" : "dark-red"));
    button("replayMBn", [key = one.historykey()] {
      battleHandler().showReport(kBattle_Pvp, key);
    }).setVisible(!one.historykey().empty());
    ui.get<Node>("lostNod").setVisible(one.historykey().empty());
  }
  float headSize() const { return find("headNod")->width(); }
};
struct ZhanbaoCell : Report {
  static constexpr auto layout = "ZhanbaoCell";
  using Report::Report;
};
struct ZhanbaoBigCell : Report {  // the latest news
  static constexpr auto layout = "ZhanbaoBigCell";
  using Report::Report;
};

// The arena's paper: the player's last fights.
class ZhanbaoPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ZhanbaoPanel;
  explicit ZhanbaoPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(ArenaHistoryRequestMessage(), [this](const ArenaHistoryResultMessage& all) {
      show({all.history().begin(), all.history().end()});
    });
  }

 private:
  void show(std::vector<ArenaHistoryItemInfo> reports) {
    std::ranges::stable_sort(reports, {}, &ArenaHistoryItemInfo::timestamp);
    std::vector<std::variant<ArenaHistoryItemInfo, ArenaHistoryItemInfo>> lines;
    for (auto& one : reports) {
      if (lines.empty()) lines.emplace_back(std::in_place_index<0>, one);
      else lines.emplace_back(std::in_place_index<1>, one);
    }
    list_.show(lines);
    ui.get<Node>("noneNod").setVisible(reports.empty());
  }
  Rows<ZhanbaoBigCell, ZhanbaoCell> list_ = rows<ZhanbaoBigCell, ZhanbaoCell>("listNod");
};

const RegisterScreen<ZhanbaoPanel> registered;
const RegisterPiece<ZhanbaoCell> row;
const RegisterPiece<ZhanbaoBigCell> first;

}  // namespace
