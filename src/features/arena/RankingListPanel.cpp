#include "ArenaClr.h"
#include "PvpPreFightPanel.h"
#include "PvpZhenrongPanel.h"
#include "arena.pb.h"
#include "data_center.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"

namespace {

constexpr int kPodium = 3;

struct RankingListCell : Piece {
  static constexpr auto layout = "RankingListCell";
  using Piece::Piece;
  void show(const ArenaRankItem& one) {
    showIcon(outlet("rankNod"), {rankBadge(one.rank())});
    ui.get<Label>("nameTTF").setText(one.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", one.playerlevel()));
    showHead(outlet("headNod"), one.headcardid(), 68, one.honorid());
    showArenaBadge(outlet("junxianSpr"), one.rank());
    ui.get<Sprite>("rowSpr").setFrame(one.playeruid() == dataCenter().playerUID() ? "row_on.png" : "row.png");
    onTap(outlet("headNod"), [uid = one.playeruid()] { PvpPreFightPanel::lookUp(uid); });
    button("lookMBn", [uid = one.playeruid()] { PvpZhenrongPanel::lookUp(uid); });
  }
};

// The arena's best: three on the podium, the others below.
class RankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_RankingListPanel;
  explicit RankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    for (int place = 1; place <= kPodium; ++place) {
      button(fmt::format("look{}MBn", place), [this, place] {
        if (const auto& uid = winners_[size_t(place - 1)]; !uid.empty()) PvpZhenrongPanel::lookUp(uid);
      });
    }
    ask(ArenaTop50QueryRequestMessage(), [this](const ArenaTop50QueryResultMessage& best) { show(best); });
  }

 private:
  void show(const ArenaTop50QueryResultMessage& best) {
    std::vector<ArenaRankItem> others;
    for (auto& one : best.rankitems()) {
      if (one.rank() >= 1 && one.rank() <= kPodium) stand(one);
      else others.push_back(one);
    }
    list_.show(others);
  }
  void stand(const ArenaRankItem& one) {
    const int place = one.rank();
    winners_[size_t(place - 1)] = one.playeruid();
    ui.get<Label>(fmt::format("name{}TTF", place)).setText(one.playername());
    ui.get<Label>(fmt::format("lv{}TTF", place)).setText(fmt::format("Lv.{}", one.playerlevel()));
    Node& head = outlet(fmt::format("winner{}Nod", place));
    showHead(head, one.headcardid(), 128, one.honorid());
    onTap(head, [uid = one.playeruid()] { PvpPreFightPanel::lookUp(uid); });
  }

  std::array<std::string, kPodium> winners_;
  Rows<RankingListCell> list_ = rows<RankingListCell>("listNod");
};

const RegisterScreen<RankingListPanel> registered;
const RegisterPiece<RankingListCell> row;

}  // namespace
