#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "tower.pb.h"

namespace {

struct DMRankingListCell : Piece {
  static constexpr auto layout = "DMRankingListCell";
  using Piece::Piece;
  void show(const netmessage::tower_pb::TowerRankStruct& one) {
    showIcon(outlet("numNod"), {rankBadge(one.rank())});
    ui.get<Label>("nameBTF").setText(one.playername());
    ui.get<Label>("lvBTF").setText(fmt::format("Lv.{}", one.playerlevel()));
    ui.get<Label>("starNumBTF").setText(one.maxstar());
    showHead(ui.get<Node>("headiconNod"), one.headid(), 68);
  }
};

// Who got deepest, by stars.
class DMRankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMRankingListPanel;
  explicit DMRankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(TowerRankQueryRequestMessage(),
        [this](const TowerRankQueryResultMessage& ranking) { list.show(ranking.rankitems()); });
  }

 private:
  Rows<DMRankingListCell> list = rows<DMRankingListCell>("listNod");
};

const RegisterScreen<DMRankingListPanel> registered;
const RegisterPiece<DMRankingListCell> row;

}  // namespace
